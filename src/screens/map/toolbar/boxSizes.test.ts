/*
 * Checks the columns and rows that the toolbar box gets for different contents, orientations and
 * options, and its height in two special cases.
 */
import { expect, test } from 'vitest'
import type { ToolbarType } from '@/constants/ToolbarType'
import { DefaultToolbarSize } from './boxSizes'
import type { BoxSizeOptions } from './FunctionModule'

const items = (count: number) => ({ data: Array(count).fill('') })

// Upright tables without a given column count on four, the default without large letters: 9 items
// make ceil(9 / 4) = 3 rows. Across, five rows are the default, so 9 items need two columns.
test.each<[ToolbarType, string, BoxSizeOptions, number, number]>([
  ['table', 'PORTRAIT', items(9), 4, 3],
  ['table', 'PORTRAIT', items(30), 4, 6],
  ['table', 'PORTRAIT', { ...items(9), column: 5 }, 5, 2],
  ['table', 'LANDSCAPE-LEFT', items(9), 2, 5],
  ['scrollTable', 'LANDSCAPE-LEFT', items(12), 2, 5],
  ['scrollTable', 'PORTRAIT', items(12), 4, 2],
  ['list', 'PORTRAIT', items(9), -1, -1],
])('a %s in %s with %o has %i columns and %i rows', (container, orientation, options, column, row) => {
  expect(DefaultToolbarSize(container, orientation, options)).toMatchObject({ column, row })
})

test('without items there is nothing to show, and a height that is given counts', () => {
  expect(DefaultToolbarSize('table', 'PORTRAIT', items(0)).height).toBe(0)
  expect(DefaultToolbarSize('picker', 'LANDSCAPE', { height: 50 })).toEqual({
    height: 50,
    column: -1,
    row: -1,
  })
})
