/**
 * Maps and data files as users have them on their devices, named by the month in which they were current. They must
 * always open. When their form changes, files of the new form join them; none is made anew.
 */
import { readFileSync } from 'node:fs'
import { gunzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { DataFiles } from '../../data/DataFiles'
import type { DataHandle } from '../../data/storage/DataHandle'
import { MemoryHandle } from '../../data/storage/MemoryHandle'
import { memoryStore } from '../../data/storage/memoryStore'
import { documentFromXml } from '../../document/documentXml'
import { allLayers } from '../../document/layerTree'

/**
 * Found relative to this module, so the tests run from any working directory. The bytes come back
 * raw: the map is turned into text, the data file is unzipped first.
 */
const saved = (name: string) => readFileSync(new URL(name, import.meta.url))

test.each(['2027-01.xml'])('the map %s opens with all its layers and settings', (name) => {
  const map = documentFromXml(saved(name).toString(), '/Quorvi/User/anna')
  // Objects may hold more than is listed here, but arrays must match in length: a third datasource
  // would fail the test.
  expect(map).toMatchObject({
    view: { center: [447854.53125, 4416836.352, 12], scale: 2500, angle: 30 },
    settings: { background: '#1E477C', fixedColors: { 1: 20, 12: -35.5 }, clip: { top: 4 } },
    datasources: [{ server: '/Quorvi/User/anna/Data/Datasource/Field.pqb' }, { driver: 'WMTS' }],
  })
  const layers = allLayers(map.layers).map(({ layer }) => layer)
  // Groups are listed along with what they hold. This order also makes `layers[2]` below the
  // vector layer.
  expect(layers.map(({ kind }) => kind)).toEqual(['group', 'group', 'vector', 'raster', 'tiles'])
  expect(layers[2]).toMatchObject({
    filter: "POP > 10 and NAME like 'a%'",
    style: {
      marker: { symbol: 31, size: 4.2 },
      fill: { gradient: 'square' },
      text: { font: '"Noto Sans", 宋体' },
    },
  })
})

test.each(['2027-01.pqb.gz'])(
  'the data file %s opens with all its objects and cells, and takes more',
  async (name) => {
    const path = '/Site.pqb'
    // The test appends to the file, so it works on an unzipped copy in memory and leaves the saved
    // one as it is.
    const file = new MemoryHandle()
    file.write(gunzipSync(saved(name)), { at: 0 })
    const data = new DataFiles(memoryStore(new Map<string, DataHandle>([[path, file]])))
    const { datasets } = await data.openDatasource(path)
    // Each first object must carry these values. 2n ** 60n is beyond 2 ** 53, where a plain number
    // would lose digits, so it has to come back as a bigint.
    const values = {
      ...{ NAME: "O'Hara Straße 水", REAL: 0.1, WHOLE: 2n ** 60n, FLAG: true },
      ...{ TIME: '2026-03-01T09:05:00.000Z', BYTES: Uint8Array.of(1, 2, 255) },
    }
    const drawn = { text: 'Well 5', style: { line: { color: '#FF0000', width: 0.5 } } }
    // For each table its type, the code of its system or, where that has no code, its name, and
    // what its first object has besides the values.
    const tables: Record<string, [type: number, system: string | number | undefined, object]> = {
      Wells: [1, 4326, { geometry: { type: 'Point', coordinates: [8.5, 50.25, 113] } }],
      Paths: [3, 32632, { geometry: { type: 'MultiLineString' } }],
      'Parcels "2"': [5, 'Own grid', { geometry: { type: 'Polygon' } }],
      Words: [7, 4326, drawn],
      Plan: [149, 4326, drawn],
      Owners: [0, '', { geometry: null }],
    }
    // The order counts too: the two rasters come last, and `slice(-2)` below relies on that.
    expect(datasets.map((each) => each.name)).toEqual([...Object.keys(tables), 'Photo', 'Heights'])
    for (const [dataset, [type, system, feature]] of Object.entries(tables)) {
      const ref = { path, dataset }
      const about = await data.dataset(ref)
      expect([about.type, about.crs.code ?? about.crs.name]).toEqual([type, system])
      const [first] = await data.features(ref, [1])
      expect(first).toMatchObject({ ...feature, values })
      // The object just read goes in again as a new one. Its id must be one more than the count
      // taken before, so with 3 objects it would be 4.
      expect(await data.append(ref, [first!])).toEqual([about.count + 1])
    }
    for (const { name: dataset, bounds, crs, raster } of datasets.slice(-2)) {
      const { bands } = await data.raster({ path, dataset }, { bounds: bounds!, crs, ...raster! })
      // Both rasters must have this second band. It is spread into a plain array to be compared
      // with one, and `toEqual` takes NaN as equal to NaN, so the empty last cell is checked as
      // well.
      expect(bands.map((band) => [...band])[1]).toEqual([10, 11, 12, 13, 14, 15, 16, Number.NaN])
    }
    await data.closeDatasource(path)
  },
)
