/*
 * Checks the proposals for an interpolation, which are its area and cell size, and how typed
 * numbers end up in the engine's record.
 */
import { expect, test } from 'vitest'
import { isTooFine, methodRows, numbersOf, searchRows, usualCell, widened } from './interpolation'

// In the last case the height is 0, so a twentieth of the width, 500 / 20 = 25, is added below and
// above. The cell is then 500 / 250 = 2.
test.each([
  ['a site of 100 m', [0, 0, 100, 100], [0, 0, 100, 100], 0.5],
  ['a town in degrees', [116.3, 39.9, 116.4, 39.95], [116.3, 39.9, 116.4, 39.95], 0.0005],
  ['points in one line', [250, 500, 750, 500], [250, 475, 750, 525], 2],
])('%s is proposed an area with cells of a fitting size', (_, reach, area, cell) => {
  const boundsOf = ([left, bottom, right, top]: number[]) => ({ left, bottom, right, top }) as never
  expect(widened(boundsOf(reach))).toEqual(boundsOf(area))
  expect(usualCell(boundsOf(area))).toBe(cell)
  expect(isTooFine(boundsOf(area), cell)).toBe(false)
  expect(isTooFine(boundsOf(area), cell / 1000)).toBe(true)
})

test('numbers that were left empty are as usual, and others lie where they may', () => {
  const typed = { searchRadius: '', expectedCount: '20' }
  expect(numbersOf(searchRows.SEARCH_FIXED_LENGTH, typed)).toEqual({ searchRadius: 0, expectedCount: 12 })
  // The lone "-" is no number and ends as 0, not as the usual 23 of `mean`, which only an empty
  // text would get.
  const turned = { rotation: '400', sill: '5', mean: '-' }
  expect(numbersOf(methodRows.SIMPLE_KRIGING, turned)).toEqual({
    rotation: 360,
    mean: 0,
    sill: 5,
    range: 0,
    nugget: 0,
  })
})
