import { describe, expect, test } from 'vitest'
import { isGeographic, namesOf, systemOf, transformer, webMercator, wgs84 } from './crs'
import { datumShift, similar } from './datum'
import type { Position } from './types'

const utm50 = systemOf(32650)!
const utmText =
  'PROJCS["WGS_1984_UTM_Zone_50N",GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137.0,298.257223563]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Transverse_Mercator"],PARAMETER["False_Easting",500000.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",117.0],PARAMETER["Scale_Factor",0.9996],PARAMETER["Latitude_Of_Origin",0.0],UNIT["Meter",1.0]]'

describe('a place in Beijing', () => {
  test.each([
    ['UTM 50N', utm50, [447854.531, 4416836.352]],
    ['UTM 50N from a .prj file', systemOf(utmText)!, [447854.531, 4416836.352]],
    ['web Mercator', webMercator, [12956475.533, 4851421.175]],
    ['CGCS2000, 3-degree zone 39', systemOf(4527)!, [39447833.7, 4418603.8]],
  ])('in %s and back', (_, system, [x, y]) => {
    const there = transformer(wgs84, system)!([116.39, 39.9])
    expect(Math.hypot(there[0] - x, there[1] - y)).toBeLessThan(0.5)
    const back = transformer(system, wgs84)!(there)
    expect(back[0]).toBeCloseTo(116.39, 8)
    expect(back[1]).toBeCloseTo(39.9, 8)
  })
})

const germanText =
  'PROJCS["DHDN_3_Degree_Gauss_Zone_3",GEOGCS["GCS_Deutsches_Hauptdreiecksnetz",DATUM["D_Deutsches_Hauptdreiecksnetz",SPHEROID["Bessel_1841",6377397.155,299.1528128]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Gauss_Kruger"],PARAMETER["False_Easting",3500000.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",9.0],PARAMETER["Scale_Factor",1.0],PARAMETER["Latitude_Of_Origin",0.0],UNIT["Meter",1.0]]'
const arcticText =
  'PROJCS["WGS_1984_Arctic_Polar_Stereographic",GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137.0,298.257223563]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Stereographic_North_Pole"],PARAMETER["False_Easting",0.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",0.0],PARAMETER["Standard_Parallel_1",71.0],UNIT["Meter",1.0]]'

// Figures of another program.
test.each<[string, string, Position, Position]>([
  ['an old datum', germanText, [9, 50], [3500074.921, 5540407.24]],
  ['the north pole in the middle', arcticText, [10, 80], [189134.028, -1072632.372]],
])('the text of a .prj file with %s puts a place where it is', (_, text, place, [x, y]) => {
  const there = transformer(wgs84, systemOf(text)!)!(place)
  expect(Math.hypot(there[0] - x, there[1] - y)).toBeLessThan(1)
})

test('what reaches up to a pole ends at the edge of a Mercator map', () => {
  const [x, y] = transformer(wgs84, webMercator)!([180, -90])
  expect([x, y]).toEqual([expect.closeTo(20037508.34, 1), expect.closeTo(-20037508.34, 1)])
})

test('texts that are no coordinate system are refused', () => {
  const plane = 'LOCAL_CS["Nonearth",UNIT["Meter",1]]'
  const texts = ['', 'hello', 'PROJCS["broken"', 'EPSG:1', plane]
  expect(texts.map(systemOf)).toEqual(texts.map(() => null))
  expect(isGeographic(wgs84)).toBe(true)
  expect(transformer(wgs84, systemOf('EPSG:4326')!)).toBeNull()
})

test.each([
  [wgs84, 'WGS 84', ''],
  [utm50, 'WGS 84', 'WGS 84 / UTM zone 50N'],
  [systemOf(utmText)!, 'GCS_WGS_1984', 'WGS_1984_UTM_Zone_50N'],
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
  expect(Math.abs(latitude - degrees(53, 48, north)) * 3600).toBeLessThan(0.002)
  expect(Math.abs(longitude - degrees(2, 7, east)) * 3600).toBeLessThan(0.002)
  expect(up).toBeCloseTo(height, 1)
})

test('a position vector is turned, scaled and moved', () => {
  const moved = similar([3657660.66, 255768.55, 5201382.11], [0, 0, 4.5], [0, 0, 0.554], 0.219)
  const wanted = [3657660.78, 255778.43, 5201387.75]
  expect(Math.hypot(...moved.map((value, axis) => value - wanted[axis]))).toBeLessThan(0.01)
})
