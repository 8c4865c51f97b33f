/** Geometries as GeoPackage keeps them: a short header with the outline's box, then well-known binary. */
import type { Bounds, Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { foreignShapes } from './foreignShapes'
import { heightOf, isForeign, kindOf, type WkbKind, wkbKind, wkbStart } from './wellKnown'

/**
 * The numbers of the kinds in well-known binary. A kind that isn't listed here goes to
 * foreignShapes when it is read.
 */
const codes = {
  Point: 1,
  LineString: 2,
  Polygon: 3,
  MultiPoint: 4,
  MultiLineString: 5,
  MultiPolygon: 6,
} as const
/**
 * This and the next are added to the kind's number: a line with heights and measures is 1000 +
 * 2000 + 2 = 3002.
 */
const heightCode = 1000
const measureCode = 2000

/**
 * Goes down the nested lists until one begins with a number, which makes it a position.
 * Comparisons with NaN are false, so such a coordinate doesn't move the box. Without positions the
 * box keeps its infinite start values, and the answer is null.
 */
export function boundsOf(geometry: Geometry): Bounds | null {
  const bounds = { left: Infinity, bottom: Infinity, right: -Infinity, top: -Infinity }
  const walk = (coordinates: unknown[]) => {
    if (typeof coordinates[0] !== 'number') {
      for (const part of coordinates) walk(part as unknown[])
      return
    }
    const [x, y] = coordinates as Position
    if (x < bounds.left) bounds.left = x
    if (x > bounds.right) bounds.right = x
    if (y < bounds.bottom) bounds.bottom = y
    if (y > bounds.top) bounds.top = y
  }
  walk(geometry.coordinates)
  return bounds.left <= bounds.right && bounds.bottom <= bounds.top ? bounds : null
}

export function united(a: Bounds | null, b: Bounds): Bounds {
  if (!a) return b
  return {
    left: Math.min(a.left, b.left),
    bottom: Math.min(a.bottom, b.bottom),
    right: Math.max(a.right, b.right),
    top: Math.max(a.top, b.top),
  }
}

/** `measures` go with the positions, one for each in their order. */
export function encodeGeometry(geometry: Geometry, srsId: number, measures?: number[]): Uint8Array {
  const isPoint = geometry.type === 'Point'
  const bounds = boundsOf(geometry)
  // A missing box is fine just for an empty list of coordinates. Coordinates that give no box, or
  // one with an infinite side, are refused before anything is written.
  if (bounds ? !Object.values(bounds).every(Number.isFinite) : geometry.coordinates.length > 0)
    throw new DataError('BadValue', 'A position needs two numbers')
  const height = hasHeights(geometry.coordinates)
  const places = height ? 3 : 2
  const numbers = places + (measures ? 1 : 0)
  const kind = (height ? heightCode : 0) + (measures ? measureCode : 0)
  // The four doubles of the box take 32 bytes. A point goes without, as its own two numbers say
  // the same; storedBounds reads them from there.
  const header = 8 + (isPoint || !bounds ? 0 : 32)
  // wkbSize must match what is written below to the byte: too small and DataView throws, too large
  // and zeros trail behind. Four flat positions in a line take 40 + 5 + 4 + 4 * 16 = 113 bytes.
  const bytes = new Uint8Array(header + wkbSize(geometry, numbers))
  const view = new DataView(bytes.buffer)
  // "GP", version 0, little-endian, with or without a box, perhaps empty.
  bytes.set([0x47, 0x50, 0, 1 | (header > 8 ? 2 : 0) | (bounds ? 0 : 16)])
  view.setInt32(4, srsId, true)
  // The header wants both x values before both y values, another order than that of our Bounds.
  if (header > 8 && bounds)
    [bounds.left, bounds.right, bounds.bottom, bounds.top].forEach((value, index) => {
      view.setFloat64(8 + index * 8, value, true)
    })

  // All writers below share this place and move it on, so they must be called in the order of the
  // format.
  let at = header
  const start = (code: number) => {
    view.setUint8(at, 1)
    view.setUint32(at + 1, code + kind, true)
    at += 5
  }
  const count = (number: number) => {
    view.setUint32(at, number, true)
    at += 4
  }
  // Counts through the whole geometry, not anew for each ring or part, as `measures` is one flat
  // list.
  let written = 0
  const position = (values: Position) => {
    // An empty point has no values and is written as NaN, which decodeGeometry reads as no
    // geometry.
    for (let i = 0; i < places; i++, at += 8)
      view.setFloat64(at, i === 2 ? heightOf(values[i]) : (values[i] ?? NaN), true)
    if (!measures) return
    view.setFloat64(at, measures[written++] ?? NaN, true)
    at += 8
  }
  const positions = (line: Position[]) => {
    count(line.length)
    line.forEach(position)
  }
  const rings = (polygon: Position[][]) => {
    count(polygon.length)
    polygon.forEach(positions)
  }
  // Each part repeats byte order and kind before its own content, as a shape of its own would.
  const parts = <T>(list: T[], code: number, write: (part: T) => void) => {
    count(list.length)
    for (const part of list) {
      start(code)
      write(part)
    }
  }
  start(codes[geometry.type])
  if (geometry.type === 'Point') position(geometry.coordinates)
  if (geometry.type === 'LineString') positions(geometry.coordinates)
  if (geometry.type === 'Polygon') rings(geometry.coordinates)
  if (geometry.type === 'MultiPoint') parts(geometry.coordinates, codes.Point, position)
  if (geometry.type === 'MultiLineString') parts(geometry.coordinates, codes.LineString, positions)
  if (geometry.type === 'MultiPolygon') parts(geometry.coordinates, codes.Polygon, rings)
  return bytes
}

/** Of a collection of several kinds this is the most that one geometry can say: its regions, else its lines. */
export function decodeGeometry(bytes: Uint8Array): Geometry | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  let at = wkbStart(view)
  // Set anew by each start, because every part names its own byte order.
  let little = true
  let kind: WkbKind
  const start = () => {
    little = view.getUint8(at) === 1
    kind = wkbKind(view.getUint32(at + 1, little))
    at += 5
    return kind.code
  }
  const count = () => {
    at += 4
    return view.getUint32(at - 4, little)
  }
  const position = (): Position => {
    const values = [view.getFloat64(at, little), view.getFloat64(at + 8, little)]
    if (kind.height) values.push(heightOf(view.getFloat64(at + 16, little)))
    // Moves on by all numbers of the position, so that a measure, which isn't read here, is
    // stepped over.
    at += kind.numbers * 8
    return values
  }
  // The count is read before the first item, as the shared place demands.
  const list = <T>(read: () => T): T[] => Array.from({ length: count() }, read)
  const positions = () => list(position)
  const rings = () => list(positions)
  const part = <T>(read: () => T) => {
    start()
    return read()
  }
  try {
    switch (start()) {
      case codes.Point: {
        const coordinates = position()
        return Number.isNaN(coordinates[0]) ? null : { type: 'Point', coordinates }
      }
      case codes.LineString:
        return { type: 'LineString', coordinates: positions() }
      case codes.Polygon:
        return { type: 'Polygon', coordinates: rings() }
      case codes.MultiPoint:
        return single({ type: 'MultiPoint', coordinates: list(() => part(position)) })
      case codes.MultiLineString:
        return single({ type: 'MultiLineString', coordinates: list(() => part(positions)) })
      case codes.MultiPolygon:
        return single({ type: 'MultiPolygon', coordinates: list(() => part(rings)) })
      default:
        // foreignShapes starts again from the whole blob, so it doesn't matter how far this has
        // read.
        return foreignShapes(bytes)[0] ?? null
    }
  } catch (cause) {
    // Reading past the end makes DataView throw a RangeError, which becomes Damaged here. A
    // DataError from further down already says what is wrong and passes unchanged.
    if (cause instanceof DataError) throw cause
    throw new DataError('Damaged', 'A geometry is cut short', { cause })
  }
}

/** Everything that is stored as one geometry: more than one only for a collection of several kinds. */
export function shapesOf(bytes: Uint8Array): Geometry[] {
  if (isForeign(bytes)) return foreignShapes(bytes)
  const geometry = decodeGeometry(bytes)
  return geometry ? [geometry] : []
}

/** The measures of a stored geometry, one for each position in their order; none when it has no measures. */
export function measuresOf(bytes: Uint8Array): number[] {
  const measures: number[] = []
  // The shapes themselves are dropped: this call is made for what it puts into `measures`. It also
  // reads the plain kinds, in the order in which the positions are stored.
  if (kindOf(bytes).measure) foreignShapes(bytes, measures)
  return measures
}

/** The box of a stored geometry, from its header where one stands; null for an empty one. */
export function storedBounds(bytes: Uint8Array): Bounds | null {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const start = wkbStart(view)
  const boxed = start > 8
  // Header and geometry each have their own byte order: the lowest bit of the flags rules the box,
  // the first byte of the geometry its numbers.
  const little = boxed ? (view.getUint8(3) & 1) === 1 : view.getUint8(start) === 1
  // With neither a box nor a point the whole geometry has to be decoded, which costs far more than
  // reading a header.
  if (!boxed && wkbKind(view.getUint32(start + 1, little)).code !== codes.Point) {
    const boxes = shapesOf(bytes).map(boundsOf)
    // Empty shapes have no box and are passed over; the result is null when none has one.
    return boxes.reduce((all, box) => (all && box ? united(all, box) : (all ?? box)), null)
  }
  // The box follows the first 8 bytes; a point's numbers follow its byte order and kind, 5 bytes
  // after its start. So `second` is the right side in one case and the point's y in the other.
  const number = (index: number) => view.getFloat64((boxed ? 8 : start + 5) + index * 8, little)
  const [left, second] = [number(0), number(1)]
  if (Number.isNaN(left)) return null
  if (!boxed) return { left, bottom: second, right: left, top: second }
  return { left, right: second, bottom: number(2), top: number(3) }
}

/** Many shapes are stored as collections, as other programs expect; one part alone is a plain shape. */
function single(geometry: Geometry): Geometry {
  if (geometry.coordinates.length !== 1) return geometry
  if (geometry.type === 'MultiPoint') return { type: 'Point', coordinates: geometry.coordinates[0]! }
  if (geometry.type === 'MultiLineString')
    return { type: 'LineString', coordinates: geometry.coordinates[0]! }
  if (geometry.type === 'MultiPolygon') return { type: 'Polygon', coordinates: geometry.coordinates[0]! }
  return geometry
}

/** Whether any position has one: those of the others are 0 then. */
function hasHeights(coordinates: unknown[]): boolean {
  // An empty list ends here as well and has no heights.
  if (!Array.isArray(coordinates[0])) return coordinates.length > 2
  return (coordinates as unknown[][]).some(hasHeights)
}

function wkbSize({ type, coordinates }: Geometry, numbers: number): number {
  const line = (positions: Position[]) => 4 + positions.length * numbers * 8
  const rings = (polygon: Position[][]) => polygon.reduce((size, ring) => size + line(ring), 4)
  // 9 bytes for the collection's own start and count, and 5 for the start of each part. Three flat
  // points take 9 + 3 * (5 + 16) = 72.
  const parts = <T>(list: T[], size: (part: T) => number) =>
    list.reduce((sum, part) => sum + 5 + size(part), 9)
  if (type === 'Point') return 5 + numbers * 8
  if (type === 'LineString') return 5 + line(coordinates)
  if (type === 'Polygon') return 5 + rings(coordinates)
  if (type === 'MultiPoint') return parts(coordinates, () => numbers * 8)
  if (type === 'MultiLineString') return parts(coordinates, line)
  return parts(coordinates, rings)
}
