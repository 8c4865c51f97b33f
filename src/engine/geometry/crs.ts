/** Where is this? The one way from a coordinate system to another, for whoever draws, touches, stores or measures. */
import proj4 from 'proj4'
import { datumShift, type Ellipsoid } from './datum'
import type { CoordinateSystem, Position } from './types'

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

/** Of data whose place nobody knows: they lie where their numbers say. */
export const unknownSystem: CoordinateSystem = { name: '', definition: '' }

/** Whether data can be said to lie somewhere on the earth. */
export const isPlaced = ({ definition }: CoordinateSystem): boolean => definition !== ''

/** What the projection library makes of a definition. */
export interface Projection {
  projName: string
  a: number
  b: number
  rf?: number
  /** To WGS 84: metres, seconds and millionths, as they were given. */
  datum_params?: (string | number)[] | null
  to_meter?: number
  axis: string
  /** Angles in radians. */
  lat0?: number
  long0?: number
  lat1?: number
  lat2?: number
  k0?: number
  x0?: number
  y0?: number
}
interface Converter {
  forward(position: Position, heedsAxes: true): Position
  inverse(position: Position, heedsAxes: true): Position
}
const { Proj } = proj4 as unknown as { Proj: new (text: string) => Projection }
const convert = proj4 as unknown as (from: Projection, to: Projection) => Converter

const projections = new Map<string, Projection>()

export function projectionIn(definition: string): Projection {
  let found = projections.get(definition)
  if (!found) {
    found = new Proj(definition)
    projections.set(definition, found)
  }
  return found
}

/** Whether its numbers are known to be degrees. */
export function isGeographic(system: CoordinateSystem): boolean {
  return isPlaced(system) && projectionIn(system.definition).projName === 'longlat'
}

/** Names of a system's two halves; empty where there is none, or where its text doesn't tell. */
export function namesOf(system: CoordinateSystem): { geoCoordSysType: string; prjCoordSysType: string } {
  const { name, definition, original = definition } = system
  // Data can come with no more than a name, or with none.
  if (isGeographic(system)) return { geoCoordSysType: name, prjCoordSysType: '' }
  const inText = /\b(?:GEOGCS|BASEGEOGCRS|BASEGEODCRS)\s*\[\s*"([^"]+)"/i.exec(original)?.[1]
  // Known systems begin with the name of their datum: "WGS 84 / UTM zone 50N".
  return { geoCoordSysType: inText ?? /^(.+?) \/ /.exec(name)?.[1] ?? '', prjCoordSysType: name }
}

export function sameSystem(a: CoordinateSystem, b: CoordinateSystem): boolean {
  return a.definition === b.definition || (a.code !== undefined && a.code === b.code)
}

/**
 * The way from one system to another, or null when there is nothing to do: data without a known system are taken as
 * they are.
 */
export function transformer(
  from: CoordinateSystem,
  to: CoordinateSystem,
): ((position: Position) => Position) | null {
  if (!isPlaced(from) || !isPlaced(to) || sameSystem(from, to)) return null
  const source = projectionIn(from.definition)
  const target = projectionIn(to.definition)
  const carry = givenWay(from, to) ?? wayBetween(source, target)
  const hasNoPole = target.projName === 'merc' && source.projName === 'longlat'
  return ([x, y, ...rest]) => {
    const isPole = hasNoPole && Math.abs(y) > 89.9999
    const [a, b] = carry([x, isPole ? Math.sign(y) * mercatorEdge : y])
    return [a, b, ...rest]
  }
}

type Way = (position: Position) => Position

/** A Mercator map is a square that ends at this latitude: there it shows what reaches up to a pole. */
const mercatorEdge = 85.0511287798066

function wayBetween(source: Projection, target: Projection): Way {
  const way = convert(source, target)
  // Some old grids count southwards or westwards.
  return (position) => way.forward(position, true)
}

/**
 * The way that a map was told to take between datums; it leads from the data to the map, and back the same way. Zeros
 * alone tell of no way: what the systems themselves know holds.
 */
function givenWay(from: CoordinateSystem, to: CoordinateSystem): Way | null {
  const transformation = to.transformation ?? from.transformation
  const [source, target] = [from, to].map(({ definition }) => projectionIn(definition))
  if (!transformation?.parameters.some(Boolean) || sameDatum(source, target)) return null
  const forth = to.transformation
    ? datumShift(transformation, source, target)
    : reversed(datumShift(transformation, target, source))
  const [start, end] = [from, to].map(({ definition }) => onOwnDatum(definition))
  return (position) => end.inverse(forth(start.forward(position, true)), true)
}

/** Finds the place that comes to a given one. Datums lie so near each other that each round adds three digits. */
const reversed =
  (way: Way): Way =>
  (wanted) => {
    let found = wanted
    for (let round = 0; round < 4; round++) {
      const reached = way(found)
      found = found.map((value, axis) => value + wanted[axis] - reached[axis])
    }
    return found
  }

/** To longitude and latitude on the system's own datum, and back. */
export function onOwnDatum(definition: string): Converter {
  const bare = definition
    .replace(/ \+(?:towgs84|nadgrids)=\S+|,\s*TOWGS84\s*\[[^\]]*\]/gi, '')
    // The projection library knows some datums by name.
    .replace(/(?<=\bDATUM\s*\[\s*)"[^"]*"/i, '"own"')
  return convert(projectionIn(bare), projectionIn('+proj=longlat +no_defs'))
}

/** The latitudes of a sphere are those of WGS 84, and so are those of all datums that lie where it does. */
const isWorldwide = ({ a, b, datum_params }: Projection) =>
  a === b || (isClose({ a, b }, projectionIn(wgs84.definition)) && !datum_params?.some(Number))

const isClose = (one: Ellipsoid, other: Ellipsoid) =>
  Math.abs(one.a - other.a) < 0.01 && Math.abs(one.b - other.b) < 0.01

const sameDatum = (one: Projection, other: Projection) =>
  (isWorldwide(one) && isWorldwide(other)) ||
  (isClose(one, other) && String(one.datum_params) === String(other.datum_params))
