/*
 * Checks how typed coordinates are read, shown and refused.
 */
import { expect, test } from 'vitest'
import { coordinateText, coordinateValue, onlyNumberSigns, withTyped } from './controlPointRows'

// Foreign signs are dropped, and reading stops at a misplaced one.
test.each([
  ['12.5.3', 12.5],
  ['1-2', 1],
  ['-7.', -7],
  ['a.5 m', 0.5],
  ['-', 0],
  ['', 0],
])('reads "%s" as %d', (typed, value) => {
  expect(coordinateValue(onlyNumberSigns(typed))).toBe(value)
})

// Long fractions and tiny exponents must survive the round trip.
test.each([0.1, -5540407.241999999, 1.5e-9, 123456789.12345679])(
  'shows %d so that it reads back',
  (value) => {
    expect(coordinateValue(onlyNumberSigns(coordinateText(value)))).toBe(value)
  },
)

// Refused typing keeps x at -10.
test.each(['--10.5', '10.005, 49.999'])('"%s" is no coordinate, and leaves the one before', (typed) => {
  const row = { originalPoint: null, targetPoint: { x: -10, y: 5 } }
  expect(withTyped(row, 'targetPoint', 'x', typed)).toEqual(row)
})
