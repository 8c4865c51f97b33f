/** A column of rows that is dragged behind a band. Lengths are layout units, downwards from the top of the screen. */
export interface DragColumn {
  count: number
  rowHeight: number
  /** Of the buttons above and below the rows. */
  arrowHeight: number
  bandTop: number
}

/** The top of the column that brings a row into the band. */
export const topFor = (row: number, column: DragColumn) =>
  column.bandTop - row * column.rowHeight - column.arrowHeight

/** Holds a top to where the first and the last row lie in the band. */
export const heldTop = (top: number, column: DragColumn) =>
  Math.max(topFor(Math.max(0, column.count - 1), column), Math.min(top, topFor(0, column)))

/** The row nearest to the band. Halfway between two it is the lower one. */
export const rowAt = (top: number, column: DragColumn) =>
  Math.round((column.bandTop - top - column.arrowHeight) / column.rowHeight)
