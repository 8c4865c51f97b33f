/*
 * Each table row builds pairs from a known formula, so the fitted way has a known answer. The
 * tests cover moving a point, the errors reported for surplus pairs, and the codes thrown for
 * unusable pairs.
 */
import { expect, test } from 'vitest'
import { TransformationMode } from '../codes/TransformationMode'
import type { Position } from '../geometry/types'
import { fitPairs } from './fitPairs'

const { OFFSET, RECTANGLE, LINE, QUADRATIC } = TransformationMode

/** Pairs that a known way would make. */
const by = (way: (x: number, y: number) => Position, ...places: [number, number][]) =>
  places.map((original) => ({ original, target: way(...original) }))

const square: [number, number][] = [
  [0, 0],
  [10, 0],
  [10, 10],
  [0, 10],
]
/**
 * One more than the six that QUADRATIC needs; `slice(2)` below leaves five.
 */
const seven: [number, number][] = [...square, [5, 3], [2, 7], [8, 6]]
/**
 * At (10, 10) this gives 10 + 1 and 10 + 2, hence the expected [11, 12].
 */
const bend = (x: number, y: number) => [x + 0.01 * x * x, y + 0.02 * x * y]
/** A church tower as the middle of the world, and a national grid, with a turn of some degrees. */
const grid = (x: number, y: number) => [3500000 + 0.96 * x - 0.28 * y, 5540407 + 0.28 * x + 0.96 * y]

test.each([
  ['by one pair', OFFSET, by((x, y) => [x + 100, y - 3], [4, 5]), [5, 5], [105, 2]],
  [
    'by a rectangle, each axis for itself',
    RECTANGLE,
    [
      { original: [0, 0], target: [100, 100] },
      { original: [10, 20], target: [120, 160] },
    ],
    [5, 5],
    [110, 115],
  ],
  ['by a turn into a national grid', LINE, by(grid, ...square), [-70, 250], grid(-70, 250)],
  ['out of a national grid', LINE, by(grid, ...square).map(turned), grid(-70, 250), [-70, 250]],
  ['by curves', QUADRATIC, by(bend, ...seven), [10, 10], [11, 12]],
])('moves data %s', (_, mode, pairs, from, to) => {
  const [x, y] = fitPairs(mode, pairs).move(from)
  expect(Math.hypot(x - to[0], y - to[1])).toBeLessThan(1e-6)
})

/**
 * Must stay a function declaration: the table above calls it while the module loads, before a
 * `const` here would be set.
 */
function turned({ original, target }: { original: Position; target: Position }) {
  return { original: target, target: original }
}

test('errors show how far each pair disagrees with the others, once there are more than needed', () => {
  const pairs = by(grid, ...square)
  expect(fitPairs(LINE, pairs.slice(1)).errors).toBeNull()
  const [first, ...others] = pairs
  // Four corners leave an affine fit one spare condition, so the shift of 0.4 spreads evenly: 0.1
  // at each corner.
  const off = { ...first, target: [first.target[0] + 0.4, first.target[1]] }
  expect(fitPairs(LINE, [off, ...others]).errors).toEqual(
    [0.1, 0.1, 0.1, 0.1].map((n) => expect.closeTo(n, 6)),
  )
})

/**
 * The last point is 0.01 off the line, but scaled by about 150 that is under 7e-5, below the 1e-4
 * that LINE demands.
 */
const slanted: [number, number][] = [
  [3500000, 5500000],
  [3500100, 5500100],
  [3500200, 5500200],
  [3500300, 5500300.01],
]
/**
 * Eight points are enough by count, but on a circle the squares of x and y depend on the lower
 * terms, so the last column has nothing of its own.
 */
const circle = Array.from({ length: 8 }, (_, n): [number, number] => [Math.cos(n), Math.sin(n)])
const same = (x: number, y: number) => [x, y]

// With targets in one line the sources form a sound square, so only the check of the targets can
// refuse them.
test.each([
  ['no pair at all', OFFSET, [], 'too-few'],
  ['one pair too few', QUADRATIC, by(bend, ...seven.slice(2)), 'too-few'],
  ['sources in one line', LINE, by(same, ...slanted), 'in-line'],
  [
    'targets in one line',
    LINE,
    by(same, ...slanted).map((pair, n) => ({ ...pair, original: square[n] })),
    'in-line',
  ],
  ['a rectangle without height', RECTANGLE, by(same, [0, 5], [10, 5]), 'in-line'],
  ['two pairs at one place', RECTANGLE, by(same, [3, 5], [3, 5]), 'in-line'],
  ['all on one circle', QUADRATIC, by(same, ...circle), 'in-line'],
])('refuses %s', (_, mode, pairs, code) => {
  expect(() => fitPairs(mode, pairs)).toThrow(expect.objectContaining({ name: 'BadValue', code }))
})
