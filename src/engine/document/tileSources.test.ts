import { expect, test } from 'vitest'
import { knownTileDatasets, setTileSettings, tileSource, withoutKeys } from './tileSources'

const national = { alias: 'tianditu', engineType: 23, driver: 'WMTS' }

test.each([
  [{ server: '', engineType: 223 }, ['roadmap', 'satellite', 'terrain', 'hybrid']],
  [{ server: 'https://maps.example/vec_c/wmts?dpi=96', engineType: 23 }, ['vec']],
  [{ server: 'https://gis.example/rest/maps/tencent/', engineType: 225 }, ['tencent']],
  [{ server: 'https://gis.example/wms', engineType: 23, driver: 'WMS' }, undefined],
])('knows the maps of %o', (link, datasets) => {
  expect(knownTileDatasets({ alias: 'a', ...link })).toEqual(datasets)
})

test('an access key never gets into the map, yet goes with every tile', () => {
  const server = withoutKeys('https://maps.example/vec_c/wmts?dpi=96&tk=0a%201b')
  expect(server).toBe('https://maps.example/vec_c/wmts?dpi=96')
  const source = tileSource({ ...national, server }, 'vec')
  expect(source?.grid).toBe('degrees')
  expect(source?.address).toMatch(/\?dpi=96&service=WMTS&.*tilecol=\{x\}&tk=0a%201b$/)
})

test('a provider without an address of its own shows the usual map, but not twice under its words', () => {
  const link = { ...national, server: '/vec_c/wmts' }
  expect(tileSource(link, 'vec')?.address).toContain('openstreetmap')
  expect(tileSource(link, 'cva')).toBeNull()
  const satellite = { address: 'https://sat.example/{z}/{x}/{y}.jpg', deepest: 14 }
  setTileSettings({ addresses: { '223/satellite': satellite } })
  const google = { alias: 'GoogleMaps', server: '', engineType: 223 }
  expect(tileSource(google, 'satellite')).toEqual({ ...satellite, grid: 'mercator' })
})
