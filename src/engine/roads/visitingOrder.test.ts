/*
 * Checks `visitingOrder` on small tables that can be solved by hand, and on one with too many
 * places to try every order.
 */
import { expect, test } from 'vitest'
import { visitingOrder } from './visitingOrder'

/** Places along a straight road, by how far along it they lie. */
const along = (...places: number[]) => places.map((from) => places.map((to) => Math.abs(to - from)))

test('takes the shortest way through all places, to a given end if there is one', () => {
  expect(visitingOrder(along(0, 30, 10, 20))).toEqual([0, 2, 3, 1])
  // Place 3, at 20, has to be the end, so the way goes 0, 10, 30, 20: 40 long instead of 30.
  expect(visitingOrder(along(0, 30, 10, 20), true)).toEqual([0, 2, 1, 3])
  expect(visitingOrder([[0]])).toEqual([0])
  // Only one way leads round: 0, 2, 1.
  expect(
    visitingOrder([
      [0, Infinity, 1],
      [1, 0, Infinity],
      [Infinity, 1, 0],
    ]),
  ).toEqual([0, 2, 1])
  expect(
    visitingOrder([
      [0, Infinity],
      [Infinity, 0],
    ]),
  ).toBeNull()
})

test('forty places on a ring are visited one after another', () => {
  // 27 and 40 have no common divisor but 1, so 0 to 39 come once each, scrambled: 0, 27, 14, 1.
  const ring = Array.from({ length: 40 }, (_, n) => (n * 27) % 40)
  const steps = ring.map((from) => ring.map((to) => Math.min((to - from + 40) % 40, (from - to + 40) % 40)))
  const order = visitingOrder(steps)!
  const length = order.reduce((sum, place, n) => (n ? sum + steps[order[n - 1]][place] : 0), 0)
  // 39 steps of 1 are the least possible; the set shows that no place is missing or doubled.
  expect([new Set(order).size, length]).toEqual([40, 39])
})
