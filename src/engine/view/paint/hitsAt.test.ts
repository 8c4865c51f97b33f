/*
 * Builds one-object vector paintings and asks what a point of the picture meets: `hitsAt` has to
 * return the object's id, `hides` whether it covers what lies below. With its centre at 0, 0 and a
 * resolution of 1, the camera puts the map's origin at 100, 100 of a 200 by 200 picture, so the
 * expected places can be reckoned by hand.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ViewBlock } from '../../data/types'
import { defaultStyle } from '../../document/defaultStyle'
import type { ObjectStyle } from '../../document/style'
import { drawWith } from '../../symbols/symbolSet'
import type { SymbolLibrary } from '../../symbols/types'
import { VectorPainting } from './VectorPainting'

/** A flag, which stands on its foot. */
const symbols: SymbolLibrary<'marker'> = {
  format: 'quorvi-symbols',
  version: 1,
  kind: 'marker',
  root: { name: 'Own', symbols: [{ id: 7, name: 'Flag', box: 10, anchor: [5, 10], paths: [] }], groups: [] },
}
// Vitest runs the tables of `test.each` while it collects the tests, before this hook. The
// paintings therefore already exist when the flag becomes known.
beforeAll(() => drawWith([symbols]))
afterAll(() => drawWith([]))

/**
 * Layout units in a millimetre: a size of `80 / millimetre` comes out as 80 units.
 */
const millimetre = 96 / 25.4
const square = [-50, -50, 50, -50, 50, 50, -50, 50, -50, -50]
const painted = (
  shape: number,
  coordinates: number[],
  own: ObjectStyle,
  degrees = 0,
  grains?: [width: number, told: number],
) => {
  // A single part holds all positions: the ten numbers of `square` give an end of 5.
  const block: ViewBlock = {
    ids: Float64Array.of(3),
    objects: Uint32Array.of(0, 1),
    parts: Uint32Array.of(0, coordinates.length / 2),
    coordinates: Float64Array.from(coordinates),
    shapes: Uint8Array.of(shape),
    ...(grains && { grains: Float32Array.from(grains) }),
    styles: [own],
    values: {},
    thinned: false,
  }
  const look = {
    ...{ tone: { mode: 0 as const, fixed: {} }, overlap: false, readable: false, clip: null },
    ...{ fixedMarkers: false, fixedTexts: true },
  }
  const rotation = (degrees * Math.PI) / 180
  const camera = { center: [0, 0], resolution: 1, rotation, width: 200, height: 200 }
  const picture = { camera, look, ratio: 1, crs: { name: '', definition: '' } } as never
  return new VectorPainting({ picture, style: defaultStyle(0), hidden: new Set() }, block)
}

// A symbol 80 wide reaches from 60 to 140, so 138 is on it and 145 stays outside even with a reach
// of 1. The flag's anchor is the bottom middle of its box, so it rises from 100 to 20; a quarter
// turn lays it to the right instead.
test.each<[string, VectorPainting, [x: number, y: number], boolean]>([
  ['a wide symbol at its rim', painted(0, [0, 0], { marker: { size: 80 / millimetre } }), [138, 100], true],
  ['nothing beside it', painted(0, [0, 0], { marker: { size: 80 / millimetre } }), [145, 100], false],
  [
    'a flag above its foot',
    painted(0, [0, 0], { marker: { symbol: 7, size: 80 / millimetre } }),
    [100, 30],
    true,
  ],
  [
    'a flag that turns with the map',
    painted(0, [0, 0], { marker: { symbol: 7, size: 80 / millimetre } }, 90),
    [170, 100],
    true,
  ],
  [
    'a wide line at its edge',
    painted(1, [-50, 0, 50, 0], { line: { width: 40 / millimetre } }),
    [100, 118],
    true,
  ],
])('a finger finds %s', (_, painting, [x, y], isFound) => {
  expect(painting.hitsAt({ x, y }, 1).map(({ id }) => id)).toEqual(isFound ? [3] : [])
})

test.each<[string, ObjectStyle, number, boolean]>([
  ['an opaque region', { fill: { opacity: 1 } }, 100, true],
  ['no region beside the place', { fill: { opacity: 1 } }, 160, false],
  ['no region that is see-through', { fill: { opacity: 0.9 } }, 100, false],
  ['no region without a colour', { fill: { opacity: 1, color: null } }, 100, false],
])('what lies below is hidden by %s', (_, look, x, isHidden) => {
  expect(painted(2, square, look).hides({ x, y: 100 })).toBe(isHidden)
})

// By the rules of `isOnGrain`, 104.5 is map position 4.5, within half the width of 2 around the
// middle at 4. For parcels, 60 times 1 squared exceeds 0.7 of the 64 that the bounds measure, so
// the whole box counts; 30 does not reach 44.8.
test.each<[string, number[], grains: [number, number], x: number, boolean]>([
  ['one', [-1, -1, 1, 1], [2, 0], 100.5, true],
  ['none beside the place', [-1, -1, 1, 1], [2, 0], 102, false],
  ['one of those that it stands for', [-4, 0, 4, 0], [2, 16], 104.5, true],
  ['none where these leave room', [-4, 0, 4, 0], [2, 16], 100, false],
  ['parcels side by side', [-4, -4, 4, 4], [1, -60], 103, true],
  ['no houses far from each other', [-4, -4, 4, 4], [1, -30], 103, false],
])(
  'of opaque regions too small to be told apart, what lies below is hidden by %s',
  (_, at, grains, x, isHidden) => {
    expect(painted(2, at, { fill: { opacity: 1 } }, 0, grains).hides({ x, y: 100 })).toBe(isHidden)
  },
)
