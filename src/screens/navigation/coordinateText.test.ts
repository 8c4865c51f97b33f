import { expect, test } from 'vitest'
import { clearNoNum, coordinateOf } from './coordinateText'

test.each([
  ['007', '7', 7],
  ['1.2.3', '1.23', 1.23],
  ['..5', '.5', 0.5],
  ['12a', '12', 12],
  ['', '0', 0],
  ['-3', '-3', -3],
  // While a place in the south or west is typed or corrected, its minus stays.
  ['-', '-', 0],
  ['-0', '-0', -0],
  ['0-', '-', 0],
  ['-58,38', '-58.38', -58.38],
  ['-58.38x', '-58.38', -58.38],
  ['5-8', '58', 58],
])('"%s" is kept as "%s"', (typed, kept, value) => {
  expect(clearNoNum(typed)).toBe(kept)
  expect(coordinateOf(kept)).toBeCloseTo(value, 10)
})
