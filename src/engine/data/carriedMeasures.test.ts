/*
 * Edits a line whose positions a, b and c measure 10, 20 and 30, and compares what each position
 * of the new line gets; `other` is a place the old line did not have.
 */
import { expect, test } from 'vitest'
import { carriedMeasures } from './carriedMeasures'

const [a, b, c, other] = [
  [0, 0],
  [5, 0],
  [9, 0],
  [7, 7],
] as const
const none = Number.NaN

test.each([
  ['one that came has none', [a, other, b, c], [10, none, 20, 30]],
  ['one that went takes its own along', [a, c], [10, 30]],
  ['one that moved keeps its own', [a, other, c], [10, 20, 30]],
  ['all that moved keep their own', [other, other, other], [10, 20, 30]],
  ['a line turned round takes them along', [c, b, a], [30, 20, 10]],
  ['one moved and another came elsewhere', [other, b, other, c], [10, 20, none, 30]],
])('measures of an edited line: %s', (_, after, measures) => {
  expect(
    carriedMeasures(
      [a, b, c].map((each) => [...each]),
      [10, 20, 30],
      after.map((each) => [...each]),
    ),
  ).toEqual(measures)
})

// All 300,000 old positions share one place, so this stays quick only while passed ones are
// dropped.
test('a receiver that stood still for a day is no longer work than any other', () => {
  const still = Array.from({ length: 3e5 }, () => [1, 2])
  const times = still.map((_, second) => second)
  expect(carriedMeasures(still, times, [...still, [3, 4]])).toEqual([...times, Number.NaN])
})
