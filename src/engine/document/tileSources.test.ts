/*
 * Covers how online maps are recognised, how access keys are kept apart from addresses, and what
 * is opened for a source without an address. The settings are shared by the whole module and
 * `setTileSettings` merges into them, so what one test sets is still there in the next.
 */
import { expect, test } from 'vitest'
import { newTileLayer } from './newLayer'
import { newMap } from './newMap'
import { knownTileDatasets, setTileSettings, tileSource, withoutKeys } from './tileSources'
import { withOpenableMaps } from './withOpenableMaps'

const national = { alias: 'tianditu', engineType: 23, driver: 'WMTS' }

// In turn: the engine's own list, the name in front of `_c/wmts`, the last part of the path
// without its closing slash, and undefined where the service must be asked.
test.each([
  [{ server: '', engineType: 223 }, ['roadmap', 'satellite', 'terrain', 'hybrid']],
  [{ server: 'https://maps.example/vec_c/wmts?dpi=96', engineType: 23 }, ['vec']],
  [{ server: 'https://gis.example/rest/maps/tencent/', engineType: 225 }, ['tencent']],
  [{ server: 'https://gis.example/wms', engineType: 23, driver: 'WMS' }, undefined],
])('knows the maps of %o', (link, datasets) => {
  expect(knownTileDatasets({ alias: 'a', ...link })).toEqual(datasets)
})

test('an access key never gets into the map, yet goes with every tile', () => {
  // Has to run before `tileSource`, since this call stores the key under the host's name.
  const server = withoutKeys('https://maps.example/vec_c/wmts?dpi=96&tk=0a%201b')
  expect(server).toBe('https://maps.example/vec_c/wmts?dpi=96')
  const source = tileSource({ ...national, server }, 'vec')
  expect(source?.grid).toBe('degrees')
  // The key is stored decoded and encoded again here, so %20 comes back as it was.
  expect(source?.address).toMatch(/\?dpi=96&service=WMTS&.*tilecol=\{x\}&tk=0a%201b$/)
})

test('a source that nobody has named shows no other map; maps that name it begin with an open one', () => {
  const [streets, fromAbove] = ['OSM', 'Above'].map((alias) => ({
    link: { alias, server: `https://${alias}.example/{z}/{x}/{y}.png`, engineType: 23 },
    dataset: alias,
  }))
  setTileSettings({ standIns: { vec: streets!, cva: null, satellite: fromAbove! } })
  // Without http in front there is no host to ask, so the source counts as unnamed.
  const unnamed = { ...national, server: '/vec_c/wmts' }
  expect(tileSource(unnamed, 'vec')).toBeNull()
  const map = newMap()
  const google = { alias: 'GoogleMaps', server: '', engineType: 223 }
  const document = {
    ...map,
    datasources: [unnamed, google],
    layers: [
      newTileLayer(map, 'tianditu', 'cva'),
      newTileLayer(map, 'tianditu', 'vec'),
      { ...newTileLayer(map, 'GoogleMaps', 'satellite'), caption: 'Photo' },
    ],
  }
  const { layers, datasources } = withOpenableMaps(document)
  expect(layers.map(({ name, caption }) => [name, caption])).toEqual([
    ['OSM', 'OSM'],
    ['Above', 'Photo'],
  ])
  expect(datasources).toEqual([streets!.link, fromAbove!.link])

  const satellite = { address: 'https://sat.example/{z}/{x}/{y}.jpg', deepest: 14 }
  setTileSettings({ addresses: { '223/satellite': satellite } })
  expect(tileSource(google, 'satellite')).toEqual({ ...satellite, grid: 'mercator' })
  // `toBe` asks for the very same object: a layer that can be opened isn't even copied.
  expect(withOpenableMaps(document).layers.at(-1)).toBe(document.layers.at(-1))
})
