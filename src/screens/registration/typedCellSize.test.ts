/*
 * Pins that typedCellSize gives a number without a point and text with one.
 */
import { expect, test } from 'vitest'
import { typedCellSize } from './typedCellSize'

test.each([
  ['12a.5.6', '12.56'],
  ['007', 7],
  ['-3', 3],
  ['', 0],
  ['5.', '5.'],
])('takes "%s" as %s', (typed, size) => {
  expect(typedCellSize(typed)).toBe(size)
})
