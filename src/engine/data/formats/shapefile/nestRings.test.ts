import { expect, test } from 'vitest'
import { nestRings } from './nestRings'

const square = (from: number, to: number) => [from, from, from, to, to, to, to, from, from, from]

test('rings are nested by where they lie, whichever way they run', () => {
  // A lake with an island that has a pond, a second lake that touches the shore, and land beside.
  const rings = [square(4, 6), square(0, 20), square(3, 10), square(4.5, 5), square(30, 40), square(0, 2)]
  const xy = Float64Array.from(rings.flat())
  const starts = [0, 5, 10, 15, 20, 25, 30]
  expect(nestRings(xy, starts)).toEqual([[1, 2, 5], [4], [0, 3]])
})

test('a region may have a hundred thousand islands, each with a lake', () => {
  const rings = Array.from({ length: 1e5 }, (_, n) => [square(n, n + 0.5), square(n + 0.1, n + 0.2)]).flat()
  const areas = nestRings(
    Float64Array.from(rings.flat()),
    Array.from({ length: rings.length + 1 }, (_, n) => 5 * n),
  )
  expect(areas).toHaveLength(1e5)
  expect(areas.every(([island, lake]) => lake === island! + 1)).toBe(true)
})
