/*
 * Checks Systems against the real list: finding systems by words, recognising them from codes and
 * well-known texts, and placing data with the result. Small builders put together texts that
 * differ in a single number, name or unit, so that each case leads down another path of `ofText`.
 * Where a row also has a known place, the system found goes through `transformer` to longitude and
 * latitude, and the distance from that place decides. All tests share one instance.
 */
import { expect, test } from 'vitest'
import { transformer, wgs84 } from '../crs'
import type { CoordinateSystem, Position } from '../types'
import { Systems } from './Systems'

const systems = await Systems.open()

// Words match in any order, as parts of name, area and code joined in lower case. Digits can also
// occur in other entries, so the result only has to contain the system.
test.each([
  ['utm zone 50n wgs', 32650],
  ['2056', 2056],
  ['hong kong 1980 grid', 2326],
])('"%s" finds its system', (words, code) => {
  expect(systems.search(words).map((system) => system.code)).toContain(code)
})

test('of all that fit the words, those in use at the place come first', () => {
  expect(systems.search('british west indies')[0]?.code).toBe(2000)
  // The sort is stable and only moves systems whose box holds the place to the front; the rest
  // keep the order of the list.
  expect(systems.search('british west indies', [-61.6, 12.1])[0]?.code).toBe(2003)
})

/** The text of a ".prj" file. */
const prj = (name: string, datum: string, spheroid: string, method: string, numbers: object) => {
  // The prefix "D_" is dropped when datums are compared. The unit is one degree in radians, so
  // `angleIn` gives 1 and angles keep their values.
  const base = `GEOGCS["GCS_${datum}",DATUM["D_${datum}",SPHEROID[${spheroid}]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]]`
  const parameters = Object.entries(numbers).map(([parameter, value]) => `PARAMETER["${parameter}",${value}]`)
  // The metre has to come last: the last unit in the text is taken for that of the plane and of
  // the false easting and northing.
  return `PROJCS["${name}",${base},PROJECTION["${method}"],${parameters.join(',')},UNIT["Meter",1.0]]`
}
const israel = (name: string, east: number) =>
  prj(name, 'Israel', '"GRS_1980",6378137.0,298.257222101', 'Transverse_Mercator', {
    ...{ False_Easting: east, False_Northing: 626907.39, Central_Meridian: 35.2045169444444 },
    ...{ Scale_Factor: 1.0000067, Latitude_Of_Origin: 31.7343936111111 },
  })
/**
 * Zeros and ones are left out of the comparison, so 19 is the only number here that must agree
 * with the listed system.
 */
const capeTown = prj(
  ...(['Hartebeesthoek94_Lo19', 'Hartebeesthoek_1994', '"WGS_1984",6378137.0,298.257223563'] as const),
  'Transverse_Mercator_South_Orientated',
  { latitude_of_origin: 0, central_meridian: 19, scale_factor: 1, false_easting: 0, false_northing: 0 },
)
const newZealand = (name: string, east: number) =>
  prj(name, 'New_Zealand_1949', '"International_1924",6378388.0,297.0', 'New_Zealand_Map_Grid', {
    ...{ False_Easting: east, False_Northing: 6023150, Longitude_Of_Origin: 173, Latitude_Of_Origin: -41 },
  })

/** As the format library reads a MIF file, whose datums have names of their own there. */
const swissGrid = prj(
  ...(['unnamed', 'CH1903+ datum for Switzerland', '"Bessel 1841",6377397.155,299.1528128'] as const),
  'Hotine_Oblique_Mercator_Azimuth_Center',
  { longitude_of_center: 7.43958333333333, azimuth: 90, false_easting: 2600000, false_northing: 1200000 },
)
const britishGrid = prj(
  ...(['unnamed', 'Ordnance_Survey_of_Great_Britain_1936', '"Airy 1930",6377563.396,299.3249646'] as const),
  'Transverse_Mercator',
  {
    ...{ latitude_of_origin: 49, central_meridian: -2, scale_factor: 0.9996012717 },
    ...{ false_easting: 400000, false_northing: -100000 },
  },
)
/** That library takes it for the grid in feet (2264). */
const carolina = prj(
  ...(['unnamed', 'North_American_Datum_1983', '"GRS 80",6378137,298.257222101'] as const),
  'Lambert_Conformal_Conic_2SP',
  {
    ...{ latitude_of_origin: 33.75, central_meridian: -79, false_easting: 609601.22, false_northing: 0 },
    ...{ standard_parallel_1: 36.1666666666667, standard_parallel_2: 34.3333333333333 },
  },
).replace(/\]$/, ',AUTHORITY["EPSG","2264"]]')

/**
 * Degrees become metres at 111,200 each, and those of longitude shrink with the cosine of the
 * latitude: at 34.934 one is about 91 km.
 */
const metresOff = (system: CoordinateSystem | null, plane: Position, [x, y]: Position) => {
  const [a, b] = transformer(system!, wgs84)!(plane)
  return Math.hypot((a - x) * Math.cos((y * Math.PI) / 180), b - y) * 111_200
}

// Figures of another program.
test.each<[string, string, number | undefined, Position, Position]>([
  ['its name', israel('Israel_TM_Grid', 219529.584), 2039, [181280.36, 667478.9], [34.8, 32.1]],
  ['what it comes to', israel('Our grid', 219529.584), 2039, [181280.36, 667478.9], [34.8, 32.1]],
  [
    'its numbers, whatever its name',
    israel('Israel_TM_Grid', 220529.584),
    undefined,
    [182280.36, 667478.9],
    [34.8, 32.1],
  ],
  ['its name, counting south and west', capeTown, 2048, [46246.67, 3752681.84], [18.5, -33.9]],
  [
    'its name, in an odd projection',
    newZealand('GD_1949_New_Zealand_Map_Grid', 2510000),
    27200,
    [2660721.95, 5988090.19],
    [174.8, -41.3],
  ],
  ['its unit, whatever its code', carolina, undefined, [613255.266513, 131342.177472], [-78.96, 34.934]],
])('the text of a shapefile is known by %s', (_, text, code, plane, place) => {
  const system = systems.ofText(text, plane)
  // `original` tells a system without a code from none at all, as both have an undefined code. An
  // easting moved by 1000 m exceeds the tolerance of a few millimetres, so 2039 is rejected
  // although the name fits.
  expect([system?.code, system?.original]).toEqual([code, text])
  expect(metresOff(system, plane, place)).toBeLessThan(1)
})

test('a text that the fast way would misread waits for the format library', () => {
  const text = newZealand('Our grid', 2511000)
  // Easting and false easting both grow by 1000 m, so the place on the globe stays the same.
  const plane = [2661721.95, 5988090.19]
  expect([systems.isMisread(text), systems.ofText(text, plane)]).toEqual([true, null])
  // This names an ellipsoid but no datum shift; `placed` adds that from a listed system with the
  // datum of the well-known text.
  const read = '+proj=nzmg +lat_0=-41 +lon_0=173 +x_0=2511000 +y_0=6023150 +ellps=intl +units=m +no_defs'
  expect(metresOff(systems.ofText(text, plane, read), plane, [174.8, -41.3])).toBeLessThan(1)
})

// The Swiss projection is among the misread ones and needs `read`; the British one does without.
// Neither datum name has to be known: systems in use at the place are compared by numbers and
// position, and a match counts only if all that fit share one datum shift.
test.each<[string, Position, string | undefined, number]>([
  [
    swissGrid,
    [2695000, 1164000],
    '+proj=somerc +lat_0=46.9524055555556 +lon_0=7.43958333333333 +k_0=1 +x_0=2600000 +y_0=1200000 +ellps=bessel +units=m +no_defs',
    2056,
  ],
  [britishGrid, [400000, 300000], undefined, 27700],
])(
  'a datum that nobody else calls so is the one that is used there with the same numbers: %#',
  (text, at, read, code) => {
    expect(systems.ofText(text, at, read)?.code).toBe(code)
  },
)

// `read` says `+k=1`, which is replaced by 0.9999. The point is some 1,278 km from the origin of
// the grid, so without that it would be about 128 m off, far beyond the 5 m allowed.
test('a Czech grid keeps the scale that a MIF file does not mention', () => {
  const text = prj('unnamed', 'own', '"Bessel 1841",6377397.155,299.1528128', 'Krovak', { scale_factor: 1 })
  const read =
    '+proj=krovak +lat_0=49.5 +lon_0=24.8333333333333 +alpha=30.2881397527778 +k=1 +x_0=0 +y_0=0 +ellps=bessel +units=m +no_defs'
  const plane = [-471447.33803196356, -1187831.986699424]
  expect(metresOff(systems.ofText(text, plane, read), plane, [18.372, 49.062])).toBeLessThan(5)
})

// Brackets are counted to cut out the plane part, so the foot of the heights is not taken for its
// unit, and a text that never closes gives null. Zone 32 stands for the meridian 32 * 6 - 183 = 9,
// which is how a listed UTM system agrees with a text that spells it out. A grad is 0.9 degrees,
// so the system in grads is refused.
test.each([
  ['EPSG:25832', 25832],
  ['urn:ogc:def:crs:ESRI::102100', 3857],
  ['urn:ogc:def:crs:EPSG::25832', 25832],
  ['urn:ogc:def:crs:OGC:1.3:CRS84', 4326],
  // With heights in feet above.
  [
    'COMPD_CS["both",PROJCS["ETRS89 / UTM zone 32N",GEOGCS["ETRS89",DATUM["x",SPHEROID["GRS 1980",6378137,298.257222101]],UNIT["degree",0.0174532925199433]],PROJECTION["Transverse_Mercator"],PARAMETER["central_meridian",9],PARAMETER["false_easting",500000],UNIT["metre",1],AUTHORITY["EPSG","25832"]],VERT_CS["h",VERT_DATUM["h",2005],UNIT["foot",0.3048]]]',
    25832,
  ],
  // In the words of the newer standard.
  [
    'PROJCRS["WGS 84 / UTM zone 32N",BASEGEOGCRS["WGS 84",DATUM["World Geodetic System 1984",ELLIPSOID["WGS 84",6378137,298.257223563,LENGTHUNIT["metre",1]]],PRIMEM["Greenwich",0,ANGLEUNIT["degree",0.0174532925199433]]],CONVERSION["UTM zone 32N",METHOD["Transverse Mercator"],PARAMETER["Longitude of natural origin",9,ANGLEUNIT["degree",0.0174532925199433]],PARAMETER["False easting",500000,LENGTHUNIT["metre",1]]],CS[Cartesian,2],LENGTHUNIT["metre",1]]',
    32632,
  ],
  ['', undefined],
  ['hello', undefined],
  ['PROJCS["broken"', undefined],
  ['EPSG:1', undefined],
  [
    'GEOGCS["NTF_Paris",DATUM["D_NTF",SPHEROID["Clarke_1880_IGN",6378249.2,293.46]],PRIMEM["Paris",2.337],UNIT["Grad",0.0157079632679489]]',
    undefined,
  ],
  [
    'GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137,298.257223563]],PRIMEM["Greenwich",0],UNIT["Degree",0.0174532925199433]]',
    4326,
  ],
  ['LOCAL_CS["Nonearth",UNIT["Meter",1]]', undefined],
])('%s is system %s', (text, code) => {
  expect(systems.ofText(text)?.code).toBe(code)
})
