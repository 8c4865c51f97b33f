/** Datasets as people share them: one GeoJSON feature in each line, longitude and latitude. */
import { FieldType } from '../codes/FieldType'
import { mapPositions } from '../geometry/mapPositions'
import type { Geometry, Position } from '../geometry/types'
import { DataError } from './DataError'
import { plainField } from './plainField'
import type { Feature, Field, Value } from './types'

/** `way` leads from the dataset's system to longitude and latitude; null when it is that already. */
export function toGeoJsonLine(feature: Feature, way: ((position: Position) => Position) | null): string {
  // Text and style are no values, so they go in as two properties of our own, and just when the
  // feature has them. fromGeoJsonLines takes them out again by these names.
  const { geometry, values, text, style } = feature
  // The line is put together as text because JSON.stringify throws on a bigint. A value
  // 9007199254740993n under the name "n" becomes "n":9007199254740993, with no quotes around the
  // digits.
  const properties = Object.entries(values).map(([name, value]) => `${JSON.stringify(name)}:${toJson(value)}`)
  const own = [
    ...(text === undefined ? [] : [`"ovText":${JSON.stringify(text)}`]),
    ...(style === undefined ? [] : [`"ovStyle":${JSON.stringify(style)}`]),
  ]
  // A feature without a shape skips the way and is written with "geometry":null, which parse
  // accepts again.
  const shape = JSON.stringify(geometry && way ? mapPositions(geometry, way) : geometry)
  return `{"type":"Feature","geometry":${shape},"properties":{${[...properties, ...own].join(',')}}}`
}

/** Whole numbers keep all their digits; bytes have no place in such a file. */
function toJson(value: Value): string {
  if (typeof value === 'bigint') return String(value)
  return value instanceof Uint8Array ? 'null' : JSON.stringify(value)
}

/** The objects of a shared file. Fields get the narrowest type that holds all their values. */
export function fromGeoJsonLines(lines: string): { fields: Field[]; features: Omit<Feature, 'id'>[] } {
  const features: Omit<Feature, 'id'>[] = []
  const types = new Map<string, Field['type']>()
  for (const line of lines.split('\n')) {
    // A line break at the end of the file leaves an empty last piece, which must not reach
    // JSON.parse.
    if (line.trim() === '') continue
    const { geometry, properties } = parse(line)
    const { ovText, ovStyle, ...rest } = properties ?? {}
    const values: Record<string, Value> = {}
    for (const [name, value] of Object.entries(rest)) {
      // Other names that begin with "ov", in capitals or not, are left out and make neither a
      // value nor a field.
      if (/^ov/i.test(name)) continue
      values[name] = typeof value === 'object' && value !== null ? JSON.stringify(value) : (value as Value)
      // The type grows with each feature, so it is final only after the last line. The map keeps
      // the names in the order in which they first appear, and the fields follow it.
      types.set(name, wider(types.get(name), values[name]!))
    }
    features.push({
      geometry: geometry as Geometry | null,
      values,
      ...(typeof ovText === 'string' ? { text: ovText } : {}),
      ...(typeof ovStyle === 'object' && ovStyle ? { style: ovStyle } : {}),
    })
  }
  const fields = [...types].map(([name, type]) => plainField(name, type))
  return { fields, features }
}

interface GeoJsonFeature {
  geometry: unknown
  properties: Record<string, unknown> | null
}

/**
 * A GeometryCollection is not among them, so parse refuses its line as damaged.
 */
const shapes = new Set(['Point', 'MultiPoint', 'LineString', 'MultiLineString', 'Polygon', 'MultiPolygon'])

function parse(line: string): GeoJsonFeature {
  let read: Partial<GeoJsonFeature & { type: string }> | null
  try {
    read = JSON.parse(line, exact)
  } catch (cause) {
    throw new DataError('Damaged', 'A line of this file is no GeoJSON', { cause })
  }
  // The text "null" is valid JSON and reads as null; the empty object in its place has no type and
  // is refused below. A missing geometry or missing properties count as null.
  const { type, geometry = null, properties = null } = read ?? {}
  const shape = geometry as Partial<Geometry> | null
  if (type !== 'Feature' || (shape && !(shapes.has(shape.type ?? '') && Array.isArray(shape.coordinates))))
    throw new DataError('Damaged', 'A line of this file is no feature')
  return { geometry, properties }
}

/** Browsers hand over the digits as written, so that long whole numbers survive. */
function exact(_: string, value: unknown, context?: { source?: string }): unknown {
  // Past 2 ** 53 - 1 a number can no longer tell neighbours apart: 9007199254740993 would read as
  // 9007199254740992. A fraction gets past this line too, but fails the pattern below and stays a
  // number, as does 1e20.
  if (typeof value !== 'number' || Number.isSafeInteger(value)) return value
  return /^-?\d+$/.test(context?.source ?? '') ? BigInt(context!.source!) : value
}

function wider(known: Field['type'] | undefined, value: Value): Field['type'] {
  const type = typeOf(value)
  if (value === null || known === type) return known ?? type
  if (known === undefined) return type
  const numbers: Field['type'][] = [FieldType.INT32, FieldType.INT64, FieldType.DOUBLE]
  // The list runs from narrow to wide, so the higher index wins: INT32 (0) and DOUBLE (2) give
  // DOUBLE. A kind outside the list has index -1, and mixing it with another, such as BOOLEAN with
  // INT32, gives TEXT.
  const wide = Math.max(numbers.indexOf(known), numbers.indexOf(type))
  return numbers.includes(known) && numbers.includes(type) ? numbers[wide]! : FieldType.TEXT
}

function typeOf(value: Value): Field['type'] {
  if (typeof value === 'boolean') return FieldType.BOOLEAN
  if (typeof value === 'bigint') return FieldType.INT64
  if (typeof value !== 'number') return FieldType.TEXT
  if (!Number.isInteger(value)) return FieldType.DOUBLE
  // 2147483647 is the largest INT32 here. -2147483648 already counts as INT64, because its
  // absolute value is 2 ** 31.
  return Math.abs(value) < 2 ** 31 ? FieldType.INT32 : FieldType.INT64
}
