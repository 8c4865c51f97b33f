/*
 * Feeds short KML, GPX and GeoJSON texts with good and broken positions through `storeFeatures`
 * and looks at what the data file then holds. Broken objects must be counted without keeping the
 * good ones out, whether a position fails in the first reading or only when its object is
 * inserted.
 */
import { expect, test } from 'vitest'
import { Systems } from '../../geometry/systems/Systems'
import { MemoryHandle } from '../storage/MemoryHandle'
import { eachFeature } from './eachFeature'
import { readGeoJson } from './geoJson'
import { readGpx } from './gpx/readGpx'
import { readKml } from './kml/readKml'
import { storeFeatures } from './storeFeatures'
import { withDatasource } from './withDatasource'

const systems = await Systems.open()
const mark = (place: string) => `<Placemark><Point><coordinates>${place}</coordinates></Point></Placemark>`
const region = (corner: string) =>
  `<Placemark><Polygon><outerBoundaryIs><LinearRing><coordinates>0,0 0,9 ${corner} 9,9 0,0</coordinates></LinearRing></outerBoundaryIs></Polygon></Placemark>`
const point = (place: string) => `{"type":"Feature","geometry":{"type":"Point","coordinates":[${place}]}}`

test.each([
  ['a KML file', readKml, `<kml>${mark('1,2')}`, mark('1,?') + region('9,nan'), '</kml>'],
  ['a GPX file', readGpx, '<gpx><wpt lon="1" lat="2"/>', '<wpt lon="1"/><wpt lon="1" lat="?"/>', '</gpx>'],
  ['a GeoJSON file', readGeoJson, point('1,2'), `\n${point('1,null')}\n${point('1,"2"')}`, ''],
])('of %s the good objects come in, and the others are counted', async (_, read, good, bad, end) => {
  const stored = await withDatasource(
    new MemoryHandle(),
    (into) => {
      // `storeFeatures` goes through its source twice, so the text comes from a function that can
      // give it again. The dataset is called plain "wells" only if a single kind of shape was
      // found, so the broken region in the KML text must not count as a kind.
      const lost = storeFeatures(
        read(() => [good + bad + end], systems),
        into,
        'wells',
        false,
      )
      return { lost, places: [...eachFeature(into, into.table('wells'))].map(({ geometry }) => geometry) }
    },
    true,
  )
  const places = [{ type: 'Point', coordinates: [1, 2] }]
  expect(stored).toEqual({ lost: { objects: 2, values: [] }, places })
})

test('no dataset is made for a kind of shape of which nothing comes in', async () => {
  const line = '{"type":"Feature","geometry":{"type":"LineString","coordinates":[[1,2],[3,4]]}}'
  const names = await withDatasource(
    new MemoryHandle(),
    (into) => {
      storeFeatures(
        readGeoJson(() => [point('1,"2"') + line], systems),
        into,
        'town',
        false,
      )
      return into.tables.map(({ name }) => name)
    },
    true,
  )
  // The ending `_lines` shows that the first reading found two kinds. The point fails only on
  // insertion, after a dataset for points was made, and that one is deleted again because nothing
  // filled it.
  expect(names).toEqual(['town_lines'])
})
