/*
 * Lays items out as a grid, either all at once or in a scrolling list that grows. `tableShape`
 * first decides from the number of items and the device's orientation whether to scroll and how
 * many cells a row takes; `rowsOf` then cuts the data accordingly. Both ways of drawing share
 * `renderRow`, so a row looks the same in either.
 */
import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { look } from '../look'
import { rowsOf } from '../rowsOf'
import { isAcross, useDevice } from '../useDevice'
import { GrowingList } from './GrowingList'
import { type TableShapeProps, tableShape } from './tableShape'

export interface TableCell<Item> {
  item: Item
  rowIndex: number
  cellIndex: number
}

export interface TableListProps<Item> extends Partial<TableShapeProps> {
  data?: readonly Item[]
  renderCell: (cell: TableCell<Item>) => ReactNode
  /** Above every row but the first, in layout units. */
  lineSeparator?: number
  /** The present one by default. */
  device?: { orientation: string }
  cellStyle?: StyleProp<ViewStyle>
  rowStyle?: StyleProp<ViewStyle>
  style?: StyleProp<ViewStyle>
}

/** Items in rows and columns. */
export function TableList<Item>(props: TableListProps<Item>) {
  const {
    data = [],
    column = 2,
    numberOfRows = 6,
    type = 'table',
    isAutoType = true,
    lineSeparator = 5,
  } = props
  const present = useDevice()
  // A given `device` overrides only the fields it brings; the rest stay those of the present one.
  const across = isAcross({ ...present, ...props.device })
  // By default 2 columns and 6 rows make 12 places, so a 13th item makes the table scroll.
  const { scrolls, perRow } = tableShape(data.length, across, { column, numberOfRows, type, isAutoType })
  const rows = rowsOf(data, perRow)
  // The width follows `column`, not `perRow`: 10 items lying across with 4 columns and 6 rows
  // stand 2 in a row, each still 25% wide.
  const cellStyle = [{ width: `${100 / column}%` } as const, props.cellStyle]

  function renderRow(rowIndex: number) {
    const cells = rows[rowIndex]
    // As many places as the other rows have, or the last one wouldn't stand below them.
    const missing = perRow - cells.length
    // A negative `lineSeparator` sets no margin at all. The key is needed where the rows are
    // mapped straight into a View.
    return (
      <View
        key={rowIndex}
        style={[
          styles.row,
          rowIndex > 0 && lineSeparator >= 0 && { marginTop: lineSeparator },
          props.rowStyle,
        ]}
      >
        {cells.map((item, cellIndex) => (
          <View key={cellIndex} style={cellStyle}>
            {props.renderCell({ item, rowIndex, cellIndex })}
          </View>
        ))}
        {Array.from({ length: missing }, (_, index) => (
          <View key={`free ${index}`} style={cellStyle} />
        ))}
      </View>
    )
  }
  // `fromTop` comes after the caller's style so that it wins over any `justifyContent` given
  // there.
  if (scrolls)
    return (
      <GrowingList
        count={rows.length}
        renderRow={renderRow}
        style={[styles.scrolling, props.style, styles.fromTop]}
      />
    )
  return <View style={[styles.table, props.style]}>{rows.map((_, rowIndex) => renderRow(rowIndex))}</View>
}

const styles = StyleSheet.create({
  table: { flex: 1, justifyContent: 'space-around', backgroundColor: look.surface },
  scrolling: { backgroundColor: look.surface },
  // Nobody can scroll to what lies above the first row.
  fromTop: { justifyContent: 'flex-start' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-around' },
})
