/*
 * Pins the sum over fields at 3 + 4 = 7 for pie and the farthest value, |-9| = 9, for bar.
 */
import { expect, test } from 'vitest'
import { greatestOf } from './greatestOf'

test('shares are measured together, everything else by itself; empty cells and debts add nothing to a whole', () => {
  const fields = [Float64Array.of(3, Number.NaN, -9), Float64Array.of(4, 5, 2)]
  expect([greatestOf('pie', fields), greatestOf('bar', fields), greatestOf('ring', [])]).toEqual([7, 9, 0])
})
