/*
 * Turns the held rows of a layer into the lines and columns of a `Grid`, in one of two layouts.
 * With many objects each is a line and each field a column; a single object is turned on its side,
 * with one line per field and one column of values. Both layouts translate the grid's places back
 * into fields and whole rows before they call the owner's actions, so the owner needn't know which
 * one is drawn. Loading and choosing rows is left to `AttributeRows`.
 */
import { type Ref, useMemo } from 'react'
import type { FieldEntry } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { shownName } from '@/utils/shownName'
import type { TableCell } from '../attributePages'
import type { AttributeRows, Row, RowsState } from './AttributeRows'
import { Grid, type GridHandle, type GridLine } from './Grid'

/** A cell that was edited, as it was before. */
export interface CellEdit {
  row: Row
  cell: TableCell
  /**
   * What the cell is to hold now; `cell` still has what it held.
   */
  value: TableCell['value']
}

export interface Sort {
  name: string
  isDescending: boolean
}

export interface LayerAttributeTableProps {
  ref?: Ref<GridHandle>
  /** What the table is about. */
  'aria-label': string
  rows: AttributeRows
  state: RowsState
  isShowSystemFields?: boolean
  isReadOnly?: boolean
  sort?: Sort
  onPressHeader?(field: FieldEntry, place: DOMRect): void
  changeAction?(edit: CellEdit): void
  /** The photos and videos of an object are wanted. */
  mediaAction?(row: Row): void
}

/** The attributes of many objects, one in each row; those of a single object lie one below the other. */
export function LayerAttributeTable(props: LayerAttributeTableProps) {
  // Both numbers count: a total of 1 whose row hasn't arrived yet goes to `ManyRecords`, because
  // `SingleRecord` reads `rows[0]` without asking.
  return props.state.total === 1 && props.state.rows.length === 1 ? (
    <SingleRecord {...props} />
  ) : (
    <ManyRecords {...props} />
  )
}

function ManyRecords(props: LayerAttributeTableProps) {
  const { rows, state, sort, isShowSystemFields = true } = props
  // `at` is taken before the filter, so it still fits the unfiltered cells of a row after system
  // fields are hidden.
  const columns = useMemo(
    () =>
      state.head
        .map(({ value, isSystemField, fieldInfo }, at) => ({
          title: shownName(String(value)),
          at,
          isSystemField,
          fieldInfo,
          sort: sort?.name === fieldInfo.name ? direction(sort) : undefined,
        }))
        .filter(({ isSystemField }) => isShowSystemFields || !isSystemField),
    [state.head, sort, isShowSystemFields],
  )
  function lineAt(index: number): GridLine {
    // The held rows begin at `start`: with `start` 60, index 75 is `rows[15]`. An index outside
    // gives undefined, and the line then has its number but no cells.
    const cells = state.rows[index - state.start]
    return { title: String(index + 1), cells, isChosen: Boolean(cells && state.chosen?.index === index) }
  }
  // The first column grows with the digits of the total: 300 rows give 26 + 27 = 53, raised to 56,
  // and a million gives 26 + 63 = 89. Pressing the number of the chosen row again ends the choice.
  return (
    <Grid
      ref={props.ref}
      aria-label={props['aria-label']}
      title={words().Map_Attribute.ATTRIBUTE_NO}
      firstWidth={letters(Math.max(56, 26 + 9 * String(state.total).length))}
      columns={columns}
      rowCount={state.total}
      isReadOnly={props.isReadOnly}
      lineAt={lineAt}
      onSee={(from, to) => rows.see(from, to)}
      onRefresh={() => rows.reload()}
      onPressHeader={(column, place) => props.onPressHeader?.(columns[column]!.fieldInfo, place)}
      onPressTitle={(index) => rows.choose(index === state.chosen?.index ? undefined : index)}
      onPressMedia={props.mediaAction}
      onEdited={(row, cell, value) => props.changeAction?.({ row, cell, value })}
    />
  )
}

const direction = ({ isDescending }: Sort) =>
  isDescending ? ('descending' as const) : ('ascending' as const)

function SingleRecord(props: LayerAttributeTableProps) {
  const row = props.state.rows[0]!
  const { NAME, ATTRIBUTE } = words().Map_Label
  // Undefined means that system fields are shown, as in `ManyRecords`.
  const cells = useMemo(
    () => row.filter(({ fieldInfo }) => props.isShowSystemFields !== false || !fieldInfo.isSystemField),
    [row, props.isShowSystemFields],
  )
  // Lines and `cells` keep the same order, as a pressed title is looked up in `cells` by the
  // line's index.
  const lines = useMemo(() => cells.map((cell) => ({ title: shownName(cell.name), cells: [cell] })), [cells])
  // Each line holds a single cell, hence `at` 0.
  const columns = useMemo(() => [{ title: ATTRIBUTE, at: 0 }], [ATTRIBUTE])
  // The grid's own row is just one cell here, so the actions are given the object's whole `row`
  // instead. Field names stand in the first column, which is why pressing a title reports a
  // header.
  return (
    <Grid
      ref={props.ref}
      aria-label={props['aria-label']}
      title={NAME}
      firstWidth={letters(150)}
      columns={columns}
      rowCount={lines.length}
      isReadOnly={props.isReadOnly}
      lineAt={(index) => lines[index]!}
      onPressTitle={(index, place) => props.onPressHeader?.(cells[index]!.fieldInfo, place)}
      onPressMedia={() => props.mediaAction?.(row)}
      onEdited={(_, cell, value) => props.changeAction?.({ row, cell, value })}
    />
  )
}
