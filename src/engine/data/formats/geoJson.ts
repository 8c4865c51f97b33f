/** Datasets as people share them: one GeoJSON feature in each line, longitude and latitude. */
import { FieldType } from '../../codes/FieldType'
import { wgs84 } from '../../geometry/crs'
import { mapPositions } from '../../geometry/mapPositions'
import type { Systems } from '../../geometry/systems/Systems'
import type { CoordinateSystem, Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { plainField } from '../plainField'
import { geometryColumn, keyField } from '../Table'
import type { Feature, Field, Value } from '../types'
import type { ForeignFeatures } from './storeFeatures'

/** `way` leads from the dataset's system to longitude and latitude; null when it is that already. */
export function toGeoJsonLine(feature: Feature, way: ((position: Position) => Position) | null): string {
  const { geometry, values, text, style } = feature
  const properties = Object.entries(values).map(([name, value]) => `${JSON.stringify(name)}:${toJson(value)}`)
  const own = [
    ...(text === undefined ? [] : [`"ovText":${JSON.stringify(text)}`]),
    ...(style === undefined ? [] : [`"ovStyle":${JSON.stringify(style)}`]),
  ]
  const shape = JSON.stringify(geometry && way ? mapPositions(geometry, way) : geometry)
  return `{"type":"Feature","geometry":${shape},"properties":{${[...properties, ...own].join(',')}}}`
}

/** A whole file is one collection; its objects stand between these, each in a line. */
export const collectionStart = '{"type":"FeatureCollection","features":[\n'
export const collectionEnd = '\n]}\n'

/** The objects of a file that comes in blocks. */
export function readGeoJson(blocks: () => Iterable<string>, systems: Systems): ForeignFeatures {
  const { crs, fields, features } = fromGeoJson([...blocks()].join(''), systems)
  return { crs, read: () => features, described: new Map(fields.map((field) => [field.name, field])) }
}

/** Whole numbers keep all their digits; bytes have no place in such a file. */
function toJson(value: Value): string {
  if (typeof value === 'bigint') return String(value)
  return value instanceof Uint8Array ? 'null' : JSON.stringify(value)
}

/**
 * The objects of a shared file, or of one collection as most programs write it. Fields get the narrowest type that
 * holds all their values.
 */
export function fromGeoJson(
  text: string,
  systems: Systems,
): {
  crs: CoordinateSystem
  fields: Field[]
  features: Omit<Feature, 'id'>[]
} {
  const { records, crs } = collectionIn(text, systems)
  const features: Omit<Feature, 'id'>[] = []
  const types = new Map<string, Field['type'] | undefined>()
  for (const record of records) {
    const { geometries, properties } = checked(record)
    const { ovText, ovStyle, ...rest } = properties ?? {}
    const values: Record<string, Value> = {}
    for (const [name, value] of Object.entries(rest)) {
      if (kept.has(name.toLowerCase())) continue
      values[name] = typeof value === 'object' && value !== null ? JSON.stringify(value) : (value as Value)
      types.set(name, wider(types.get(name), values[name]!))
    }
    for (const geometry of geometries)
      features.push({
        geometry,
        values,
        ...(typeof ovText === 'string' ? { text: ovText } : {}),
        ...(typeof ovStyle === 'object' && ovStyle ? { style: ovStyle } : {}),
      })
  }
  const fields = [...types].map(([name, type = FieldType.TEXT]) => plainField(name, type))
  return { crs, fields, features }
}

interface GeoJsonFeature {
  /** One, or for a collection of several kinds of shape an object for each. */
  geometries: (Geometry | null)[]
  properties: Record<string, unknown> | null
}

const shapes = new Set(['Point', 'MultiPoint', 'LineString', 'MultiLineString', 'Polygon', 'MultiPolygon'])

/** Names that a data file keeps for itself. */
const kept = new Set([keyField.name, geometryColumn].map((name) => name.toLowerCase()))

interface Collection {
  records: Iterable<unknown>
  crs: CoordinateSystem
}

/** Shared files have an object in each line; a collection is one text, however many lines it has. */
function collectionIn(text: string, systems: Systems): Collection {
  const lines = text.split('\n').filter((line) => line.trim() !== '')
  const isByLines = lines.every((line) => /^\s*\{.*\}\s*$/.test(line))
  const whole = isByLines && lines.length !== 1 ? undefined : (parse(text) as Partial<ForeignCollection>)
  if (!whole || whole.type === 'Feature') return { records: lines.map(parse), crs: wgs84 }
  if (!Array.isArray(whole.features)) throw new DataError('Damaged', 'This file holds no features')
  const named = whole.crs?.properties?.name
  // Older programs write other systems too, and say so.
  const crs = named === undefined ? wgs84 : systems.ofText(String(named))
  return {
    records: whole.features,
    crs: crs ?? { name: String(named), definition: '', original: String(named) },
  }
}

interface ForeignCollection {
  type: string
  features: unknown
  crs?: { properties?: { name?: unknown } }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text, exact) ?? {}
  } catch (cause) {
    throw new DataError('Damaged', 'This file is no GeoJSON', { cause })
  }
}

function checked(record: unknown): GeoJsonFeature {
  const { type, geometry = null, properties = null } = record as Partial<ForeignFeature>
  const geometries = (geometry && geometry.type === 'GeometryCollection' && geometry.geometries) || [geometry]
  const isKnown = (shape: ForeignShape | null): shape is Geometry | null =>
    !shape || (shapes.has(shape.type ?? '') && Array.isArray(shape.coordinates))
  if (type !== 'Feature' || !geometries.every(isKnown))
    throw new DataError('Damaged', 'An object of this file is no feature')
  return { geometries, properties }
}

interface ForeignShape {
  type?: string
  coordinates?: unknown
  geometries?: ForeignShape[]
}

interface ForeignFeature {
  type: string
  geometry: ForeignShape | null
  properties: Record<string, unknown> | null
}

/** Browsers hand over the digits as written, so that long whole numbers survive. */
function exact(_: string, value: unknown, context?: { source?: string }): unknown {
  if (typeof value !== 'number' || Number.isSafeInteger(value)) return value
  return /^-?\d+$/.test(context?.source ?? '') ? BigInt(context!.source!) : value
}

function wider(known: Field['type'] | undefined, value: Value): Field['type'] | undefined {
  if (value === null) return known
  const type = typeOf(value)
  if (known === undefined || known === type) return type
  const numbers: Field['type'][] = [FieldType.INT32, FieldType.INT64, FieldType.DOUBLE]
  const wide = Math.max(numbers.indexOf(known), numbers.indexOf(type))
  return numbers.includes(known) && numbers.includes(type) ? numbers[wide]! : FieldType.TEXT
}

function typeOf(value: Value): Field['type'] {
  if (typeof value === 'boolean') return FieldType.BOOLEAN
  if (typeof value === 'bigint') return FieldType.INT64
  if (typeof value !== 'number') return FieldType.TEXT
  if (!Number.isInteger(value)) return FieldType.DOUBLE
  return Math.abs(value) < 2 ** 31 ? FieldType.INT32 : FieldType.INT64
}
