/*
 * Checks erasing, uniting, cutting holes and patching them on small boxes whose areas can be
 * worked out by hand. Results are boiled down to pieces, holes and area, so the tests don't depend
 * on where a ring starts or which way it runs.
 */
import { describe, expect, test } from 'vitest'
import { drawHole } from './drawHole'
import { eraseRegion } from './eraseRegion'
import { holeAt } from './holeAt'
import { patchHole } from './patchHole'
import { planeArea } from './planeArea'
import { piecesOf, type Region } from './region'
import type { Line } from './types'
import { uniteRegions } from './uniteRegions'

/**
 * Closed and counter-clockwise: the first corner comes again at the end, as the ring functions
 * expect.
 */
const box = (left: number, bottom: number, right: number, top: number): Line => [
  [left, bottom],
  [right, bottom],
  [right, top],
  [left, top],
  [left, bottom],
]
const polygon = (...coordinates: Line[]): Region => ({ type: 'Polygon', coordinates })
const plain = polygon(box(0, 0, 10, 10))
const withHole = polygon(box(0, 0, 10, 10), box(4, 4, 6, 6))

/** Pieces, holes and area. */
const facts = (region: Region | null) => {
  const pieces = region ? piecesOf(region) : []
  const area = pieces.reduce((sum, piece) => sum + planeArea(piece), 0)
  // Flattening gives all rings, and one ring of each piece is its outline, so the difference is
  // the number of holes. `withHole` has 2 rings in 1 piece: [1, 1, 96]. Rounding hides noise in
  // the last digits, and null counts as [0, 0, 0].
  return [pieces.length, pieces.flat().length - pieces.length, Number(area.toFixed(6))]
}

describe('erase', () => {
  // Around the hole, the eraser of 16 swallows the hole of 4, which leaves 100 − 16 = 84. The
  // stroke that crosses itself covers two triangles of 25, left and right, so the upper and the
  // lower one remain: two pieces, 50 together.
  test.each<[string, Region, Region, number[]]>([
    ['a corner', plain, polygon(box(8, 8, 12, 12)), [1, 0, 96]],
    ['the middle strip: two pieces are left', plain, polygon(box(4, -1, 6, 11)), [2, 0, 80]],
    ['everything', plain, polygon(box(-1, -1, 11, 11)), [0, 0, 0]],
    ['nothing when only edges touch', plain, polygon(box(10, 0, 20, 10)), [1, 0, 100]],
    ['around a hole', withHole, polygon(box(3, 3, 7, 7)), [1, 1, 84]],
    [
      'with a stroke that crosses itself',
      plain,
      polygon([
        [0, 0],
        [10, 10],
        [10, 0],
        [0, 10],
        [0, 0],
      ]),
      [2, 0, 50],
    ],
  ])('%s', async (_, region, eraser, expected) => {
    expect(facts(await eraseRegion(region, eraser))).toEqual(expected)
  })
})

describe('unite', () => {
  // At this size neighbouring doubles lie about 7.5e-9 apart, so the extra 0.000000007 in the last
  // row opens a gap of a single step between the boxes. The union must still be one piece.
  const shift = 39447833.7
  test.each<[string, Region, Region, number[]]>([
    ['neighbours lose their common edge', plain, polygon(box(10, 0, 15, 10)), [1, 0, 150]],
    ['distant ones stay two pieces', plain, polygon(box(20, 0, 30, 10)), [2, 0, 200]],
    ['a region fills the hole of another', withHole, polygon(box(4, 4, 6, 6)), [1, 0, 100]],
    [
      'edges apart by rounding alone leave no gap',
      polygon(box(shift, 0, shift + 10, 10)),
      polygon(box(shift + 10.000000007, 0, shift + 20, 10)),
      [1, 0, 200],
    ],
  ])('%s', async (_, a, b, expected) => {
    const united = await uniteRegions(a, b)
    expect(facts(united)).toEqual(expected)
  })
})

describe('holes', () => {
  // The overlapping hole of 9 shares 1 with the old hole of 4, so together they take 12 and leave
  // 88. A hole that reaches over the edge or equals the region must leave the area at 100.
  test.each<[string, Region, Region, number[]]>([
    ['is cut', plain, polygon(box(2, 2, 4, 4)), [1, 1, 96]],
    ['joins one that it overlaps', withHole, polygon(box(5, 5, 8, 8)), [1, 1, 88]],
    ['never cuts through the edge', plain, polygon(box(8, 8, 12, 12)), [1, 0, 100]],
    ['never takes the whole region', plain, plain, [1, 0, 100]],
  ])('a drawn one %s', async (_, region, hole, expected) => {
    expect(facts(await drawHole(region, hole))).toEqual(expected)
  })

  // The position [5, 5] lies in the hole and [1, 1] in solid ground. The second one must give
  // null, and patching there must keep the hole.
  test('are found and patched where one points, and only there', () => {
    expect(facts(holeAt(withHole, [5, 5]))).toEqual([1, 0, 4])
    expect(holeAt(withHole, [1, 1])).toBeNull()
    expect(facts(patchHole(withHole, [5, 5]))).toEqual([1, 0, 100])
    expect(facts(patchHole(withHole, [1, 1]))).toEqual([1, 1, 96])
  })
})
