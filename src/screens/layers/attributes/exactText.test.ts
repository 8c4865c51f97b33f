/*
 * Checks that numbers are written out plainly, without exponents, grouping or the noise of binary
 * fractions.
 */
import { expect, test } from 'vitest'
import { exactText } from './exactText'

test.each([
  [12, '12'],
  [2.5, '2.5'],
  [4416836.35271828, '4416836.35271828'],
  [0.1 + 0.2, '0.3'],
  [-1.25e-9, '-0.00000000125'],
  [2 ** 53, '9007199254740992'],
])('%d is told as %s', (number, text) => {
  expect(exactText(number)).toBe(text)
})
