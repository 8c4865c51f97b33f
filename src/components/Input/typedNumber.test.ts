/*
 * Checks that number fields keep readable numbers and their beginnings, and otherwise fall back to
 * the text before.
 */
import { expect, test } from 'vitest'
import { textAfter } from './typedNumber'

test.each([
  ['12', '12a', '12'],
  ['12', '12,', '12.'],
  ['', '٣٠٩٫٥', '309.5'],
  ['1.5', '1.5,', '1.5'],
  ['0', '0-', '-'],
  ['5', '5-', '5'],
  ['', '.', '.'],
  ['-', '-.', '-.'],
  ['7', '', ''],
  // Pasted.
  ['', '−58.38', '-58.38'],
  ['', '\u2066-58.38\u2069', '-58.38'],
  ['', '5,540,123.45', '5540123.45'],
  ['', '5.540.123,45', '5540123.45'],
])('a field for numbers that holds "%s" makes of "%s" "%s"', (before, typed, after) => {
  expect(textAfter(before, typed, 'decimal-pad')).toBe(after)
  // Without a number keyboard the same typing passes through unchanged.
  expect(textAfter(before, typed)).toBe(typed)
})
