/*
 * Lays out items in a single row, each cell as wide as the device divided by the number of cells
 * in sight.
 */
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import type { TableListProps } from '@/components/List/TableList'
import { useDevice } from '@/components/useDevice'
import { scaleSize } from '@/utils/screen'

export interface HorizontalTableListProps<Item> extends Pick<TableListProps<Item>, 'data' | 'renderCell'> {
  /** Cells in sight. */
  numColumns?: number
  /** The present one by default. */
  device?: { width: number }
  style?: StyleProp<ViewStyle>
}

/** One row of items that scrolls sideways. */
export function HorizontalTableList<Item>(props: HorizontalTableListProps<Item>) {
  // Cells are keyed by position, so state inside a cell stays with the place and not with the item
  // when the data are reordered.
  const { data = [], numColumns = 4, renderCell, style } = props
  // Called even if `device` is given, since a hook may not be skipped on some renders.
  const present = useDevice()
  // A width of 400 with the default of 4 gives cells of 100.
  const width = (props.device ?? present).width / numColumns
  return (
    <ScrollView horizontal style={[styles.list, style]}>
      {data.map((item, cellIndex) => (
        <View key={cellIndex} style={[styles.cell, { width, height: scaleSize(120) }]}>
          {renderCell({ item, rowIndex: 0, cellIndex })}
        </View>
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  list: { flexGrow: 0 },
  cell: { alignItems: 'center', justifyContent: 'center' },
})
