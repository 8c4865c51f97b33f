import { transformer, webMercator, wgs84 } from '../geometry/crs'
import { gridOf } from '../mapServices/systems'

type Place = readonly [number, number]
interface Geometry {
  type: string
  coordinates?: unknown
  geometries?: Geometry[]
}
interface Answer {
  crs?: { properties?: { name?: string } } | null
  features?: ({ geometry: Geometry | null } | null)[]
}

export interface ServiceObject {
  kind: 'point' | 'line' | 'area'
  rows: Place[][]
}

/**
 * The objects of a GeoJSON text, in metres of web maps. That is what servers are asked for; some answer in degrees all the
 * same, which is what GeoJSON means that names no system.
 */
export function serviceObjects(text: string): ServiceObject[] {
  const { crs, features = [] } = JSON.parse(text) as Answer
  const objects = features.flatMap((each) => (each?.geometry ? partsOf(each.geometry) : []))
  const system = crs?.properties?.name
  const fitsDegrees = () =>
    objects.every(({ rows }) => rows.flat().every(([x, y]) => Math.abs(x) <= 180 && Math.abs(y) <= 90))
  const isInDegrees = system ? gridOf(system) === 'degrees' : fitsDegrees()
  if (!isInDegrees) return objects
  const toMetres = transformer(wgs84, webMercator)!
  return objects.map(({ kind, rows }) => ({
    kind,
    rows: rows.map((row) => row.map(([x, y]) => toMetres([x, y]) as unknown as Place)),
  }))
}

function partsOf({ type, coordinates, geometries = [] }: Geometry): ServiceObject[] {
  if (type === 'GeometryCollection') return geometries.flatMap(partsOf)
  const kind = type.endsWith('Point') ? 'point' : type.endsWith('LineString') ? 'line' : 'area'
  return [{ kind, rows: rowsIn(coordinates) }]
}

/** All rows of places, however deep they lie. */
function rowsIn(value: unknown): Place[][] {
  if (!Array.isArray(value) || !value.length) return []
  if (typeof value[0] === 'number') return [[value as unknown as Place]]
  if (Array.isArray(value[0]) && typeof value[0][0] === 'number') return [value as Place[]]
  return value.flatMap(rowsIn)
}
