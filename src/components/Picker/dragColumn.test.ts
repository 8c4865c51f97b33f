/*
 * Checks which row a drag from the first one ends at, including both ends of the column.
 */
import { expect, test } from 'vitest'
import { heldTop, rowAt, topFor } from './dragColumn'

const column = { count: 4, rowHeight: 50, arrowHeight: 20, bandTop: 300 }

test.each([
  ['nearer to the row before', 20, 0],
  ['halfway', 25, 1],
  ['nearer to the next row', 60, 1],
  ['far above the last row', 900, 3],
  ['far below the first row', -900, 0],
])('dragged up from the first row: %s', (_, distance, row) => {
  // Dragging 60 moves the top from 280 to 220: (300 - 220 - 20) / 50 = 1.2, hence row 1.
  expect(rowAt(heldTop(topFor(0, column) - distance, column), column)).toBe(row)
})
