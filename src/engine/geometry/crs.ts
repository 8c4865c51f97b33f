/** Coordinate systems: known ones by code, foreign ones by their text, and the way from one to another. */
import proj4 from 'proj4'
import type { DatumTransformation } from '../document/types'
import { datumShift, type Ellipsoid } from './datum'
import { withPlacedDatum } from './placedDatum'
import type { CoordinateSystem, Position } from './types'

const beijing54 = '+ellps=krass +towgs84=15.8,-154.4,-82.3,0,0,0,0'
const xian80 = '+a=6378140 +b=6356755.288157528'
const cgcs2000 = '+a=6378137 +rf=298.257222101'

export const wgs84: CoordinateSystem = {
  name: 'WGS 84',
  code: 4326,
  definition: '+proj=longlat +datum=WGS84 +no_defs',
}

export const webMercator: CoordinateSystem = {
  name: 'WGS 84 / Pseudo-Mercator',
  code: 3857,
  definition:
    '+proj=merc +a=6378137 +b=6378137 +lat_ts=0 +lon_0=0 +x_0=0 +y_0=0 +k=1 +units=m +nadgrids=@null +wktext +no_defs',
}

const single: CoordinateSystem[] = [
  wgs84,
  webMercator,
  {
    name: 'China Geodetic Coordinate System 2000',
    code: 4490,
    definition: `+proj=longlat ${cgcs2000} +no_defs`,
  },
  { name: 'Xian 1980', code: 4610, definition: `+proj=longlat ${xian80} +no_defs` },
  { name: 'Beijing 1954', code: 4214, definition: `+proj=longlat ${beijing54} +no_defs` },
  { name: 'ETRS89', code: 4258, definition: '+proj=longlat +ellps=GRS80 +no_defs' },
  { name: 'NAD83', code: 4269, definition: '+proj=longlat +datum=NAD83 +no_defs' },
  { name: 'JGD2011', code: 6668, definition: '+proj=longlat +ellps=GRS80 +no_defs' },
  {
    name: 'RGF93 / Lambert-93',
    code: 2154,
    definition:
      '+proj=lcc +lat_1=49 +lat_2=44 +lat_0=46.5 +lon_0=3 +x_0=700000 +y_0=6600000 +ellps=GRS80 +units=m +no_defs',
  },
]

const transverse = (meridian: number, easting: number, figure: string) =>
  `+proj=tmerc +lat_0=0 +lon_0=${meridian} +k=1 +x_0=${easting} +y_0=0 ${figure} +units=m +no_defs`

/** Families of zones: the first code, how many, and what the n-th of them is. */
const families: [first: number, count: number, make: (n: number) => Omit<CoordinateSystem, 'code'>][] = [
  [32601, 60, (n) => utm('WGS 84', '+datum=WGS84', n + 1, 'N')],
  [32701, 60, (n) => utm('WGS 84', '+datum=WGS84', n + 1, 'S')],
  [25828, 11, (n) => utm('ETRS89', '+ellps=GRS80', n + 28, 'N')],
  [26901, 23, (n) => utm('NAD83', '+datum=NAD83', n + 1, 'N')],
  [4491, 11, (n) => gaussKruger('CGCS2000 / Gauss-Kruger zone', cgcs2000, n + 13, 6)],
  [4513, 21, (n) => gaussKruger('CGCS2000 / 3-degree Gauss-Kruger zone', cgcs2000, n + 25, 3)],
  [
    4534,
    21,
    (n) => ({
      name: `CGCS2000 / 3-degree Gauss-Kruger CM ${75 + 3 * n}E`,
      definition: transverse(75 + 3 * n, 500000, cgcs2000),
    }),
  ],
  [2327, 11, (n) => gaussKruger('Xian 1980 / Gauss-Kruger zone', xian80, n + 13, 6)],
  [21413, 11, (n) => gaussKruger('Beijing 1954 / Gauss-Kruger zone', beijing54, n + 13, 6)],
]

function utm(datum: string, figure: string, zone: number, half: 'N' | 'S') {
  return {
    name: `${datum} / UTM zone ${zone}${half}`,
    definition: `+proj=utm +zone=${zone} ${half === 'S' ? '+south ' : ''}${figure} +units=m +no_defs`,
  }
}

function gaussKruger(name: string, figure: string, zone: number, width: 3 | 6) {
  const meridian = width === 3 ? zone * 3 : zone * 6 - 3
  return { name: `${name} ${zone}`, definition: transverse(meridian, zone * 1e6 + 500000, figure) }
}

/** The system of an EPSG code, a proj text or a well-known text; null when it is none that can be used. */
export function systemOf(source: number | string): CoordinateSystem | null {
  if (typeof source === 'number') return byCode(source)
  const text = source.trim()
  const short = /^(?:EPSG:|urn:ogc:def:crs:EPSG:[^:]*:)(\d+)$/i.exec(text)
  if (short) return byCode(Number(short[1]))
  if (/^urn:ogc:def:crs:OGC:1\.3:CRS84$/i.test(text)) return wgs84
  const code = codeIn(text)
  const known = code ? byCode(code) : null
  if (known) return known
  // A plane somewhere is no place on the earth.
  if (/^(LOCAL_CS|ENGCRS|ENGINEERINGCRS)\b/i.test(text)) return null
  const definition = withPlacedDatum(withNorthPole(text))
  try {
    projection(definition)
  } catch {
    return null
  }
  const name = /^\s*\w+\s*\[\s*"([^"]+)"/.exec(text)?.[1] ?? text
  return { name, ...(code ? { code } : {}), definition }
}

function byCode(code: number): CoordinateSystem | null {
  const found = single.find((system) => system.code === code)
  if (found) return found
  const family = families.find(([first, count]) => code >= first && code < first + count)
  return family ? { ...family[2](code - family[0]), code } : null
}

/** All systems that are known by their code. */
export function knownSystems(): CoordinateSystem[] {
  const inFamilies = families.flatMap(([first, count]) => Array.from({ length: count }, (_, n) => first + n))
  return [...single, ...inFamilies.map((code) => byCode(code)!)]
}

/** The projection library knows the projection around the north pole only by its other name. */
const withNorthPole = (text: string) =>
  /"Stereographic_North_Pole"/i.test(text)
    ? text
        .replace(/"Stereographic_North_Pole"/i, '"Polar_Stereographic"')
        .replace(/"Standard_Parallel_1"/i, '"latitude_of_origin"')
    : text

/** A well-known text names its own code in its last authority, after those of its parts. */
function codeIn(wkt: string): number | undefined {
  const last = /(?:AUTHORITY\[\s*"EPSG"\s*,\s*"|ID\[\s*"EPSG"\s*,\s*"?)(\d+)"?\s*\]\s*\]\s*$/i.exec(wkt)
  return last ? Number(last[1]) : undefined
}

interface Projection {
  projName: string
  a: number
  b: number
  datum_params?: number[]
  to_meter?: number
  from_greenwich?: number
  forward(point: { x: number; y: number }): { x: number; y: number }
  inverse(point: { x: number; y: number }): { x: number; y: number }
}

const projections = new Map<string, Projection>()

function projection(definition: string): Projection {
  let found = projections.get(definition)
  if (!found) {
    found = new (proj4 as unknown as { Proj: new (text: string) => Projection }).Proj(definition)
    projections.set(definition, found)
  }
  return found
}

export function isGeographic(system: CoordinateSystem): boolean {
  return projection(system.definition).projName === 'longlat'
}

/** Names of a system's two halves; empty where there is none, or where its text doesn't tell. */
export function namesOf(system: CoordinateSystem): { geoCoordSysType: string; prjCoordSysType: string } {
  const { name, definition } = system
  // Data can come with no more than a name, or with none.
  if (definition && isGeographic(system)) return { geoCoordSysType: name, prjCoordSysType: '' }
  const inText = /\b(?:GEOGCS|BASEGEOGCRS|BASEGEODCRS)\s*\[\s*"([^"]+)"/i.exec(definition)?.[1]
  // Known systems begin with the name of their datum: "WGS 84 / UTM zone 50N".
  return { geoCoordSysType: inText ?? /^(.+?) \/ /.exec(name)?.[1] ?? '', prjCoordSysType: name }
}

export function sameSystem(a: CoordinateSystem, b: CoordinateSystem): boolean {
  return a.definition === b.definition || (a.code !== undefined && a.code === b.code)
}

/**
 * The way from one system to another, or null when there is nothing to do: data without a known system are taken as
 * they are. A given datum transformation
 * replaces the one that the systems themselves know, where their datums differ.
 */
export function transformer(
  from: CoordinateSystem,
  to: CoordinateSystem,
  transformation?: DatumTransformation | null,
): ((position: Position) => Position) | null {
  if (!from.definition || !to.definition || sameSystem(from, to)) return null
  const source = projection(from.definition)
  const target = projection(to.definition)
  if (transformation && !sameDatum(source, target)) {
    const shift = datumShift(transformation, ellipsoid(source), ellipsoid(target))
    return (position) => fromGeographic(target, shift(toGeographic(source, position)))
  }
  const way = proj4(from.definition, to.definition)
  const hasNoPole = target.projName === 'merc' && source.projName === 'longlat'
  return ([x, y, ...rest]) => {
    const isPole = hasNoPole && Math.abs(y) > 89.9999
    const [a, b] = way.forward([x, isPole ? Math.sign(y) * mercatorEdge : y])
    return [a, b, ...rest]
  }
}

/** A Mercator map is a square that ends at this latitude: there it shows what reaches up to a pole. */
const mercatorEdge = 85.0511287798066

const sameDatum = (a: Projection, b: Projection) =>
  a.a === b.a && Math.abs(a.b - b.b) < 1e-4 && String(a.datum_params) === String(b.datum_params)

const ellipsoid = ({ a, b }: Projection): Ellipsoid => ({ a, b })

const degree = Math.PI / 180

/** Longitude and latitude in degrees on the system's own ellipsoid. */
function toGeographic(system: Projection, [x, y, height = 0]: Position): Position {
  if (system.projName === 'longlat') return [x, y, height]
  const unit = system.to_meter ?? 1
  const point = system.inverse({ x: x * unit, y: y * unit })
  return [point.x / degree + (system.from_greenwich ?? 0) / degree, point.y / degree, height]
}

function fromGeographic(system: Projection, [longitude, latitude, height]: Position): Position {
  if (system.projName === 'longlat') return [longitude, latitude, height]
  const unit = system.to_meter ?? 1
  const point = system.forward({
    x: longitude * degree - (system.from_greenwich ?? 0),
    y: latitude * degree,
  })
  return [point.x / unit, point.y / unit, height]
}

/** The systems that the settings offer for a map, by the name they have there. */
export const offeredSystems: Record<string, CoordinateSystem> = {
  GCS_CHINA_2000: { ...byCode(4490)!, name: 'GCS_CHINA_2000' },
  GCS_WGS_1984: { ...wgs84, name: 'GCS_WGS_1984' },
  Xi_An_1980_China: { ...byCode(4610)!, name: 'Xi-An 1980 China' },
  Beijing54_Albers_Equal_Area: {
    name: 'Beijing54_Albers_Equal_Area',
    definition: `+proj=aea +lat_1=25 +lat_2=47 +lat_0=0 +lon_0=105 +x_0=0 +y_0=0 ${beijing54} +units=m +no_defs`,
  },
  Sphere_Mercator: { ...webMercator, name: 'Sphere_Mercator' },
}
