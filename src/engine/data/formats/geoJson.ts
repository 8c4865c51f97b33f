/** Datasets as people share them: one GeoJSON feature in each line, longitude and latitude. */
import { FieldType } from '../../codes/FieldType'
import { wgs84 } from '../../geometry/crs'
import { mapPositions } from '../../geometry/mapPositions'
import type { Systems } from '../../geometry/systems/Systems'
import type { CoordinateSystem, Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { plainField } from '../plainField'
import { geometryColumn } from '../systemNames'
import { keyField } from '../Table'
import type { Feature, Field, Value } from '../types'
import { isMoment } from './FieldLearner'
import type { ForeignFeatures } from './storeFeatures'

/**
 * `way` leads from the dataset's system to longitude and latitude; null when it is that already. With the `fields` also
 * whole numbers say that their field takes others.
 */
export function toGeoJsonLine(
  feature: Feature,
  way: ((position: Position) => Position) | null,
  fields: Field[] = [],
): string {
  const { geometry, values, text, style } = feature
  const reals = fields.filter(({ type }) => type === FieldType.DOUBLE || type === FieldType.SINGLE)
  const properties = Object.entries(values).map(([name, value]) => {
    const json = toJson(value)
    const isReal = /^-?\d+$/.test(json) && reals.some((field) => field.name === name)
    return `${JSON.stringify(name)}:${json}${isReal ? '.0' : ''}`
  })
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
  const { crs, fields, features } = fromGeoJson(wholeText(blocks()), systems)
  return { crs, read: () => features, described: new Map(fields.map((field) => [field.name, field])) }
}

function wholeText(blocks: Iterable<string>): string {
  let text = ''
  try {
    for (const block of blocks) text += block
  } catch (cause) {
    if (!(cause instanceof RangeError)) throw cause
    throw new DataError('Untaken', 'No text can be so long', { cause, code: 'too-long' })
  }
  return text
}

/** What is more than a single value stays the text that it was, with all digits. */
const textOf = (value: object) =>
  JSON.stringify(value, (_, part) => (typeof part === 'bigint' ? `\u0000${part}` : part)).replace(
    /"\\u0000(-?\d+)"/g,
    '$1',
  )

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
  const reals = new Set<string>()
  const { records, crs } = collectionIn(text, systems, reals)
  const features: Omit<Feature, 'id'>[] = []
  const types = new Map<string, Field['type'] | undefined>()
  for (const record of records) {
    const { geometries, properties } = checked(record)
    const { ovText, ovStyle, ...rest } = properties ?? {}
    const values: Record<string, Value> = {}
    for (const [name, value] of Object.entries(rest)) {
      if (kept.has(name.toLowerCase())) continue
      values[name] = typeof value === 'object' && value !== null ? textOf(value) : (value as Value)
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
  const fields = [...types].map(([name, type = FieldType.TEXT]) =>
    plainField(name, numbers.includes(type) && reals.has(name) ? FieldType.DOUBLE : type),
  )
  return { crs, fields, features }
}

interface GeoJsonFeature {
  /** One, or for a collection of several kinds of shape an object for each. */
  geometries: (Geometry | null)[]
  properties: Record<string, unknown> | null
}

/** How deep the positions of each kind of shape lie in its coordinates. */
const depths: Record<string, number> = {
  Point: 0,
  MultiPoint: 1,
  LineString: 1,
  MultiLineString: 2,
  Polygon: 2,
  MultiPolygon: 3,
}

/** Names that a data file keeps for itself. */
const kept = new Set([keyField.name, geometryColumn].map((name) => name.toLowerCase()))

interface Collection {
  records: Iterable<unknown>
  crs: CoordinateSystem
}

/** Shared files have an object in each line; a collection is one text, however many lines it has. */
function collectionIn(given: string, systems: Systems, reals: Set<string>): Collection {
  const parse = (text: string) => parsed(text, reals)
  // Some programs begin each line with a sign that no text may hold otherwise.
  const text = given.startsWith('\x1e') ? given.replaceAll('\x1e', '') : given
  const lines = text.split('\n').filter((line) => line.trim() !== '')
  const isByLines = lines.every((line) => /^\s*\{.*\}\s*$/.test(line))
  const whole = isByLines && lines.length !== 1 ? undefined : (parse(text) as Partial<ForeignCollection>)
  if (!whole) return { records: lines.map(parse), crs: wgs84 }
  // Older programs write other systems too, and say so by a name or a mere number.
  const { name, code } = whole.crs?.properties ?? {}
  const named = name ?? (code === undefined ? undefined : `EPSG:${code}`)
  const crs = named === undefined ? wgs84 : systems.ofText(String(named))
  return {
    // One object alone may stand there, or a mere shape.
    records: Array.isArray(whole.features) ? whole.features : [whole],
    crs: crs ?? { name: String(named), definition: '', original: String(named) },
  }
}

interface ForeignCollection {
  type: string
  features: unknown
  crs?: { properties?: { name?: unknown; code?: unknown } }
}

function parsed(text: string, reals: Set<string>): unknown {
  try {
    return JSON.parse(text, withDigits(reals)) ?? {}
  } catch (cause) {
    const mended = text.replace(noNumber, (found) => (found.startsWith('"') ? found : 'null'))
    if (mended !== text) return parsed(mended, reals)
    throw new DataError('Damaged', 'This file is no GeoJSON', { cause })
  }
}

/** Some programs write this where they have no number, though the format has no such word. Texts may hold it. */
const noNumber = /"(?:[^"\\]|\\.)*"|-?\b(?:NaN|Infinity)\b/g

function checked(record: unknown): GeoJsonFeature {
  const { type, id, geometry = null, properties = null } = (record ?? {}) as Partial<ForeignFeature>
  if (type !== 'Feature') return { geometries: shapesIn((record ?? {}) as ForeignShape), properties: null }
  const hasOwn = Object.keys(properties ?? {}).some((name) => name.toLowerCase() === 'id')
  const shapes = geometry ? shapesIn(geometry) : []
  return {
    geometries: shapes.length > 0 ? shapes : [null],
    properties: id === undefined || hasOwn ? properties : { id, ...properties },
  }
}

function shapesIn({ type = '', coordinates, geometries }: ForeignShape): Geometry[] {
  if (type === 'GeometryCollection' && Array.isArray(geometries)) return geometries.flatMap(shapesIn)
  const depth = depths[type]
  if (depth === undefined || !Array.isArray(coordinates))
    throw new DataError('Damaged', 'An object of this file is no feature')
  if (!arePositions(coordinates, depth))
    throw new DataError('Untaken', 'A position is no number', { code: 'broken-places' })
  return depth > 0 && isVoid(coordinates) ? [] : [{ type, coordinates } as Geometry]
}

/** What other programs write for a line or region that is nowhere. */
const isVoid = (part: unknown): boolean => Array.isArray(part) && part.every(isVoid)

/** A point that is nowhere has no numbers at all. Long whole ones become plain numbers on the way. */
function arePositions(coordinates: unknown, depth: number): boolean {
  if (!Array.isArray(coordinates)) return false
  if (depth > 0) return coordinates.every((part) => arePositions(part, depth - 1))
  coordinates.forEach((number, place) => {
    if (typeof number === 'bigint') coordinates[place] = Number(number)
  })
  return coordinates.length !== 1 && coordinates.every(Number.isFinite)
}

interface ForeignShape {
  type?: string
  coordinates?: unknown
  geometries?: ForeignShape[]
}

interface ForeignFeature {
  type: string
  id?: unknown
  geometry: ForeignShape | null
  properties: Record<string, unknown> | null
}

/**
 * Browsers hand over the digits as written, so that long whole numbers survive. `reals` learns the names of whole numbers
 * that are written as "2.0": their fields take others too.
 */
const withDigits = (reals: Set<string>) =>
  function exact(this: unknown, name: string, value: unknown, context?: { source?: string }): unknown {
    if (typeof value !== 'number' || !Number.isInteger(value)) return value
    const source = context?.source ?? ''
    if (!Number.isSafeInteger(value)) return /^-?\d+$/.test(source) ? BigInt(source) : value
    if (source.includes('.') && !Array.isArray(this)) reals.add(name)
    return value
  }

const numbers: Field['type'][] = [FieldType.INT32, FieldType.INT64, FieldType.DOUBLE]

function wider(known: Field['type'] | undefined, value: Value): Field['type'] | undefined {
  if (value === null) return known
  const type = typeOf(value)
  if (known === undefined || known === type) return type
  const wide = Math.max(numbers.indexOf(known), numbers.indexOf(type))
  return numbers.includes(known) && numbers.includes(type) ? numbers[wide]! : FieldType.TEXT
}

function typeOf(value: Value): Field['type'] {
  if (typeof value === 'boolean') return FieldType.BOOLEAN
  if (typeof value === 'bigint') return BigInt.asIntN(64, value) === value ? FieldType.INT64 : FieldType.TEXT
  if (typeof value === 'string' && isMoment(value)) return FieldType.DATETIME
  if (typeof value !== 'number') return FieldType.TEXT
  if (!Number.isSafeInteger(value)) return FieldType.DOUBLE
  return Math.abs(value) < 2 ** 31 ? FieldType.INT32 : FieldType.INT64
}
