import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { home } from '../../../../../host/home.mjs'
import { unknownSystem } from '../../../geometry/crs'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { CachedFile } from '../CachedFile'
import { deviceBytes } from '../deviceBytes'
import { eachFeature } from '../eachFeature'
import { withDatasource } from '../withDatasource'
import { readShapefile } from './readShapefile'

const file = (bytes: Uint8Array) => {
  const handle = new MemoryHandle()
  handle.write(bytes, { at: 0 })
  return new CachedFile(deviceBytes(handle))
}

test('a shapefile without attribute columns and without an index holds its shapes', async () => {
  const shapes = readFileSync(`${home}/journeys/fixtures/data/parcels.shp`)
  const table = new Uint8Array(33 + 2).fill(32)
  // Two rows of one byte each, which says that they aren't deleted; the head ends at once.
  table.set([3, 126, 3, 1, 2, 0, 0, 0, 33, 0, 1, 0])
  table[32] = 13
  const parts = new Map([
    ['shp', file(shapes)],
    ['dbf', file(table)],
  ])
  const found = await withDatasource(
    new MemoryHandle(),
    (into) => {
      readShapefile(parts, into, 'parcels', unknownSystem, () => {})
      return [...eachFeature(into, into.table('parcels'))]
    },
    true,
  )
  expect(found).toMatchObject([
    { geometry: { type: 'MultiPolygon' }, values: {} },
    { geometry: null, values: {} },
  ])
})
