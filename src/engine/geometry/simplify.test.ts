/*
 * Checks that simplifying stays within its tolerance and keeps rings usable, and that smoothing
 * adds positions without losing the given vertices.
 */
import { expect, test } from 'vitest'
import { nearestOnLine } from './nearest'
import { simplify } from './simplify'
import { smooth } from './smooth'
import type { Line } from './types'

const stroke: Line = Array.from({ length: 20_000 }, (_, n) => [
  n / 100,
  Math.sin(n / 1000) * 20 + Math.sin(n) / 10,
])

test('a long stroke needs few positions and stays where it was drawn', () => {
  const simple = simplify(stroke, 0.5)
  expect(simple.length).toBeLessThan(100)
  expect([simple[0], simple.at(-1)]).toEqual([stroke[0], stroke.at(-1)])
  // Every 97th position is enough of a sample and keeps the test quick.
  for (let n = 0; n < stroke.length; n += 97)
    expect(nearestOnLine(simple, stroke[n]).away).toBeLessThanOrEqual(0.5)
})

test('a ring stays a ring however much is left out', () => {
  const ring: Line = [
    [0, 0],
    [1, 0],
    [1, 1],
    [0, 1],
    [0, 0],
  ]
  // With this tolerance only the two equal ends would be left, so the ring comes back whole.
  expect(simplify(ring, 100)).toEqual(ring)
})

test('a smooth line still goes through every surveyed vertex', () => {
  const line: Line = [
    [0, 0],
    [10, 0],
    [10, 10],
    [20, 10],
  ]
  const soft = smooth(line, 5)
  // One start and three edges of 5 steps make 16 positions, and every fifth is an old vertex.
  expect(soft).toHaveLength(16)
  expect(soft.filter((_, n) => n % 5 === 0)).toEqual(line)
  // Position 7 is two steps into the upright edge, where the curve swings out to x = 10.24.
  expect(soft[7][0]).toBeGreaterThan(10)
})
