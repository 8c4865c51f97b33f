/*
 * Checks on small distance tables which stops each centre gets and in what order, or that the
 * answer is null.
 */
import { expect, test } from 'vitest'
import { sharedVisits } from './sharedVisits'

/** Places on one straight road. */
const along = (...places: number[]) => places.map((from) => places.map((to) => Math.abs(from - to)))
/**
 * No sum with this beats the infinite start of the search, so such a stop finds no place.
 */
const far = Number.POSITIVE_INFINITY

test.each([
  ['each stop goes to the centre near it', along(0, 100, 90, 10, 120), 2, [[1], [0, 2]]],
  ['a stop goes to the one who passes it anyway', along(0, 100, 51, 30, 49), 2, [[1, 2, 0], []]],
  [
    'nobody goes where no way leads',
    [
      [0, far],
      [far, 0],
    ],
    1,
    null,
  ],
])('%s', (_, distances, centres, visits) => {
  expect(sharedVisits(distances, centres)).toEqual(visits)
})
