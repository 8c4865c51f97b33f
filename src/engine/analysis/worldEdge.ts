/** Zones lie on a round earth, maps end at an edge: what comes off a plane is cut where the map wants it. */
import type { Position } from '../geometry/types'
import type { Shapes } from './Shapes'
import { movePositions, regionOfRing } from './storedShape'

/** In metres: as wide is the slit between two pieces that meet behind a pole. */
const slit = 0.1

/** How far up a plane they lie. */
export interface Poles {
  north: number
  south: number
}

/** A shape on a plane around the earth, opened behind each pole that it holds: there the longitudes begin anew. */
export function openedBehind(shapes: Shapes, shape: number, { north, south }: Poles): number {
  const [, bottom, , top] = shapes.box(shape)
  const knives: number[] = []
  if (top > north) knives.push(knife(shapes, north, top + 1))
  if (bottom < south) knives.push(knife(shapes, south, bottom - 1))
  const all = shapes.collect(knives, shapes.native.GEOSGeomTypes.GEOS_MULTIPOLYGON)
  const open = shapes.native.GEOSDifference(shape, all)
  shapes.free(all)
  return open || shapes.copy(shape)
}

/** Whether a corner of such a shape lies on a side of a slit. Both sides are one meridian. */
export const isOnSlit = ([x, y]: Position, { north, south }: Poles): boolean =>
  Math.abs(x) < slit && (y > north + slit / 2 || y < south - slit / 2)

/** From around a pole straight on to `far`. */
function knife(shapes: Shapes, pole: number, far: number): number {
  const behind = Math.sign(far - pole)
  const ring = [-slit / 2, far, -slit / 2, pole + behind * slit]
  // In steps, since each place around a pole has a longitude of its own.
  for (let step = 0; step <= 16; step++) {
    const angle = (step / 16) * Math.PI
    ring.push((-Math.cos(angle) * slit) / 2, pole - (behind * Math.sin(angle) * slit) / 2)
  }
  ring.push(slit / 2, pole + behind * slit, slit / 2, far)
  return shapes.read(regionOfRing([...ring, ...ring.slice(0, 2)]))
}

/** Brings what reaches beyond one edge of the world back at the other. Takes the shape over. */
export function withinWorld(shapes: Shapes, shape: number, world: number): number {
  if (!shape) return shapes.united([])
  const [left, bottom, right, top] = shapes.box(shape)
  const parts: number[] = []
  for (let turn = Math.round(left / world); (turn - 0.5) * world < right; turn++) {
    const [from, to] = [turn - 0.5, turn + 0.5].map((edge) => edge * world)
    const corners = [from, bottom, to, bottom, to, top, from, top, from, bottom]
    const frame = shapes.read(regionOfRing(corners))
    const part = shapes.tidy(shapes.native.GEOSIntersection(shape, frame), 2, 0)
    shapes.free(frame)
    if (part)
      parts.push(
        ...shapes.apart(shapes.changed(part, (wkb) => movePositions(wkb, ([x, y]) => [x - turn * world, y]))),
      )
  }
  shapes.free(shape)
  return shapes.united(parts)
}
