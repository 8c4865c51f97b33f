/*
 * Checks the arithmetic of the counter without drawing it: steps by difference or factor, their
 * rounding and limits, and how text is treated while it is being typed.
 */
import { expect, test } from 'vitest'
import { type Direction, type Steps, stepped, withinLimits } from './stepping'

test.each<[string, number, Direction, Steps, number]>([
  ['tenths without the remains of binary numbers', 0.2, 1, { commonDifference: 0.1 }, 0.3],
  ['down by tenths', 0.3, -1, { commonDifference: 0.1 }, 0.2],
  ['hundredths', 0.1, 1, { commonDifference: 0.05 }, 0.15],
  ['a whole step keeps the fraction of the number', 0.75, 1, {}, 1.75],
  ['a factor', 0.07, 1, { times: 10 }, 0.7],
  ['a factor downwards', 0.01, -1, { times: 10 }, 0.001],
  ['stops at the least', 1.5, -1, { minValue: 1 }, 1],
  ['stops at the most', 95, 1, { maxValue: 100, commonDifference: 10 }, 100],
  ['stays at the most', 5, 1, { maxValue: 5 }, 5],
  ['comes back from above the most', 12, -1, { maxValue: 10 }, 11],
  ['limits may be texts', 9, 1, { maxValue: '10', commonDifference: 5 }, 10],
  ['zero is a limit, the empty text none', 0, -1, { minValue: 0 }, 0],
  ['no limit', 0, -1, { minValue: '', maxValue: '' }, -1],
])('%s', (_, value, direction, steps, expected) => {
  // Compares exactly, since 0.2 + 0.1 is 0.30000000000000004 before it is rounded to the one
  // decimal of 0.1.
  expect(stepped(value, direction, steps)).toBe(expected)
})

// An accepted entry counts as the text "25", a corrected one as the limit 100, a number. "-2" is
// above -10 but stays in the field, since "-25" would fit.
test.each([
  ['2', 10, 100, '2', 10],
  ['25', 10, 100, '25', '25'],
  ['250', 10, 100, '100', 100],
  ['-2', -100, -10, '-2', -10],
  ['-5', 0, 10, '0', 0],
  ['', 1, 10, '', ''],
])('"%s", typed between %d and %d, stays "%s" and counts as %s', (typed, minValue, maxValue, text, taken) => {
  expect(withinLimits(typed, { minValue, maxValue })).toEqual({ text, taken })
})
