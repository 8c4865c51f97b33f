/*
 * Checks that `find` answers how many points it got and leaves their indices in `found`, for a
 * nearly straight row and for a scattered set compared with a full sort.
 */
import { expect, test } from 'vitest'
import { NearPoints } from './NearPoints'

test('points along a line that is hardly bent are found as quickly as any others', () => {
  const xs = Float64Array.from({ length: 50 }, (_, i) => i * 20_000)
  const ys = xs.map((_, i) => (i % 2) * 1e-6)
  const near = new NearPoints(xs, ys, 2)
  for (let i = 0; i < 200; i++) expect(near.find(980_001, i * 5000, 2)).toBe(2)
  expect([...near.found]).toEqual([49, 48])
})

test('many are the nearest ones, too', () => {
  // 997 is prime, so points 997 to 999 coincide with 0 to 2.
  const [xs, ys] = [7919, 104729].map((prime) =>
    Float64Array.from({ length: 1000 }, (_, i) => (i * prime) % 997),
  )
  const near = new NearPoints(xs, ys, 300)
  const away = (i: number) => (xs[i] - 400) ** 2 + (ys[i] - 300) ** 2
  const nearest = Array.from(xs.keys())
    .map(away)
    .sort((one, other) => one - other)
  expect(near.find(400, 300, 300)).toBe(300)
  // Distances are compared, not indices, because equally distant points may stand in for each
  // other.
  expect([...near.found].map(away).sort((one, other) => one - other)).toEqual(nearest.slice(0, 300))
})
