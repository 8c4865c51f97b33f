/*
 * Draws the head and the body rows of a table in which just a slice of the columns exists as
 * elements at a time. Both take the same `ColumnSpan`, and from it they compute the same left
 * edges, so titles and cells stay in line without measuring each other. A row picks its cells from
 * the array it is given and draws each as text or, for the place in `editing`, as an editor. What
 * the editor yields goes out through `onEdited` together with the row's own cells. Nothing is kept
 * here: scrolling, the active place and the edited place all come in as props.
 */
import { memo } from 'react'
import { Image, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { isDark, look } from '@/components/look'
import { words } from '@/language'
import { color, size } from '@/styles'
import type { TableCell } from '../attributePages'
import { AttributeTableCell } from './AttributeTableCell'
import { shownText } from './cellText'

export interface GridColumn {
  title: string
  /** Where its cell stands in a row. */
  at: number
  /**
   * Undefined for a column that the table isn't sorted by; its head then has no arrow.
   */
  sort?: 'ascending' | 'descending'
}

/** The toolkit draws this role, but its types don't know it. */
const gridcell = 'gridcell' as 'cell'

/** Where the columns are that are in sight. */
export interface ColumnSpan {
  /**
   * All columns that can be shown, not just those in sight: the head takes its full width from
   * their number.
   */
  columns: readonly GridColumn[]
  /**
   * `first` and `last` are places in `columns`, and both ends are included.
   */
  first: number
  last: number
  /** Of the column that stays where it is. */
  firstWidth: number
  /**
   * One width for every column but the first, so that an edge follows from a place by
   * multiplication.
   */
  width: number
  isReadOnly: boolean
}

/** A button leads to the photos and videos of an object. */
export const isMedia = (cell?: TableCell) => cell?.name === 'MediaFilePaths'

/**
 * A cell without `fieldInfo`, or one that is still on its way, counts as not editable.
 */
export const isEditable = (cell?: TableCell) =>
  Boolean(cell?.fieldInfo && !cell.fieldInfo.isSystemField && !isMedia(cell))

export interface GridRowProps {
  /** Place in the whole table. */
  index: number
  /**
   * A row is positioned absolutely, so this alone decides where it stands, not its order among the
   * others.
   */
  top: number
  height: number
  title: string
  /** None while they are on their way. */
  cells?: readonly TableCell[]
  isChosen?: boolean
  /**
   * Compared by reference, since `memo` looks no deeper: the table should hand over the same
   * object until something in it changes, or each row renders again.
   */
  span: ColumnSpan
  /** The column that keys work on; -1 is the first one, which stays. */
  active?: number
  /**
   * A place like `active`, undefined while nothing is edited. The editor exists only while its
   * column is drawn and the cells are there.
   */
  editing?: number
  /**
   * Gets the very array and cell that were drawn, and the value from the editor beside them; the
   * row itself changes nothing.
   */
  onEdited(cells: readonly TableCell[], cell: TableCell, value: TableCell['value']): void
  onClose(withKey: boolean): void
}

/** One row of a table. Taps and keys reach it through the table, which finds the cell by its place. */
export const GridRow = memo(function GridRow(props: GridRowProps) {
  const { index, top, height, title, cells, isChosen = false, span, active, editing } = props
  const { columns, first, last, firstWidth, width, isReadOnly } = span
  const fontSize = size.fontSize.fontSizeSm
  // The slice begins counting at 0 again, so the real place is added back: with `first` 3 and
  // `last` 6 the places are 3, 4, 5 and 6.
  const shown = columns.slice(first, last + 1).map((column, place) => ({ column, place: first + place }))
  // The active cell is drawn even when it is scrolled out of sight, because it carries the row's
  // `tabIndex` and focus would be lost with its element. With 3 to 6 in sight and 9 active, place
  // 9 is added. The first column needs no such care, as it is drawn in any case, and a place
  // beyond the columns is left out.
  if (active !== undefined && active >= 0 && (active < first || active > last) && columns[active])
    shown.push({ column: columns[active], place: active })
  // Row and column numbers for screen readers begin at 1 and count the head and the first column,
  // so row index 0 is announced as 2, and so is place 0.
  return (
    <View
      role="row"
      aria-rowindex={index + 2}
      aria-selected={isChosen}
      style={[styles.row, { top, height }, index % 2 === 1 && styles.odd, isChosen && styles.chosen]}
    >
      <View
        role="rowheader"
        aria-colindex={1}
        tabIndex={active === -1 ? 0 : undefined}
        style={[styles.cell, styles.title, { width: firstWidth }, isChosen && styles.chosenTitle]}
      >
        <Text
          numberOfLines={2}
          style={[styles.text, { fontSize }, styles.quiet, isChosen && styles.chosenText]}
        >
          {title}
        </Text>
      </View>
      {shown.map(({ column, place }) => {
        // `at` and `place` differ as soon as columns are hidden: if the first two fields are left
        // out, the column at place 0 has `at` 2. Position and keys go by `place`, data by `at`.
        const cell = cells?.[column.at]
        const canEdit = !isReadOnly && isEditable(cell)
        // With a first column of 56 and columns of 120, place 3 begins at 56 + 3 * 120 = 416. The
        // head must use the same sum.
        const left = firstWidth + place * width
        // The editor's key joins the row's first value and the cell's name, so it starts afresh
        // when the cells of another object come to this place instead of keeping what was typed.
        return (
          <View
            key={place}
            role={gridcell}
            aria-colindex={place + 2}
            aria-readonly={!canEdit}
            aria-busy={Boolean(cell?.edit)}
            tabIndex={active === place ? 0 : undefined}
            style={[
              styles.cell,
              styles.placed,
              { left, width },
              !canEdit && !isChosen && styles.fixed,
              editing === place && styles.open,
            ]}
          >
            {editing === place && cells && cell ? (
              <AttributeTableCell
                key={`${cells[0]!.value} ${cell.name}`}
                cell={cell}
                label={column.title}
                changeEnd={(value) => props.onEdited(cells, cell, value)}
                onClose={props.onClose}
              />
            ) : (
              <Text
                numberOfLines={2}
                style={[
                  styles.text,
                  { fontSize },
                  isChosen && styles.chosenText,
                  isMedia(cell) && styles.link,
                  cell?.edit && styles.unwritten,
                ]}
              >
                {cell && (isMedia(cell) ? words().Map_Tools.VIEW : shownText(cell))}
              </Text>
            )}
          </View>
        )
      })}
    </View>
  )
})

export interface GridHeadProps {
  title: string
  height: number
  /**
   * Must be the span that the rows get, or the titles no longer stand above their cells.
   */
  span: ColumnSpan
  active?: number
}

/** The titles of the columns. */
export const GridHead = memo(function GridHead({ title, height, span, active }: GridHeadProps) {
  const { columns, first, last, firstWidth, width } = span
  const fontSize = size.fontSize.fontSizeSm
  const { icon_arrow_up, icon_arrow_down } = getPublicAssets().mapTools
  return (
    <View
      role="row"
      aria-rowindex={1}
      style={[styles.head, { height, width: firstWidth + columns.length * width }]}
    >
      <View
        role="columnheader"
        aria-colindex={1}
        style={[styles.cell, styles.title, styles.headCell, { width: firstWidth }]}
      >
        <Text numberOfLines={2} style={[styles.text, styles.name, { fontSize }]}>
          {title}
        </Text>
      </View>
      {columns.slice(first, last + 1).map(({ title, sort }, place) => (
        <View
          key={first + place}
          role="columnheader"
          aria-colindex={first + place + 2}
          aria-sort={sort}
          tabIndex={active === first + place ? 0 : undefined}
          style={[
            styles.cell,
            styles.headCell,
            styles.placed,
            { left: firstWidth + (first + place) * width, width },
          ]}
        >
          <Text numberOfLines={2} style={[styles.text, styles.name, { fontSize }]}>
            {title}
          </Text>
          {sort && (
            <Image source={sort === 'ascending' ? icon_arrow_up : icon_arrow_down} style={styles.arrow} />
          )}
        </View>
      ))}
    </View>
  )
})

/**
 * Shared by the first column and by cells that can't be edited. The first column needs a ground of
 * its own because the other cells pass beneath it.
 */
const fixedGround = isDark ? look.held : '#F6F7F9'

/**
 * Later entries of a style list win, so `chosen` has to follow `odd`, and `chosenText` has to
 * follow `quiet`. The head's `zIndex` is above that of the first column, since rows scroll beneath
 * it.
 */
const styles = StyleSheet.create({
  row: { position: 'absolute', left: 0, right: 0, backgroundColor: look.surface },
  odd: { backgroundColor: isDark ? look.surface : '#FCFCFD' },
  chosen: { backgroundColor: color.accent },
  head: { position: 'sticky', top: 0, zIndex: 2 },
  cell: {
    height: '100%',
    paddingHorizontal: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderRightWidth: 1,
    borderBottomWidth: 1,
    borderColor: look.line,
    outlineOffset: -3,
  },
  headCell: { backgroundColor: isDark ? look.held : '#E9EDF3' },
  placed: { position: 'absolute', top: 0 },
  title: {
    position: 'sticky',
    left: 0,
    zIndex: 1,
    justifyContent: 'center',
    backgroundColor: fixedGround,
  },
  fixed: { backgroundColor: fixedGround },
  open: { paddingHorizontal: 0 },
  chosenTitle: { backgroundColor: color.accent },
  text: { flexShrink: 1, color: look.ink, overflowWrap: 'anywhere', textAlign: 'left' },
  quiet: { color: look.quiet },
  name: { fontWeight: '600' },
  chosenText: { color: color.item_text_selected },
  unwritten: { opacity: 0.4 },
  link: { color: color.accent },
  arrow: { width: 18, height: 18, marginLeft: 4 },
})
