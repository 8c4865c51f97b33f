/*
 * Writes rasters into datasources held in memory and reads them back through `DataFiles`, to see
 * what resampling, opacity, value ranges and smaller copies make of them. Cells are mostly
 * computed from column and row, so the value that a pixel should have can be worked out again. The
 * tests share one `data`, and the datasets they make stay in it, so each needs a name of its own.
 * The test of cells beyond the edge counts on `Levels`, which the first test makes.
 */
import { beforeAll, expect, test } from 'vitest'
import { DatasetType } from '../../codes/DatasetType'
import { webMercator } from '../../geometry/crs'
import { DataFiles } from '../DataFiles'
import { memoryStore } from '../storage/memoryStore'
import type { RasterQuery } from '../types'

const path = '/Site.pqb'
/** Large enough to need smaller copies. */
const [width, height] = [650, 500]
const bounds = { left: 0, right: width, bottom: 0, top: height }
const data = new DataFiles(memoryStore())

beforeAll(async () => {
  await data.createDatasource(path)
  await data.openDatasource(path)
})

/**
 * Without an `area` this shows the whole raster at a tenth of its size, 10 by 10 cells to a pixel.
 */
const look = (dataset: string, area: Partial<RasterQuery>) =>
  data.raster({ path, dataset }, { bounds, crs: webMercator, width: 65, height: 50, ...area })

test.each([
  ['Levels', DatasetType.MBImage, 2],
  ['Photo', DatasetType.IMAGE, 3],
] as const)(
  '%s written in strips at the same time are whole, near and far',
  async (name, type, bands) => {
    // Grows by one every ten cells to the right or down, up to 114 plus the band, so it fits into
    // a byte.
    const value = (band: number, column: number, row: number) => Math.floor(column / 10 + row / 10) + band
    await data.createRaster(path, { name, type, crs: webMercator, bounds, width, height, bands })
    // Strips of fifty rows share tiles with their neighbours.
    await Promise.all(
      Array.from({ length: 10 }, (_, strip) => {
        const cells = Array.from({ length: bands }, (_, band) =>
          Float32Array.from({ length: width * 50 }, (_, i) =>
            value(band, i % width, strip * 50 + Math.floor(i / width)),
          ),
        )
        // A write reads a shared tile, puts its own cells in and stores it whole. If two did so at
        // once, one strip would lose its rows to the other.
        return data.writeRaster(
          { path, dataset: name },
          { column: 0, row: strip * 50, width, height: 50 },
          cells,
        )
      }),
    )
    // 65 by 50 units on as many pixels is one cell each. The top at 250 is row 500 − 250 = 250.
    const near = await look(name, { bounds: { left: 500, right: 565, bottom: 200, top: 250 } })
    const far = await look(name, {})
    expect(near.ranges).toEqual(
      Array.from({ length: bands }, (_, band) => [band, value(band, width - 1, height - 1)]),
    )
    for (let band = 0; band < bands; band++) {
      expect(
        near.bands[band]!.every((cell, i) => cell === value(band, 500 + (i % 65), 250 + Math.floor(i / 65))),
      ).toBe(true)
      // The cell in the middle of each pixel is what it should show. Smaller copies blend
      // neighbours, so a difference of up to 2 is allowed.
      const off = far.bands[band]!.map((cell, i) =>
        Math.abs(cell - value(band, (i % 65) * 10 + 5, Math.floor(i / 65) * 10 + 5)),
      )
      expect(Math.max(...off)).toBeLessThanOrEqual(2)
    }
    // This window only touches the left edge, so none of its pixels lies in the raster.
    const beside = await look(name, { bounds: { left: -65, right: 0, bottom: 0, top: 50 } })
    expect(beside.bands[0]!.every(Number.isNaN)).toBe(true)
  },
  30_000,
)

test('a picture is seen through where somebody says so, and nowhere else', async () => {
  const [width, height] = [300, 2]
  const spec = { type: DatasetType.IMAGE, crs: webMercator, bounds, width, height, bands: 1 }
  await data.createRaster(path, { ...spec, name: 'Glass' })
  const write = (column: number, width: number, ...bands: number[]) =>
    data.writeRaster(
      { path, dataset: 'Glass' },
      { column, row: 0, width, height },
      bands.map((value) => new Float32Array(width * height).fill(value)),
    )
  // A last list beyond the picture's single band says how much is seen; without one the cells are
  // seen whole.
  await write(0, 200, 7)
  // It shares a tile with what was there.
  await write(200, 100, 9, 128)
  await write(250, 50, 5)
  const { bands, opacity } = await look('Glass', { width, height })
  const at = (column: number) => [bands[0]![column], opacity![column]]
  // The third write covers columns 250 to 299 and says nothing of opacity, so they go back from
  // 128 to 255, while 200 to 249 keep theirs.
  expect([0, 199, 200, 249, 250, 299].map(at)).toEqual([
    [7, 255],
    [7, 255],
    [9, 128],
    [9, 128],
    [5, 255],
    [5, 255],
  ])
})

test('a band keeps apart from a dataset that has its usual name, and goes with its own', async () => {
  const spec = { type: DatasetType.GRID, crs: webMercator, bounds, width: 2, height: 1 }
  const window = { column: 0, row: 0, width: 2, height: 1 }
  const own = [[7, 7]]
  // The order matters: `Dem_band_2` must be there already when the second band of `Dem` looks for
  // a name.
  const values = {
    Dem_band_2: own,
    Dem: [
      [1, 2],
      [3, 4],
    ],
  }
  for (const [name, bands] of Object.entries(values)) {
    await data.createRaster(path, { ...spec, name, bands: bands.length })
    await data.writeRaster(
      { path, dataset: name },
      window,
      bands.map((band) => Float32Array.from(band)),
    )
  }
  const cellsOf = async (name: string) =>
    (await look(name, { width: 2, height: 1 })).bands.map((band) => [...band])
  for (const [name, bands] of Object.entries(values)) expect(await cellsOf(name)).toEqual(bands)
  await data.deleteDataset(path, 'Dem')
  expect(await cellsOf('Dem_band_2')).toEqual(own)
  // This would fail if the deleted dataset had left the table of a band behind.
  await data.createRaster(path, { ...spec, name: 'Dem', bands: 2 })
})

test('cells that reach beyond a raster are refused', async () => {
  // Starts in the last column and is two wide, so it ends one cell too far. The number of bands is
  // right for `Levels`, so only the place can be the reason.
  const window = { column: width - 1, row: 0, width: 2, height: 1 }
  const cells = [new Float32Array(2), new Float32Array(2)]
  await expect(data.writeRaster({ path, dataset: 'Levels' }, window, cells)).rejects.toMatchObject({
    name: 'BadValue',
  })
})

test('a picture that takes the place of another one has copies of its own', async () => {
  const [crs, shelf] = [webMercator, '/Shelf.pqb']
  await data.createDatasource(shelf)
  await data.openDatasource(shelf)
  const make = async (path: string, width: number, value: number) => {
    const size = { width, height: 600 }
    const bounds = { left: 0, right: width, bottom: 0, top: 600 }
    await data.createRaster(path, { name: 'Plan', type: DatasetType.IMAGE, crs, bounds, bands: 1, ...size })
    const cells = new Float32Array(width * 600).fill(value)
    await data.writeRaster({ path, dataset: 'Plan' }, { column: 0, row: 0, ...size }, [cells])
    return bounds
  }
  await make(path, 600, 10)
  const bounds = await make(shelf, 1200, 200)
  const ref = { path, dataset: 'Plan' }
  let begun = () => {}
  const isBegun = new Promise<void>((resolve) => {
    begun = resolve
  })
  const first = data.prepareRaster(ref, begun)
  // The dataset may only be replaced once the work on its copies has told of progress, or nothing
  // would be under way to be disturbed.
  await isBegun
  await data.deleteDataset(path, 'Plan')
  await data.copyDatasets(shelf, ['Plan'], path)
  await first
  // At 100 cells to a pixel this is drawn from a smaller copy. A 10 in it, or in the range, would
  // come from the picture that was deleted.
  const { bands, ranges } = await data.raster(ref, { bounds, crs, width: 12, height: 6 })
  expect([ranges, [...new Set(bands[0])]]).toEqual([[[200, 200]], [200]])
})

test('no thin line of a plan is lost between two scales', async () => {
  const [ref, size] = [
    { path, dataset: 'Lines' },
    { width: 540, height: 540 },
  ]
  const bounds = { left: 0, right: 540, bottom: 0, top: 540 }
  await data.createRaster(path, {
    name: 'Lines',
    type: DatasetType.IMAGE,
    crs: webMercator,
    bounds,
    bands: 1,
    ...size,
  })
  // Every tenth row is dark across the whole width, so a single column of pixels is enough to look
  // for the lines.
  const lines = Float32Array.from({ length: 540 * 540 }, (_, i) => (Math.floor(i / 540) % 10 === 0 ? 0 : 255))
  await data.writeRaster(ref, { column: 0, row: 0, ...size }, [lines])
  const { bands } = await data.raster(ref, { bounds, crs: webMercator, width: 300, height: 300 })
  const column = [...bands[0]!].filter((_, i) => i % 300 === 0)
  const darkest = Array.from({ length: 53 }, (_, line) => {
    const row = Math.floor((line * 10) / 1.8)
    return Math.min(...column.slice(Math.max(0, row - 1), row + 2))
  })
  expect(Math.max(...darkest)).toBeLessThan(200)
})
