/*
 * Looks at data near 180 degrees, where a map runs on but longitudes start again, and checks that
 * views, counts and searches put objects on the turn around the earth that is looked at. Tracks
 * and Wells are written once and shared by the tests; expected ids are places in these lists,
 * starting at 1. The last test hands viewAround a reader of its own and needs no stored data.
 */
import { beforeAll, expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { webMercator, wgs84 } from '../geometry/crs'
import { degree } from '../geometry/testGrid'
import type { Bounds, Geometry } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { memoryStore } from './storage/memoryStore'
import type { ViewBlock, ViewQuery } from './types'
import { viewAround } from './viewAround'

const path = '/Quorvi/Edge.pqb'
const data = new DataFiles(memoryStore())
const line = (...coordinates: number[][]): Geometry => ({ type: 'LineString', coordinates })

/**
 * The first track is one degree long the short way, though its numbers are 359 apart and seem to
 * pass through 0.
 */
const tracks = [
  line([179.5, 0], [-179.5, 0]),
  line([-179.9, 0.1], [-179.8, 0.1]),
  line([8, 0], [9, 0]),
  // Along the equator, from edge to edge.
  line([-180, 1], [180, 1]),
]

beforeAll(async () => {
  await data.createDatasource(path)
  await data.openDatasource(path)
  const datasets = [
    ['Tracks', DatasetType.LINE, tracks],
    ['Wells', DatasetType.POINT, [179.9, -179.9].map((x) => ({ type: 'Point', coordinates: [x, 0] }))],
  ] as const
  for (const [name, type, shapes] of datasets) {
    const features = shapes.map((geometry) => ({ geometry: geometry as Geometry, values: {} }))
    await data.createDataset(path, { name, type, crs: wgs84 }, features)
  }
})

/**
 * Reaches half a degree north and south, so the fourth track, at 1, stays out of sight.
 */
const around = (x: number): Bounds => ({ left: x - 0.4, right: x + 0.4, bottom: -0.5, top: 0.5 })

test.each([
  ['from the west', 180, [1, 2], [179.5, 180.5, 180.1, 180.2]],
  ['from the east', -180, [1, 2], [-180.5, -179.5, -179.9, -179.8]],
  ['on a third time around', 540, [1, 2], [539.5, 540.5, 540.1, 540.2]],
  ['far away from the edge', 8.5, [3], [8, 9]],
])('lines across the edge of the world go the short way, seen %s', async (_, x, ids, xs) => {
  // Expected numbers are in degrees. `unit` turns the bounds into those of the map, and the result
  // back.
  for (const [crs, unit] of [
    [wgs84, 1],
    [webMercator, degree],
  ] as const) {
    const { left, right, bottom, top } = around(x)
    const bounds = { left: left * unit, right: right * unit, bottom: bottom * unit, top: top * unit }
    const block = await data.view({ path, dataset: 'Tracks' }, { bounds, crs, pixel: 0 })
    expect([...block.ids]).toEqual(ids)
    const seen = [...block.coordinates].filter((_, n) => n % 2 === 0).map((value) => value / unit)
    for (const [n, value] of xs.entries()) expect(seen[n]).toBeCloseTo(value, 6)
  }
})

test('numbers that are no longitudes lie where they say and nowhere else, however large they are', async () => {
  for (const x of [1e7, 1e300]) {
    const features = [8, x].map((x) => ({ geometry: line([x, 0], [x, 0.1]), values: {} }))
    await data.createDataset(path, { name: `Stray${x}`, type: DatasetType.LINE, crs: wgs84 }, features)
    const seen = async (at: number) =>
      (await data.view({ path, dataset: `Stray${x}` }, { bounds: around(at), crs: wgs84, pixel: 0 })).ids
    expect([...(await seen(8))]).toEqual([1])
    // 1e7 modulo 360 is 280: there the line would show up if its x were taken for a longitude and
    // brought back into the world.
    expect([...(await seen(1e7 % 360))]).toEqual([])
  }
})

test('a national grid shows, counts and finds what lies on both sides of the edge of the world', async () => {
  const crs = { name: 'Islands', definition: '+proj=tmerc +lon_0=178.75 +datum=WGS84 +units=m +no_defs' }
  const bounds = { left: 50_000, right: 273_000, bottom: -50_000, top: 50_000 }
  const [wells, lines] = ['Wells', 'Tracks'].map((dataset) => ({ path, dataset }))
  const { coordinates } = await data.view(wells, { bounds, crs, pixel: 100 })
  // In kilometres from the middle at 178.75: the well at 179.9 is 1.15 degrees east of it, so 128,
  // and the one at -179.9 is 1.35 degrees east, so 150. Neither jumps to the other side.
  expect([...coordinates].map((value) => Math.round(value / 1000))).toEqual([128, 0, 150, 0])
  expect([...(await data.countPoints(wells, { bounds, crs, width: 1, height: 1 }))]).toEqual([2])
  expect([...(await data.view(lines, { bounds, crs, pixel: 100 })).ids]).toEqual([1, 2])
  expect((await data.featuresIn(wells, bounds, crs, 9)).map(({ id }) => id)).toEqual([2, 1])
})

test('objects are found where they are seen, and a line that crosses the edge nowhere else', async () => {
  const at = async (x: number) => {
    const found = await data.featuresIn({ path, dataset: 'Tracks' }, around(x), wgs84, 9)
    return found.map(({ id }) => id)
  }
  // Seen from -180.2 the same two tracks are found as from 180. At 0 there is nothing, although
  // the numbers of the first track run from one side of it to the other.
  expect([await at(180), await at(-180.2), await at(0), await at(8.5)]).toEqual([[2, 1], [2, 1], [], [3]])
})

test('points on both sides of the edge are counted together', async () => {
  const query = { bounds: around(180), width: 4, height: 1, crs: wgs84 }
  // Cells are 0.2 wide from 179.6 on: 179.9 falls into the second, and -179.9, seen as 180.1, into
  // the third.
  expect([...(await data.countPoints({ path, dataset: 'Wells' }, query))]).toEqual([0, 1, 1, 0])
})

test('bounds that take metres for degrees read no more than a few turns around the earth', async () => {
  // These bounds span more than five million turns, and without a limit both wells would be
  // repeated for each.
  const query = { bounds: { ...around(0), left: -1e9, right: 1e9 }, crs: wgs84, pixel: 1e6 }
  const { ids } = await data.view({ path, dataset: 'Wells' }, query)
  expect(ids.length).toBeLessThan(100)
})

test('regions that can hardly be told apart are still known as such when the edge is in view', () => {
  // Answers with one object at the left border asked for, and a first grain of 1 west of 0 or 3
  // east of it, so the result shows which half an object came from.
  const read = ({ bounds: { left } }: ViewQuery): ViewBlock => ({
    ids: Float64Array.of(left),
    objects: Uint32Array.of(0, 1),
    parts: Uint32Array.of(0, 1),
    coordinates: Float64Array.of(left, 0),
    shapes: Uint8Array.of(2),
    grains: Float32Array.of(Math.sign(left) + 2, 1),
    values: {},
    thinned: true,
    provisional: true,
  })
  const query = { bounds: around(180), crs: wgs84, pixel: 0.01 }
  const extent = { reach: { left: -180, right: 180, bottom: 0, top: 0 }, world: 360 }
  const block = viewAround(query, extent, false, read)
  // Objects are joined in the order of their ids, here their x: the western half comes first with
  // 1, then the eastern with 3. One provisional part is enough to make the whole provisional.
  expect([[...block.grains!], block.provisional]).toEqual([[1, 1, 3, 1], true])
})
