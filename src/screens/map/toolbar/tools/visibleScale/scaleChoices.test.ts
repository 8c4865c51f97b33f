/*
 * Checks where the present scale lands among the usual ones, and that none is doubled.
 */
import { expect, test } from 'vitest'
import { scaleChoices } from './scaleChoices'

test.each([
  ['no limit stands first', 0, 'None', 0, 18],
  ['a usual one is taken', 25_000, '1 : 25,000', 4, 17],
  ['another one goes between', 30_000, '1 : 30,000', 5, 18],
  ['a very small scale goes last', 300_000_000, '1 : 300,000,000', 17, 18],
])('%s', (_, value, key, place, count) => {
  const { choices, present } = scaleChoices(value, 'None')
  expect(present).toEqual({ key, value })
  // `indexOf` compares by identity, so `present` must be the very object in the list, not an equal
  // copy.
  expect([choices.indexOf(present), choices.length]).toEqual([place, count])
})
