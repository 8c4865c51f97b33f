/*
 * Feeds one point through serviceObjects, in metres or degrees, with and without a named system;
 * each must come out as the same metres.
 */
import { expect, test } from 'vitest'
import { serviceObjects } from './serviceObjects'

const metres = [1116534.49, 6451472.93]
const named = (name: string) => ({ type: 'name', properties: { name } })

// Without a name the numbers decide: 1116534 exceeds 180, so it stays; 10.03 and 50.03 fit degrees
// and are converted.
test.each([
  ['metres, as they were asked for', named('urn:ogc:def:crs:EPSG::3857'), metres],
  ['metres of a server that doesn’t say so', undefined, metres],
  ['degrees, as GeoJSON means them', undefined, [10.03, 50.03]],
  ['degrees by name', named('urn:ogc:def:crs:OGC:1.3:CRS84'), [10.03, 50.03]],
])('objects lie where a service has them, which answers in %s', (_, crs, coordinates) => {
  const geometry = { type: 'GeometryCollection', geometries: [{ type: 'Point', coordinates }] }
  const [object] = serviceObjects(JSON.stringify({ crs, features: [null, { geometry: null }, { geometry }] }))
  expect(object?.kind).toBe('point')
  expect(object?.rows.flat(2).map(Math.round)).toEqual(metres.map(Math.round))
})
