/** Datasets as people share them: one GeoJSON feature in each line, longitude and latitude. */
import { FieldType } from '../../codes/FieldType'
import { wgs84 } from '../../geometry/crs'
import type { Systems } from '../../geometry/systems/Systems'
import type { CoordinateSystem, Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { plainField } from '../plainField'
import { geometryColumn } from '../systemNames'
import { keyField } from '../Table'
import type { Feature, Field, Value } from '../types'
import { isMoment } from './FieldLearner'
import { listedObjects } from './listedObjects'
import { brokenPlaces, type ForeignFeature } from './storeFeatures'
import { inWorld } from './toWorld'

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
  const shape = JSON.stringify(inWorld(geometry, way))
  return `{"type":"Feature","geometry":${shape},"properties":{${[...properties, ...own].join(',')}}}`
}

/** A whole file is one collection; its objects stand between these, each in a line. */
export const collectionStart = '{"type":"FeatureCollection","features":[\n'
export const collectionEnd = '\n]}\n'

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
 * holds all their values. `blocks` gives the text from the beginning each time.
 */
export function readGeoJson(blocks: () => Iterable<string>, systems: Systems) {
  const described = new Map<string, Field>()
  let crs: CoordinateSystem = wgs84
  return {
    get crs() {
      return crs
    },
    described,
    *read(): Generator<ForeignFeature> {
      const types = new Map<string, Field['type'] | undefined>()
      const reals = new Set<string>()
      for (const { text, isListed } of listedObjects(blocks(), 'features')) {
        const record = recordOf(text, reals)
        if (!isListed) {
          const { crs: named, features } = record as Partial<ForeignCollection>
          crs = systemNamed(named, systems) ?? crs
          if (Array.isArray(features) && features.every((each) => !each)) continue
        }
        const { geometries, properties } = checked(record)
        const { ovText, ovStyle, ...rest } = properties ?? {}
        const values: Record<string, Value> = {}
        for (const [name, value] of Object.entries(rest)) {
          if (kept.has(name.toLowerCase())) continue
          values[name] = typeof value === 'object' && value !== null ? textOf(value) : (value as Value)
          types.set(name, wider(types.get(name), values[name]!))
        }
        for (const geometry of geometries)
          yield {
            geometry,
            values,
            ...(typeof ovText === 'string' ? { text: ovText } : {}),
            ...(typeof ovStyle === 'object' && ovStyle ? { style: ovStyle } : {}),
          }
      }
      for (const [name, type = FieldType.TEXT] of types)
        described.set(
          name,
          plainField(name, numbers.includes(type) && reals.has(name) ? FieldType.DOUBLE : type),
        )
    },
  }
}

/** All objects of a text at once. */
export function fromGeoJson(text: string, systems: Systems) {
  const file = readGeoJson(() => [text], systems)
  const features = [...file.read()]
  return { crs: file.crs, fields: [...file.described.values()], features }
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

interface ForeignCollection {
  features: unknown
  crs: { properties?: { name?: unknown; code?: unknown } } | null
}

/** Older programs write other systems too, and say so by a name or a mere number. */
function systemNamed(
  crs: ForeignCollection['crs'] | undefined,
  systems: Systems,
): CoordinateSystem | undefined {
  const { name, code } = crs?.properties ?? {}
  const named = name ?? (code === undefined ? undefined : `EPSG:${code}`)
  if (named === undefined) return undefined
  return systems.ofText(String(named)) ?? { name: String(named), definition: '', original: String(named) }
}

/** Lists of numbers, whole: the object around ends behind them, or goes on with another name. */
const positionLists = /"coordinates"\s*:\s*(\[[^"{}]*\])(?=\s*(?:\}|,\s*"[^"\\]*(?:\\.[^"\\]*)*"\s*:))/gs

/** A whole number that may be too long for a plain one, or that is written like a real one. */
const special = /\d{16}|\d\.(?:0*(?!\d)|\d*e)/i

/** An object without its positions: these are many, and nobody needs them before it is stored. */
function recordOf(text: string, reals: Set<string>): unknown {
  const lists: string[] = []
  const short = text.replace(positionLists, (_, list) => `"coordinates":[${lists.push(list) - 1}]`)
  const record = parsed(short, special.test(short) ? withDigits(reals) : undefined)
  if (lists.length > 0) nameLists(record as Record<string, unknown>, lists)
  return record
}

/** Puts the lists where only their numbers stand. */
function nameLists(part: Record<string, unknown>, lists: string[]): void {
  for (const name in part) {
    const value = part[name]
    if (typeof value !== 'object' || value === null) continue
    // What else stands there holds more than numbers.
    const [place, more] = name === 'coordinates' && Array.isArray(value) ? value : []
    if (typeof place === 'number' && more === undefined) part[name] = new PositionList(lists[place]!)
    else nameLists(value as Record<string, unknown>, lists)
  }
}

class PositionList {
  readonly #text: string

  constructor(text: string) {
    this.#text = text
  }

  /** What other programs write for a line or region that is nowhere. */
  get isVoid(): boolean {
    return !/[^\s,[\]]/.test(this.#text)
  }

  /** Values may have such lists, too. */
  toJSON(): unknown {
    return parsed(this.#text, withDigits(new Set()))
  }

  /** A shape of this type whose positions are read when somebody asks for them. */
  shape(type: string, depth: number): Geometry {
    const read = () => {
      const coordinates = parsed(this.#text)
      if (arePositions(coordinates, depth)) return coordinates
      throw brokenPlaces()
    }
    let known: unknown
    return {
      type,
      get coordinates() {
        known ??= read()
        return known
      },
    } as Geometry
  }
}

type Reviver = (this: unknown, name: string, value: unknown, context?: { source?: string }) => unknown

function parsed(text: string, reviver?: Reviver): unknown {
  try {
    return JSON.parse(text, reviver) ?? {}
  } catch (cause) {
    const mended = text.replace(noNumber, (found) => (found.startsWith('"') ? found : 'null'))
    if (mended !== text) return parsed(mended, reviver)
    throw new DataError('Damaged', 'This file is no GeoJSON', { cause })
  }
}

/** Some programs write this where they have no number, though the format has no such word. Texts may hold it. */
const noNumber = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\b(?:NaN|Infinity)\b/g

function checked(record: unknown): GeoJsonFeature {
  const { type, id, geometry = null, properties = null } = (record ?? {}) as Partial<ForeignRecord>
  if (type !== 'Feature') return { geometries: shapesIn((record ?? {}) as ForeignShape), properties: null }
  const hasOwn = Object.keys(properties ?? {}).some((name) => name.toLowerCase() === 'id')
  const shapes = geometry ? shapesIn(geometry) : []
  return {
    geometries: shapes.length > 0 ? shapes : [null],
    properties: id === undefined || hasOwn ? properties : { id, ...properties },
  }
}

function shapesIn({ type = '', coordinates, geometries }: ForeignShape): Geometry[] {
  if (type === 'GeometryCollection' && Array.isArray(geometries))
    return geometries.filter(Boolean).flatMap(shapesIn)
  const depth = depths[type]
  if (depth !== undefined && coordinates instanceof PositionList)
    return depth > 0 && coordinates.isVoid ? [] : [coordinates.shape(type, depth)]
  if (depth !== undefined && Array.isArray(coordinates)) return [brokenShape(type)]
  throw new DataError('Damaged', 'An object of this file is no feature')
}

/** Says what is wrong only to whoever wants its positions: other objects of the file are as good as ever. */
const brokenShape = (type: string) =>
  ({
    type,
    get coordinates() {
      throw brokenPlaces()
    },
  }) as unknown as Geometry

/** A point that is nowhere has no numbers at all. */
function arePositions(coordinates: unknown, depth: number): boolean {
  if (!Array.isArray(coordinates)) return false
  if (depth > 0) return coordinates.every((part) => arePositions(part, depth - 1))
  return coordinates.length !== 1 && coordinates.every(Number.isFinite)
}

interface ForeignShape {
  type?: string
  coordinates?: unknown
  geometries?: ForeignShape[]
}

interface ForeignRecord {
  type: string
  id?: unknown
  geometry: ForeignShape | null
  properties: Record<string, unknown> | null
}

/**
 * Browsers hand over the digits as written, so that long whole numbers survive. `reals` learns the names of whole numbers
 * that are written as "2.0": their fields take others too.
 */
const withDigits = (reals: Set<string>): Reviver =>
  function exact(name, value, context) {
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
