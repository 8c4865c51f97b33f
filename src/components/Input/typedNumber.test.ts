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
])('a field for numbers that holds "%s" makes of "%s" "%s"', (before, typed, after) => {
  expect(textAfter(before, typed, 'decimal-pad')).toBe(after)
  expect(textAfter(before, typed)).toBe(typed)
})
