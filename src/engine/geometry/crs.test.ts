/*
 * Checks the ways between coordinate systems against known positions, there and back. The first
 * tests go through `transformer`, with and without a transformation set on the map; then come the
 * names of a system's parts, and at last the datum formulas called directly, without any
 * projection. The systems are opened once and shared by the tests.
 */
import { expect, test } from 'vitest'
import { namesOf, transformer, webMercator, wgs84 } from './crs'
import { datumShift, similar } from './datum'
import { Systems } from './systems/Systems'
import type { CoordinateSystem } from './types'

/**
 * Awaited at the top level because the tables of `test.each` look systems up while the tests are
 * still being collected.
 */
const systems = await Systems.open()

test.each([
  ['UTM 50N', systems.ofCode(32650)!, [447854.531, 4416836.352]],
  ['web Mercator', webMercator, [12956475.533, 4851421.175]],
  ['CGCS2000, 3-degree zone 39', systems.ofCode(4527)!, [39447833.7, 4418603.8]],
])('a place in Beijing in %s and back', (_, system, [x, y]) => {
  const there = transformer(wgs84, system)!([116.39, 39.9])
  expect(Math.hypot(there[0] - x, there[1] - y)).toBeLessThan(0.5)
  const back = transformer(system, wgs84)!(there)
  // Eight digits of a degree are less than a millimetre on the ground, far stricter than the half
  // metre allowed on the way there.
  expect(back[0]).toBeCloseTo(116.39, 8)
  expect(back[1]).toBeCloseTo(39.9, 8)
})

test('what reaches up to a pole ends at the edge of a Mercator map', () => {
  // Mercator has no finite y at a pole, so the latitude is replaced by that of the map's edge; the
  // result is a corner of the square.
  const [x, y] = transformer(wgs84, webMercator)!([180, -90])
  expect([x, y]).toEqual([expect.closeTo(20037508.34, 1), expect.closeTo(-20037508.34, 1)])
})

const beijing54 = systems.ofCode(4214)!
const gaussKruger = systems.ofCode(21419)!

test.each([9603, 9604, 9605, 9606, 9607, 9608])(
  'a map that was told method %i moves data of other datums alone, and finds them where it draws them',
  (method) => {
    // All methods get seven parameters; 9603 uses the first three and ignores the rest.
    const transformation = { method, parameters: [100, -50, 30, 1, 2, 3, 4] }
    const map = { ...webMercator, transformation }
    const place = [116.39, 39.9]
    for (const system of [wgs84, systems.ofCode(4258)!, systems.ofCode(32650)!]) {
      // `transformer` answers null where both systems are the same, and then the place itself is
      // the data.
      const data = transformer(wgs84, system)?.(place) ?? place
      const [x, y] = transformer(system, map)!(data)
      // These systems count as lying on the same datum as the map, so its transformation must not
      // move them: a centimetre is all they may be off.
      expect(Math.hypot(x - 12956475.533, y - 4851421.175)).toBeLessThan(0.01)
    }
    for (const system of [beijing54, gaussKruger]) {
      const stored = transformer(beijing54, system)?.(place) ?? place
      const drawn = transformer(system, map)!(stored)
      expect(Math.hypot(drawn[0] - 12956475.533, drawn[1] - 4851421.175)).toBeGreaterThan(30)
      // Going back runs the shift in reverse by approximation, so this also checks that its rounds
      // close in on the stored position. The tolerance is in the system's own units.
      const touched = transformer(map, system)!(drawn)
      expect(touched.map((value, axis) => Math.abs(value - stored[axis]) < 1e-4)).toEqual([true, true])
    }
  },
)

test.each<[CoordinateSystem, string, string]>([
  [wgs84, 'WGS 84', ''],
  [systems.ofCode(32650)!, 'WGS 84', 'WGS 84 / UTM zone 50N'],
  [
    {
      name: 'Own',
      definition: '+proj=tmerc +ellps=GRS80',
      original: 'PROJCS["Own",GEOGCS["GCS_Own",DATUM["D"]]]',
    },
    'GCS_Own',
    'Own',
  ],
  [{ name: 'Site', definition: '+proj=tmerc +ellps=GRS80' }, '', 'Site'],
  [{ name: '', definition: '' }, '', ''],
])('tells the geographic and the projected part of %o', (system, geoCoordSysType, prjCoordSysType) => {
  expect(namesOf(system)).toEqual({ geoCoordSysType, prjCoordSysType })
})

const worldEllipsoid = { a: 6378137, b: 6356752.314245 }
const international = { a: 6378388, b: 6356911.946128 }
const degrees = (d: number, m: number, s: number) => d + m / 60 + s / 3600

test.each([
  ['geocentric translation', 9603, 36.565, 51.477, 28.02],
  ['Molodensky', 9604, 36.565, 51.477, 28.02],
  ['abridged Molodensky', 9605, 36.563, 51.477, 28.09],
])('%s to International 1924', (_, method, north, east, height) => {
  const shift = datumShift({ method, parameters: [84.87, 96.49, 116.95] }, worldEllipsoid, international)
  const [longitude, latitude, up] = shift([degrees(2, 7, 46.38), degrees(53, 48, 33.82), 73])
  // The expected values are seconds of arc beyond 53° 48′ north and 2° 7′ east; 0.002 seconds are
  // about six centimetres on the ground.
  expect(Math.abs(latitude - degrees(53, 48, north)) * 3600).toBeLessThan(0.002)
  expect(Math.abs(longitude - degrees(2, 7, east)) * 3600).toBeLessThan(0.002)
  expect(up).toBeCloseTo(height, 1)
})

test('a position vector is turned, scaled and moved', () => {
  // For y, the turn of 0.554 seconds adds 9.82 m and the scale 0.06 m: 255768.55 becomes
  // 255778.43.
  const moved = similar([3657660.66, 255768.55, 5201382.11], [0, 0, 4.5], [0, 0, 0.554], 0.219)
  const wanted = [3657660.78, 255778.43, 5201387.75]
  expect(Math.hypot(...moved.map((value, axis) => value - wanted[axis]))).toBeLessThan(0.01)
})
