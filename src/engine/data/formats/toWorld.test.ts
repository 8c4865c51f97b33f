/*
 * Moves points from a metric system to longitude and latitude while writing GeoJSON, and checks
 * that one without a result there loses its shape but not its values.
 */
import { expect, test } from 'vitest'
import { Systems } from '../../geometry/systems/Systems'
import { toGeoJsonLine } from './geoJson'
import { toWorld } from './toWorld'

test('an object too far out for longitude and latitude goes without its shape', async () => {
  const way = toWorld({ name: 'Wells', crs: (await Systems.open()).ofCode(25832)! })
  const shapeAt = (x: number) => {
    const geometry = { type: 'Point' as const, coordinates: [x, 5_500_000, 7] }
    return JSON.parse(toGeoJsonLine({ id: 1, geometry, values: { A: 1 } }, way))
  }
  // 500,000 is the easting of the zone's middle meridian, hence exactly 9 degrees; the height of 7
  // passes unchanged.
  expect(shapeAt(500_000).geometry.coordinates).toEqual([9, expect.closeTo(49.65, 2), 7])
  expect(shapeAt(5e9)).toMatchObject({ geometry: null, properties: { A: 1 } })
})
