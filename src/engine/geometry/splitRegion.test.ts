/*
 * Cuts regions along lines and compares the areas of the parts, which must come largest first. A
 * last test repeats this with large coordinates, where rounding could lose area or shift corners.
 */
import { describe, expect, test } from 'vitest'
import { planeArea } from './planeArea'
import { piecesOf, type Region } from './region'
import { splitRegion } from './splitRegion'
import type { Line } from './types'

/**
 * Takes x and y in turn and closes the ring: ring(0, 0, 10, 0, 10, 10) gives four positions, the
 * last equal to the first.
 */
const ring = (...numbers: number[]): Line => {
  const line = Array.from({ length: numbers.length / 2 }, (_, n) => [numbers[2 * n], numbers[2 * n + 1]])
  return [...line, line[0]]
}
const line = (...numbers: number[]): Line => ring(...numbers).slice(0, -1)
const square = ring(0, 0, 10, 0, 10, 10, 0, 10)
const polygon = (...coordinates: Line[]): Region => ({ type: 'Polygon', coordinates })
/**
 * One number for each region, its pieces summed and holes taken off, in the order of the parts.
 */
const areas = (regions: Region[]) =>
  regions.map((region) => piecesOf(region).reduce((sum, piece) => sum + planeArea(piece), 0))

describe('a line cuts', () => {
  const plain = polygon(square)
  const withHole = polygon(square, ring(4, 4, 6, 4, 6, 6, 4, 6))
  // A base of 20 and three teeth of 16 make 68. The cut at y = 6 takes a tip of 2 × 4 from each
  // tooth, which leaves 44.
  const comb = polygon(ring(0, 0, 10, 0, 10, 10, 8, 10, 8, 2, 6, 2, 6, 10, 4, 10, 4, 2, 2, 2, 2, 10, 0, 10))
  // Two triangles of 25 that touch at 5,5. The cut at x = 2.5 takes 6.25 off the left one; its
  // other 18.75 and the uncut triangle make 43.75.
  const bowTie = polygon(ring(0, 0, 10, 10, 10, 0, 0, 10))
  const two: Region = { type: 'MultiPolygon', coordinates: [[square], [ring(20, 0, 30, 0, 30, 10, 20, 10)]] }
  // A knife that ends inside, or only runs along an edge, must give back one region. The way into
  // the hole and out to the right takes a quarter of 25 less 1 of the hole: 24, and 72 remain.
  test.each<[string, Region, Line, number[]]>([
    ['straight through', plain, line(4, -1, 4, 11), [60, 40]],
    ['from corner to corner', plain, line(0, 0, 10, 10), [50, 50]],
    ['through one vertex only', plain, line(-5, 5, 5, -5), [100]],
    ['along an edge', plain, line(-1, 0, 11, 0), [100]],
    ['not quite through', plain, line(5, -1, 5, 9.9), [100]],
    ['a loop out of the middle', plain, line(5, -1, 5, 4, 7, 6, 3, 6, 5, 4, 5, 3), [96, 4]],
    ['through a hole', withHole, line(5, -1, 5, 11), [48, 48]],
    ['into a hole and back by another way', withHole, line(5, -1, 5, 5, 11, 5), [72, 24]],
    ['into a hole without coming out', withHole, line(5, -1, 5, 5), [96]],
    ['touching a hole along its edge', withHole, line(4, -1, 4, 11), [56, 40]],
    ['several teeth at once', comb, line(-1, 6, 11, 6), [44, 8, 8, 8]],
    ['a ring that crosses itself', bowTie, line(2.5, -1, 2.5, 11), [43.75, 6.25]],
    ['one of two pieces: the other stays with the largest', two, line(4, -1, 4, 11), [160, 40]],
  ])('%s', async (_, region, knife, expected) => {
    const parts = await splitRegion(region, knife)
    expect(areas(parts).map((area) => Number(area.toFixed(9)))).toEqual(expected)
  })
})

test('a cut far from the origin loses nothing and moves no old corner', async () => {
  const [x, y] = [39447833.713, 4418603.829]
  const parcel = polygon(ring(x, y, x + 31.27, y + 0.41, x + 30.9, y + 22.08, x - 0.3, y + 21.7))
  const parts = await splitRegion(parcel, line(x + 10.1, y - 5, x + 11.3, y + 40))
  expect(parts).toHaveLength(2)
  // Within half a millionth of the parcel's area: the two parts may neither overlap nor leave a
  // gap.
  expect(areas(parts)[0] + areas(parts)[1]).toBeCloseTo(areas([parcel])[0], 6)
  const corners = parts.flatMap((part) => piecesOf(part).flat(2)).map(String)
  // Compared as text, so an old corner must come back with exactly the same numbers, not just
  // close ones.
  for (const corner of parcel.coordinates[0] as Line) expect(corners).toContain(String(corner))
})
