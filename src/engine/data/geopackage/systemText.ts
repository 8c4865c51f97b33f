import proj4 from 'proj4'
import { systemOf } from '../../geometry/crs'
import type { CoordinateSystem } from '../../geometry/types'

/** What the projection library makes of a proj text; angles in radians. */
interface Projection {
  projName: string
  a: number
  b: number
  datum_params?: number[]
  to_meter?: number
  lat0?: number
  long0?: number
  lat1?: number
  lat2?: number
  k0?: number
  x0?: number
  y0?: number
}
type Parameter = [name: string, value: keyof Projection]

const offsets: Parameter[] = [
  ['false_easting', 'x0'],
  ['false_northing', 'y0'],
]
const parallels: Parameter[] = [
  ['standard_parallel_1', 'lat1'],
  ['standard_parallel_2', 'lat2'],
]
const aroundMeridian: Parameter[] = [
  ['latitude_of_origin', 'lat0'],
  ['central_meridian', 'long0'],
]
const transverse: [string, Parameter[]] = [
  'Transverse_Mercator',
  [...aroundMeridian, ['scale_factor', 'k0'], ...offsets],
]

/** Names that other programs give to the ways of projecting, and to their parameters. */
const methods: Record<string, [name: string, parameters: Parameter[]]> = {
  tmerc: transverse,
  utm: transverse,
  merc: ['Mercator_1SP', [['central_meridian', 'long0'], ['scale_factor', 'k0'], ...offsets]],
  lcc: ['Lambert_Conformal_Conic_2SP', [...aroundMeridian, ...parallels, ...offsets]],
  aea: [
    'Albers_Conic_Equal_Area',
    [['latitude_of_center', 'lat0'], ['longitude_of_center', 'long0'], ...parallels, ...offsets],
  ],
}

const quoted = (text: string) => `"${text.replaceAll('"', "'")}"`

/**
 * The well-known text that a file gives for a system. One defined by a proj text keeps that word for word inside:
 * it is read from there again, and by other programs where they have no name for the way of projecting.
 */
export function systemText({ name, definition }: CoordinateSystem): string {
  if (!definition.trimStart().startsWith('+')) return definition
  const found: Projection = new (proj4 as unknown as { Proj: new (text: string) => Projection }).Proj(
    definition,
  )
  const { a, b, datum_params: shift, projName } = found
  const spheroid = `SPHEROID["unknown",${a},${a === b ? 0 : a / (a - b)}]`
  const toWgs84 = shift
    ? `,TOWGS84[${[0, 1, 2, 3, 4, 5, 6].map((index) => shiftPart(shift, index)).join(',')}]`
    : ''
  const base = `DATUM["unknown",${spheroid}${toWgs84}],PRIMEM["Greenwich",0],UNIT["degree",0.0174532925199433]`
  const own = `EXTENSION["PROJ4",${quoted(definition)}]`
  if (projName === 'longlat') return `GEOGCS[${quoted(name)},${base},${own}]`
  const [method, parameters] = methods[projName] ?? ['custom_proj4', []]
  const values = parameters
    .map(([parameter, key]) => `PARAMETER["${parameter}",${inDegrees(found, key)}],`)
    .join('')
  const unit = `UNIT["metre",${found.to_meter ?? 1}]`
  return `PROJCS[${quoted(name)},GEOGCS["unknown",${base}],PROJECTION["${method}"],${values}${unit},${own}]`
}

/** Turns are kept in radians and the scale as a factor; the text wants seconds and millionths. */
function shiftPart(shift: number[], index: number): number {
  const value = shift[index] ?? 0
  if (index < 3 || value === 0) return value
  const wanted = index === 6 ? (value - 1) * 1e6 : (value * 180 * 3600) / Math.PI
  return Number(wanted.toFixed(9))
}

function inDegrees(projection: Projection, key: keyof Projection): number {
  const value = Number(projection[key] ?? (key === 'k0' ? 1 : 0))
  return /^l(at|ong)/.test(key) ? Number(((value * 180) / Math.PI).toFixed(12)) : value
}

/** The system that a file describes; null when it names none that can be used. */
export function readSystem(
  organization: string,
  code: number,
  name: string,
  text: string,
): CoordinateSystem | null {
  const known = organization.toUpperCase() === 'EPSG' ? systemOf(code) : null
  if (known) return known
  const proj = /EXTENSION\["PROJ4",\s*"([^"]+)"/i.exec(text)?.[1]
  const read = text === 'undefined' ? null : systemOf(proj ?? text)
  return read && { ...read, name }
}
