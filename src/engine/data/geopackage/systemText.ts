import { type Projection, projectionIn, unknownSystem, webMercator, wgs84 } from '../../geometry/crs'
import type { Systems } from '../../geometry/systems/Systems'
import type { CoordinateSystem, Position } from '../../geometry/types'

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
 * The well-known text that a file gives for a system: the one that it came with, or one that other programs
 * understand. Where they have no name for the way of projecting, they find the proj text inside.
 */
export function systemText({ name, definition, original }: CoordinateSystem): string {
  if (original) return original
  if (!definition.startsWith('+')) return definition
  const found = projectionIn(definition)
  const { a, b, datum_params: shift, projName } = found
  const spheroid = `SPHEROID["unknown",${a},${a === b ? 0 : a / (a - b)}]`
  const toWgs84 = shift ? `,TOWGS84[${[0, 1, 2, 3, 4, 5, 6].map((index) => Number(shift[index] ?? 0))}]` : ''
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

function inDegrees(projection: Projection, key: keyof Projection): number {
  const value = Number(projection[key] ?? (key === 'k0' ? 1 : 0))
  return /^l(at|ong)/.test(key) ? Number(((value * 180) / Math.PI).toFixed(12)) : value
}

/** A system as a row of the file has it. */
export interface StoredSystem {
  organization: string
  code: number
  name: string
  definition: string
  /** In rows of ours the definition that places the data, or `unplaced`; others describe the system in words. */
  description: string | null
}

/** Stands in place of a definition where a system can't be used. */
const unplaced = 'unplaced'

export const placeText = ({ definition }: CoordinateSystem) => definition || unplaced

const isOwn = ({ description }: StoredSystem) =>
  description === unplaced ||
  /^(?:\+|(?:PROJ|GEOG|GEOD|PROJECTED|GEOGRAPHIC)CR?S\s*\[)/i.test(description ?? '')

const worldwide = [wgs84, webMercator]
const isWorldwide = ({ organization, code }: StoredSystem) =>
  organization.toUpperCase() === 'EPSG' && worldwide.some((system) => system.code === code)

/** Whether it takes the list of all systems to understand a row: that of another program, or an old one. */
export const isForeign = (stored: StoredSystem) =>
  !isOwn(stored) && !isWorldwide(stored) && stored.definition !== 'undefined'

/** The system that a row means for data that lie at `at` in it. */
export function readSystem(
  stored: StoredSystem,
  systems: Systems | undefined,
  at: Position | undefined,
): CoordinateSystem {
  const { name, definition, description } = stored
  const code = stored.organization.toUpperCase() === 'EPSG' ? stored.code : undefined
  const common = worldwide.find((system) => system.code === code)
  if (common) return common
  if (definition === 'undefined') return unknownSystem
  const ownText = /EXTENSION\["PROJ4",\s*"([^"]+)"/i.exec(definition)?.[1]
  if (isOwn(stored))
    return {
      name,
      ...(code && { code }),
      definition: description === unplaced ? '' : description!,
      ...(!ownText && { original: definition }),
    }
  const found = (code && systems?.ofText(`EPSG:${code}`)) || systems?.ofText(ownText ?? definition, at)
  if (!found) return { name, definition: '', original: definition }
  return ownText ? { ...found, name: found.code ? found.name : name } : found
}
