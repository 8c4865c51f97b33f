/**
 * Exact overlay of regions and lines, by the GEOS library. It is big, so it is fetched when first needed and
 * kept. Everything comes and goes as plain positions.
 */
import type library from 'geos-wasm'
import type { Line, Position, Rings } from './types'

export type NativeGeos = Awaited<ReturnType<typeof library>>

/**
 * Regions are lists of pieces, each an outer ring followed by its holes. An empty list means that
 * nothing is left. The results are plain arrays, so callers have nothing to free.
 */
export interface Geos {
  /** What `a` covers and `b` doesn't. */
  difference(a: Rings[], b: Rings[]): Rings[]
  intersection(a: Rings[], b: Rings[]): Rings[]
  union(a: Rings[], b: Rings[]): Rings[]
  /** The areas that lines enclose, cut wherever lines cross. */
  faces(lines: Line[]): Rings[]
  /** The same area with rings that neither cross themselves nor each other; a sound region is answered as it is. */
  repair(region: Rings[]): Rings[]
  /** A position well inside. */
  inside(piece: Rings): Position
}

let loading: Promise<Geos> | undefined

export function geos(): Promise<Geos> {
  // The promise is kept rather than its result, so callers that come while the library still loads
  // share one load. A failure clears it, and the next call tries again.
  loading ??= load().catch((error) => {
    loading = undefined
    throw error
  })
  return loading
}

/** What the library last complained of. */
let failure = ''
/**
 * Kept apart from `loading`, so that the overlay functions and those who use the library directly
 * share one instance. Pointers have a meaning only in the memory of the instance that made them.
 */
let starting: Promise<NativeGeos> | undefined

/** The library itself, for work on its own shapes in its own memory. */
export function nativeGeos(): Promise<NativeGeos> {
  starting ??= start().catch((error) => {
    starting = undefined
    throw error
  })
  return starting
}

async function start(): Promise<NativeGeos> {
  const { default: library } = await import('geos-wasm')
  return library({
    errorHandler: (message) => {
      // The library answers a failed operation with a null pointer; the reason arrives only here,
      // and is kept for the error thrown afterwards.
      failure = message
    },
    noticeHandler: () => {},
  })
}

async function load(): Promise<Geos> {
  const native = await nativeGeos()
  const { GEOS_POLYGON, GEOS_MULTIPOLYGON, GEOS_MULTILINESTRING } = native.GEOSGeomTypes
  const memory = native.Module

  /** Everything made during one call, freed at its end. */
  let made: number[] = []
  // Takes charge of a geometry until the call ends. Each pointer may be passed in once only, as it
  // would otherwise be freed twice, and never one that already belongs to another geometry.
  const keep = (geometry: number) => {
    if (!geometry) throw new Error(failure || 'The shapes could not be worked out')
    made.push(geometry)
    return geometry
  }
  // `made` and `failure` are shared by all calls, so `work` must be synchronous and must not start
  // another `call`. What it returns has to be plain data, because the geometries are gone by then.
  const call = <T>(work: () => T): T => {
    made = []
    failure = ''
    try {
      return work()
    } finally {
      for (const geometry of made) native.GEOSGeom_destroy(geometry)
    }
  }

  const sequence = (line: Line) => {
    // One buffer has one size of position, so heights are kept only if every position of the line
    // has one.
    const solid = line.every((position) => position.length > 2)
    const size = solid ? 3 : 2
    const numbers = new Float64Array(line.length * size)
    line.forEach((position, n) => {
      for (let i = 0; i < size; i++) numbers[n * size + i] = position[i]
    })
    const at = memory._malloc(numbers.byteLength)
    // The heap is looked up after `_malloc`, since memory that grows gets new views. The address
    // counts bytes and the view counts numbers of eight bytes, hence the division.
    memory.HEAPF64.set(numbers, at / 8)
    const made = native.GEOSCoordSeq_copyFromBuffer(at, line.length, Number(solid), 0)
    memory._free(at)
    return made
  }
  const withPointers = <T>(pointers: number[], use: (at: number) => T): T => {
    // At least four bytes, so that an empty list, such as that of a polygon without holes, still
    // has an address of its own.
    const at = memory._malloc(Math.max(4, pointers.length * 4))
    memory.HEAPU32.set(pointers, at / 4)
    const result = use(at)
    memory._free(at)
    return result
  }
  const ring = (line: Line) => {
    // The ring takes over the sequence, the polygon its rings and the collection its polygons.
    // That is why only the collection goes through `keep`: destroying it frees the rest.
    const made = native.GEOSGeom_createLinearRing(sequence(line))
    if (!made) throw new Error(failure || 'A ring needs three corners and must be closed')
    return made
  }
  const polygon = ([outer, ...holes]: Rings) =>
    withPointers(holes.map(ring), (at) => native.GEOSGeom_createPolygon(ring(outer), at, holes.length))
  const region = (pieces: Rings[]) =>
    keep(
      withPointers(pieces.map(polygon), (at) =>
        native.GEOSGeom_createCollection(GEOS_MULTIPOLYGON, at, pieces.length),
      ),
    )
  const network = (lines: Line[]) =>
    keep(
      withPointers(
        lines.map((line) => native.GEOSGeom_createLineString(sequence(line))),
        (at) => native.GEOSGeom_createCollection(GEOS_MULTILINESTRING, at, lines.length),
      ),
    )

  const positions = (geometry: number): Line => {
    // The sequence still belongs to the geometry and must not be freed here.
    const from = native.GEOSGeom_getCoordSeq(geometry)
    const count = native.GEOSGetNumCoordinates(geometry)
    const size = native.GEOSHasZ(geometry) ? 3 : 2
    const at = memory._malloc(count * size * 8)
    native.GEOSCoordSeq_copyToBuffer(from, at, Number(size === 3), 0)
    // `slice` copies the numbers out; a mere view would show whatever is written there after
    // `_free`.
    const numbers = memory.HEAPF64.slice(at / 8, at / 8 + count * size)
    memory._free(at)
    return Array.from({ length: count }, (_, n) => {
      const position = [...numbers.subarray(n * size, n * size + size)]
      // A vertex without a height has NaN there, even where others of the shape have one. It goes
      // back to two numbers.
      return Number.isNaN(position[2]) ? position.slice(0, 2) : position
    })
  }
  const pieces = (geometry: number): Rings[] => {
    if (native.GEOSisEmpty(geometry)) return []
    if (native.GEOSGeomTypeId(geometry) === GEOS_POLYGON) {
      const holes = native.GEOSGetNumInteriorRings(geometry)
      return [
        [
          positions(native.GEOSGetExteriorRing(geometry)),
          ...Array.from({ length: holes }, (_, n) => positions(native.GEOSGetInteriorRingN(geometry, n))),
        ],
      ]
    }
    const count = native.GEOSGetNumGeometries(geometry)
    // A simple geometry is its own only member. Stopping here keeps the recursion from going on
    // for ever and drops the points and lines that an overlay leaves where shapes merely touch.
    if (count === 1 && native.GEOSGetGeometryN(geometry, 0) === geometry) return []
    return Array.from({ length: count }, (_, n) => pieces(native.GEOSGetGeometryN(geometry, n))).flat()
  }

  // A valid geometry comes back as the same pointer and isn't kept again; `repair` relies on this
  // to tell whether anything changed.
  const valid = (geometry: number) => {
    if (native.GEOSisValid(geometry)) return geometry
    const options = native.GEOSMakeValidParams_create()
    native.GEOSMakeValidParams_setMethod(options, native.GEOSMakeValidMethods.GEOS_MAKE_VALID_STRUCTURE)
    // Parts that collapse to a line or a point are left out, as only areas are wanted.
    native.GEOSMakeValidParams_setKeepCollapsed(options, 0)
    const repaired = native.GEOSMakeValidWithParams(geometry, options)
    native.GEOSMakeValidParams_destroy(options)
    return keep(repaired)
  }
  /** Edges that differ by rounding alone become one edge, so that no slivers are left between them. */
  const overlay = (a: Rings[], b: Rings[], operation: (a: number, b: number) => number): Rings[] => {
    const width = rounding([...a, ...b].flat())
    const first = valid(region(a))
    // First `b` is drawn to `a`, then `a` to the result, so both share their vertices. Snapping
    // can make a ring cross itself, hence the check after each step.
    const second = valid(keep(native.GEOSSnap(valid(region(b)), first, width)))
    const both = valid(keep(native.GEOSSnap(first, second, width)))
    return withoutSlivers(pieces(keep(operation(both, second))), width)
  }

  return {
    difference: (a, b) => call(() => overlay(a, b, native.GEOSDifference)),
    intersection: (a, b) => call(() => overlay(a, b, native.GEOSIntersection)),
    union: (a, b) => call(() => overlay(a, b, native.GEOSUnion)),
    faces: (lines) =>
      call(() => {
        // Polygonizing finds only areas whose lines meet at their ends, so the union first splits
        // them at every crossing.
        const crossed = keep(native.GEOSUnaryUnion(network(lines)))
        const found = withPointers([crossed], (at) => native.GEOSPolygonize(at, 1))
        return withoutSlivers(pieces(keep(found)), rounding(lines))
      }),
    repair: (from) =>
      call(() => {
        const given = region(from)
        const sound = valid(given)
        // The caller's own object is returned if it was valid, which spares its numbers the way
        // through the library.
        return sound === given ? from : pieces(sound)
      }),
    // A centroid could fall into a hole or outside a bent shape; a point on the surface can't.
    inside: (piece) => call(() => positions(keep(native.GEOSPointOnSurface(region([piece]))))[0]),
  }
}

/** What calculation with numbers of this size may be off: about a tenth of a millimetre on the ground. */
function rounding(lines: Line[]): number {
  let largest = 0
  for (const line of lines) for (const [x, y] of line) largest = Math.max(largest, Math.abs(x), Math.abs(y))
  // In web Mercator, 12,956,475 m gives 0.13 mm; in degrees, 116 gives about 1.2e-9°, which is
  // much the same on the ground.
  return largest * 1e-11
}

function withoutSlivers(pieces: Rings[], width: number): Rings[] {
  return pieces
    .filter(([outer]) => !isSliver(outer, width))
    .map(([outer, ...holes]) => [outer, ...holes.filter((hole) => !isSliver(hole, width))])
}

function isSliver(ring: Line, width: number): boolean {
  const [x0, y0] = ring[0]
  let area = 0
  let length = 0
  for (let i = 1; i < ring.length; i++) {
    const [ax, ay] = ring[i - 1]
    const [bx, by] = ring[i]
    // Sums up twice the area, measured from the first vertex: with large coordinates, products of
    // the full numbers would lose the digits that matter.
    area += (ax - x0) * (by - y0) - (bx - x0) * (ay - y0)
    length += Math.hypot(bx - ax, by - ay)
  }
  // Twice the area over the perimeter is about the breadth of a thin strip. One of 100 by 0.0001
  // has 0.02 over 200, so 0.0001, and goes when `width` is 0.00013.
  return Math.abs(area) <= length * width
}
