import { expect, test } from 'vitest'
import { NearPoints } from './NearPoints'

test('points along a line that is hardly bent are found as quickly as any others', () => {
  const xs = Float64Array.from({ length: 50 }, (_, i) => i * 20_000)
  const ys = xs.map((_, i) => (i % 2) * 1e-6)
  const near = new NearPoints(xs, ys, 2)
  for (let i = 0; i < 200; i++) expect(near.find(980_001, i * 5000, 2)).toBe(2)
  expect([...near.found]).toEqual([49, 48])
})
