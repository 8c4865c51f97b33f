import { worldWidth } from '../geometry/aroundEarth'
import { boundsOf } from '../geometry/bounds'
import { carried } from '../geometry/carried'
import { isGeographic, isPlaced, projectionIn, transformer, wgs84 } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import { looksLikeDegrees } from '../geometry/looksLikeDegrees'
import type { Bounds, CoordinateSystem, Geometry, Position } from '../geometry/types'
import type { Shapes } from './Shapes'
import { movePositions } from './storedShape'
import { isOnSlit, openedBehind, withinWorld } from './worldEdge'

/** A plane around a place, on which lengths are true. */
export interface Plane {
  there(position: Position): Position
  /** Straight lines of the data may bend there: they get vertices enough for a zone this wide. */
  lay(geometry: Geometry, width: number): Geometry
  /** A shape of the library as well-known binary, back where the data lie. */
  landed(shapes: Shapes, shape: number): Uint8Array
}

/** Planes for all places of some data. */
export interface Planes {
  at(position: Position): Plane
  /**
   * The one for a shape in these bounds. What lies on both sides of the world's edge is worked on in one piece, and its
   * results come back to both sides.
   */
  under(box: Bounds, shape: () => Geometry | null): Plane
}

/** Degrees between the middles of planes: within them lengths err by a hundred-thousandth. */
const apart = 0.5

/** Share of a zone's width by which a line may miss its true way. */
const bend = 0.002

/** Units that differ so little from a metre count as one, as on every national grid. */
const close = 0.002

/**
 * Planes for data whose own units are no metres; null where they are, or where nobody knows. `isTogether` says that the
 * results of all objects are to fit together.
 */
export function truePlanes(given: CoordinateSystem, bounds: Bounds, isTogether = false): Planes | null {
  if (!isPlaced(given) && !looksLikeDegrees(bounds)) return null
  const crs = isPlaced(given) ? given : wgs84
  const toEarth = transformer(crs, wgs84) ?? ((position: Position) => position)
  const world = worldWidth(crs)
  const isWide = ({ left, right }: Bounds) => right - left > world / 2
  const planes = new Map<string, Plane>()
  const at = (position: Position, isTorn = isTogether && isWide(bounds)): Plane => {
    const [x, y] = toEarth(position)
    const [lon, lat] = [
      Math.round(x / apart) * apart,
      Math.max(-90, Math.min(90, Math.round(y / apart) * apart)),
    ]
    const key = `${lon} ${lat} ${isTorn}`
    const known = planes.get(key) ?? makePlane(crs, [lon, lat], isTorn)
    planes.set(key, known)
    return known
  }
  const { left, bottom, right, top } = bounds
  const corners = [left, right].flatMap((x) => [bottom, top].map((y) => [x, y]))
  const isTrue = (place: Position) => {
    const { there } = at(place)
    const [x, y] = there(place)
    return [
      [1, 0],
      [0, 1],
    ].every(([dx, dy]) => {
      const [bx, by] = there([place[0] + 100 * dx, place[1] + 100 * dy])
      return Math.abs(Math.hypot(bx - x, by - y) / 100 - 1) < close
    })
  }
  if (!isGeographic(crs) && corners.every(isTrue)) return null
  return {
    at,
    under(box, shape) {
      const y = (box.bottom + box.top) / 2
      const geometry = isWide(box) && shape()
      return geometry ? at([middleAcross(geometry, world), y], true) : at([(box.left + box.right) / 2, y])
    },
  }
}

/** Opposite the widest gap that the parts of a shape leave around the earth. */
function middleAcross(geometry: Geometry, world: number): number {
  const reaches = linesOf(geometry)
    .map((line) => boundsOf({ type: 'LineString', coordinates: line }))
    .sort((one, other) => one.left - other.left)
  const { left, right } = boundsOf(geometry)
  let [gap, start, end] = [left + world - right, left, left]
  for (const reach of reaches) {
    if (reach.left - end > gap) [gap, start] = [reach.left - end, reach.left]
    end = Math.max(end, reach.right)
  }
  return start + (world - gap) / 2
}

/** What comes off a torn plane is cut at the edge of the world. */
function makePlane(crs: CoordinateSystem, [lon, lat]: Position, isTorn: boolean): Plane {
  const plane = {
    name: '',
    definition: `+proj=aeqd +lat_0=${lat} +lon_0=${lon} +datum=WGS84 +units=m +no_defs`,
  }
  const there = transformer(crs, plane)!
  const back = transformer(plane, crs)!
  const world = worldWidth(crs)
  const { long0 = 0 } = projectionIn(crs.definition)
  const middle = Number.isFinite(world) ? ((lon - (long0 * 180) / Math.PI) / 360) * world : 0
  const liftedOff = (position: Position): Position => {
    const [x, y] = back(position)
    // What reaches across the edge of the world stays in one piece.
    return [Number.isFinite(world) ? x - world * Math.round((x - middle) / world) : x, y]
  }
  const [north, south] = [90, -90].map((pole) => transformer(wgs84, plane)!([lon, pole])[1])
  const poles = { north, south }
  const openedOff = (position: Position): Position => {
    const [x, y] = liftedOff(position)
    return [isOnSlit(position, poles) ? middle + (Math.sign(x - middle) * world) / 2 : x, y]
  }
  return {
    there,
    lay(geometry, width) {
      return carried(geometry, there, Math.max(width, 1) * bend)
    },
    landed(shapes, shape) {
      const [, bottom, , top] = shapes.box(shape)
      if (!Number.isFinite(world) || !(isTorn || top > north || bottom < south)) {
        const wkb = shapes.write(shape)
        movePositions(wkb, liftedOff)
        return wkb
      }
      const open = openedBehind(shapes, shape, poles)
      const lifted = shapes.changed(open, (wkb) => movePositions(wkb, openedOff))
      const landed = withinWorld(shapes, lifted, world)
      const wkb = shapes.write(landed)
      shapes.free(landed)
      return wkb
    },
  }
}
