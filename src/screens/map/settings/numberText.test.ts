/*
 * Checks how numbers turn into text for the rows and back again, and which typed texts pass as a
 * number, a scale or an angle.
 */
import { expect, test } from 'vitest'
import {
  formatCoordinate,
  formatNumberToString,
  formatStringToNumber,
  formatTyped,
  isAngle,
  isNumber,
  isScale,
  placeDigits,
} from './numberText'

test.each([
  [50000, '50,000'],
  ['50000.000000', '50,000'],
  ['12.500000', '12.500000'],
  [-1234567.25, '-1,234,567.25'],
  [116.9996, '116.9996'],
  [0.0004, '0.0004'],
  [-2.5e-7, '-0.000000250000'],
  [3e-17, '0'],
])('%s shows as %s', (value, shown) => {
  expect(formatNumberToString(value)).toBe(shown)
  // Twelve digits allow a difference below 5e-13, so 3e-17 may show as 0 and still count as read
  // back.
  expect(formatStringToNumber(shown)).toBeCloseTo(Number(value), 12)
})

test('a coordinate shows no more than can be told apart on the ground', () => {
  expect(formatCoordinate(116.39475000012)).toBe('116.39475')
  expect(formatCoordinate(4416836.3512345, placeDigits.metres)).toBe('4,416,836.35')
})

// Rows without a fourth entry are no numbers, so formatTyped isn't asked about them.
test.each([
  ['50000', true, true, '50,000'],
  ['12.5', true, true, '12.500000'],
  ['-12', true, false, '-12'],
  ['0', true, false, '0'],
  ['0.00', true, false, '0'],
  ['', false, false],
  ['abc', false, false],
  ['12.', false, false],
  ['1,000', false, false],
  ['1e3', false, false],
])('"%s" is a number: %s, a scale: %s', (text, number, scale, shown?: string) => {
  expect([isNumber(text), isScale(text)]).toEqual([number, scale])
  if (shown) expect(formatTyped(text)).toBe(shown)
})

test('an angle is a plain number of degrees, once round at the most', () => {
  // An angle may begin or end with its decimal point, which isNumber refuses, as "12." shows
  // above.
  expect(['-360', '.5', '30.', '+7'].every(isAngle)).toBe(true)
  expect(['361', '1e2', '', ' ', '-'].some(isAngle)).toBe(false)
})
