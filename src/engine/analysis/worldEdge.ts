/** Zones lie on a round earth, maps end at an edge: what comes off a plane is cut where the map wants it. */
import type { Shapes } from './Shapes'
import { movePositions, regionOfRing } from './storedShape'

/** In metres: as wide is the slit between two pieces that meet behind a pole. */
const slit = 0.1

/**
 * Opens a shape on a plane around the earth along the meridian behind a pole, which lies `up` the plane or down: there the
 * longitudes begin anew. Takes the shape over.
 */
export function openedBehind(shapes: Shapes, shape: number, pole: number, up: 1 | -1): number {
  const [left, bottom, right, top] = shapes.box(shape)
  const far = up > 0 ? top : bottom
  if (left >= 0 || right <= 0 || (far - pole) * up <= 0) return shape
  const ring = [-slit / 2, far + up]
  // Around the pole in steps, since each of them has a longitude of its own.
  for (let step = 0; step <= 16; step++) {
    const angle = (step / 16) * Math.PI
    ring.push((-Math.cos(angle) * slit) / 2, pole - (up * Math.sin(angle) * slit) / 2)
  }
  ring.push(slit / 2, far + up)
  const knife = shapes.read(regionOfRing([...ring, ...ring.slice(0, 2)]))
  const open = shapes.native.GEOSDifference(shape, knife)
  shapes.free(shape, knife)
  return open
}

/** Brings what reaches beyond one edge of the world back at the other. Takes the shape over. */
export function withinWorld(shapes: Shapes, shape: number, world: number): number {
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
