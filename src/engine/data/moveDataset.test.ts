/*
 * Checks that telling a dataset its system leaves its numbers alone and yet makes it found at the
 * right place, for points as for grids. The last test needs no file: it hands bytes to
 * `movedShape` and compares what comes back with what went in.
 */
import { beforeEach, expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { wgs84 } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import { DataFiles } from './DataFiles'
import { movedShape } from './geopackage/movedShape'
import { memoryStore } from './storage/memoryStore'

const utm = (await Systems.open()).ofCode(32632)!
const path = '/Site.pqb'
let data: DataFiles

beforeEach(async () => {
  data = new DataFiles(memoryStore())
  await data.createDatasource(path)
  await data.openDatasource(path)
})

test('data that nobody can place are told their system, and found there', async () => {
  const plan = { path, dataset: 'Plan' }
  await data.createDataset(
    path,
    { name: 'Plan', type: DatasetType.POINT, crs: { name: '', definition: '' } },
    [{ geometry: { type: 'Point', coordinates: [500000, 5538630.703] }, values: {} }],
  )
  await data.setSystem(plan, utm)
  expect((await data.features(plan, [1]))[0]?.geometry?.coordinates).toEqual([500000, 5538630.703])
  // In this system an easting of 500000 lies on the meridian 9° east, and this northing at about
  // 50° north, in the middle of the bounds asked for.
  expect(
    await data.featuresIn(plan, { left: 8.9, right: 9.1, bottom: 49.9, top: 50.1 }, wgs84, 9),
  ).toHaveLength(1)
})

test('a grid is told its system with all its bands', async () => {
  const bounds = { left: 500000, right: 500040, bottom: 5538600, top: 5538640 }
  const size = { width: 4, height: 4 }
  const grid = { path, dataset: 'Grid' }
  const spec = { name: 'Grid', type: DatasetType.GRID, crs: { name: '', definition: '' }, bounds, bands: 2 }
  await data.createRaster(path, { ...spec, ...size })
  const cells = (value: number) => new Float32Array(16).fill(value)
  await data.writeRaster(grid, { column: 0, row: 0, ...size }, [cells(3), cells(4)])
  await data.setSystem(grid, utm)
  // These degrees lie some 7 to 29 metres east of the grid's left edge, well within its 40. Each
  // band has one value throughout, so the single pixel must show 3 and 4 whichever cells it takes.
  const there = { left: 9.0001, right: 9.0004, bottom: 49.9998, top: 50 }
  const { bands } = await data.raster(grid, { bounds: there, crs: wgs84, width: 1, height: 1 })
  expect(bands.map(([value]) => value)).toEqual([3, 4])
})

test('shapes of other programs keep their kind, their measures and their order of bytes', () => {
  // A curve of two positions with measures, in a geometry collection, the highest byte first.
  const bytes = new Uint8Array(8 + 9 + 9 + 48)
  // Eight bytes of head, nine for the collection and nine for the curve put the first number at
  // 26. A `DataView` writes the highest byte first unless told otherwise.
  const view = new DataView(bytes.buffer)
  bytes.set([0x47, 0x50, 0, 0])
  view.setUint32(9, 2007)
  view.setUint32(13, 1)
  view.setUint32(18, 2008)
  view.setUint32(22, 2)
  const numbers = [1, 2, 77, 3, 4, 88]
  for (const [place, value] of numbers.entries()) view.setFloat64(26 + place * 8, value)
  const { shape, bounds } = movedShape(bytes, 5, ([x, y]) => [x! + 10, y! + 20])
  const moved = new DataView(shape.buffer)
  // The third number of each position is its measure: 77 and 88 stay while x grows by 10 and y by
  // 20.
  expect(numbers.map((_, place) => moved.getFloat64(26 + place * 8))).toEqual([11, 22, 77, 13, 24, 88])
  expect([moved.getInt32(4), bounds]).toEqual([5, { left: 11, right: 13, bottom: 22, top: 24 }])
  expect(shape.subarray(8, 26)).toEqual(bytes.subarray(8, 26))
})
