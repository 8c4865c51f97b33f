/** An object as members of a cowork send it to each other. What arrives is checked here, once. */
import type { Feature } from '../data/types'
import type { Color, ObjectStyle } from '../document/style'
import { isPlaced, transformer, unknownSystem } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import { isOnEarth } from '../geometry/localPlane'
import { mapPositions } from '../geometry/mapPositions'
import type { CoordinateSystem, Geometry, Line, Position } from '../geometry/types'
import { isShapeName } from '../plot/shapes'

/**
 * Stamped on whatever shareObject sends and compared strictly in receiveObject, so two devices
 * with different numbers refuse each other's objects entirely.
 */
const version = 1

export interface SharedObject {
  version: number
  /** Of the positions; without a definition nobody knows where they lie. */
  system: Pick<CoordinateSystem, 'name' | 'code' | 'definition'>
  geometry: Geometry
  text?: string
  style?: ObjectStyle
  /** How its layer draws it, for maps that don't have that yet. */
  layerStyle?: ObjectStyle
}

export type ObjectParts = Pick<Feature, 'text' | 'style'> & { geometry: Geometry }

/**
 * Positions go out in the sender's own system and are not converted here; receiveObject does that,
 * using the definition sent along. An empty text is still sent, as only undefined leaves it out.
 */
export function shareObject({ geometry, text, style }: ObjectParts, crs: CoordinateSystem): SharedObject {
  const { name, code, definition } = isOnEarth(crs) ? crs : unknownSystem
  return {
    version,
    system: { name, ...(code && { code }), definition },
    geometry,
    ...(text !== undefined && { text }),
    ...(style && { style }),
  }
}

/** The object with its positions in the wanted system. Throws for all that is not a whole object of a known kind. */
export function receiveObject(value: unknown, wanted: CoordinateSystem): ObjectParts {
  if (!isRecord(value) || value.version !== version)
    throw new Error('This object was sent by another version')
  const { system, geometry, text, style } = value
  // The geometry has to pass before mapPositions walks through it.
  if (!isRecord(system) || typeof system.definition !== 'string' || !isGeometry(geometry))
    throw new Error('This object is damaged')
  const from: CoordinateSystem = { name: String(system.name), definition: system.definition }
  // Either both sides lie on the earth or neither does; otherwise the numbers of one would mean
  // nothing in the other.
  if (isPlaced(from) !== isOnEarth(wanted)) throw new Error('Nobody knows where this object lies')
  const way = transformer(from, wanted)
  const moved = way ? mapPositions(geometry, way) : geometry
  // Checked a second time because a transformation can yield NaN or infinite numbers, which
  // isPosition refuses.
  if (!isGeometry(moved)) throw new Error('This object lies outside of the map')
  // A bad style never rejects the object, as a bad geometry does: what fails its check is just
  // left out.
  const look = picked(style, looks) as ObjectStyle
  return {
    geometry: moved,
    ...(typeof text === 'string' && { text }),
    ...(Object.keys(look).length > 0 && { style: look }),
  }
}

/** Whether two geometries in one system lie in the same place, but for what a way through another system does to numbers. */
export function isSameShape(one: Geometry, other: Geometry): boolean {
  // Heights are dropped, so two shapes that differ only in them count as the same.
  const numbers = (geometry: Geometry) => linesOf(geometry).map((line) => line.map(([x, y]) => [x, y]))
  const [ones, others] = [numbers(one), numbers(other)]
  // Flattening loses where one line ends: lines of 2 and 3 points and lines of 3 and 2 both give
  // ten numbers, but "2,3" differs from "3,2".
  const isOneLength = String(ones.map(({ length }) => length)) === String(others.map(({ length }) => length))
  const [here, there] = [ones.flat(2), others.flat(2)]
  // The tolerance grows with the number: 1e-9 up to 1, about 0.004 at 4,000,000. Points are
  // compared in order, so a ring that starts at another corner is a different shape.
  return (
    one.type === other.type &&
    isOneLength &&
    here.every((value, place) => Math.abs(value - there[place]) <= 1e-9 * Math.max(1, Math.abs(value)))
  )
}

/** What is said of the layer's look, as far as it makes sense. */
export const receiveLayerStyle = (value: unknown): ObjectStyle =>
  isRecord(value) ? picked(value.layerStyle, looks) : {}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isPosition = (value: unknown): value is Position =>
  Array.isArray(value) && (value.length === 2 || value.length === 3) && value.every(Number.isFinite)
const isLine = (value: unknown, least = 2): value is Line =>
  Array.isArray(value) && value.length >= least && value.every(isPosition)
/**
 * At least four positions, the last repeating the first in x and y; their heights may differ.
 */
const isRing = (value: unknown) =>
  isLine(value, 4) && String(value[0].slice(0, 2)) === String(value.at(-1)!.slice(0, 2))
/**
 * Each item is handed over alone. Given straight to every, isLine would take the item's index for
 * its least length.
 */
const listOf = (isItem: (value: unknown) => boolean) => (value: unknown) =>
  Array.isArray(value) && value.length > 0 && value.every((item) => isItem(item))

const shapes: Record<Geometry['type'], (coordinates: unknown) => boolean> = {
  Point: isPosition,
  MultiPoint: listOf(isPosition),
  LineString: (line) => isLine(line),
  MultiLineString: listOf((line) => isLine(line)),
  Polygon: listOf(isRing),
  MultiPolygon: listOf(listOf(isRing)),
}

/**
 * The type must be a key of shapes itself before it is looked up: an unknown one would call
 * undefined, and an inherited name such as "toString" would find a function that is no check.
 */
const isGeometry = (value: unknown): value is Geometry =>
  isRecord(value) &&
  Object.hasOwn(shapes, String(value.type)) &&
  shapes[value.type as Geometry['type']](value.coordinates)

type Check = (value: unknown) => boolean
type Checks = { [name: string]: Check | Checks }

const number: Check = Number.isFinite
const text: Check = (value) => typeof value === 'string'
const flag: Check = (value) => typeof value === 'boolean'
/**
 * Null passes as a colour; "#1F5FD0" does too, but the short "#fff" does not.
 */
const color: Check = (value: unknown | Color) =>
  value === null || (typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value))
const gradient: Check = (value) => ['linear', 'radial', 'square'].includes(String(value))
const isPath: Check = (value) =>
  isRecord(value) &&
  text(value.d) &&
  [value.fill, value.stroke].every((ink) => ink === undefined || text(ink)) &&
  (value.width === undefined || number(value.width))
const isMarker: Check = (value) =>
  isRecord(value) &&
  number(value.id) &&
  text(value.name) &&
  number(value.box) &&
  (value.anchor === undefined || isPosition(value.anchor)) &&
  listOf(isPath)(value.paths)
/**
 * Judged as a whole: one bad path in the marker drops the entire plot. Shape only counts where
 * there is no marker.
 */
const isPlot: Check = (value) =>
  isRecord(value) &&
  text(value.library) &&
  number(value.code) &&
  isPosition(value.points) &&
  (value.marker === undefined ? isShapeName(value.shape) : isMarker(value.marker))

/**
 * A property that isn't listed here is dropped on arrival, so a new one in ObjectStyle needs its
 * check here too.
 */
const looks: Checks = {
  marker: { symbol: number, size: number, color, angle: number, opacity: number },
  line: { symbol: number, width: number, color, opacity: number },
  fill: { symbol: number, color, back: color, opacity: number, gradient },
  text: {
    font: text,
    size: number,
    color,
    angle: number,
    bold: flag,
    italic: flag,
    underline: flag,
    strikeout: flag,
    shadow: flag,
    outline: flag,
    alignment: number,
  },
  plot: isPlot,
}

/** What a style says in words that are known here; for the rest the layer's own look stands. */
function picked(value: unknown, checks: Checks): Record<string, unknown> {
  if (!isRecord(value)) return {}
  // A function judges a value, a nested object is walked in turn. From a line with width 2 and
  // color "red" only the width stays; with the color alone the whole line goes, so an empty result
  // means nothing usable was said.
  const known = Object.entries(checks).flatMap(([name, check]) => {
    const part = value[name]
    if (typeof check === 'function') return Object.hasOwn(value, name) && check(part) ? [[name, part]] : []
    const inner = picked(part, check)
    return Object.keys(inner).length > 0 ? [[name, inner]] : []
  })
  return Object.fromEntries(known)
}
