/** A map of the whole earth has two edges that are one and the same: what lies behind one begins at the other. */
import { isGeographic, isPlaced, projectionIn } from './crs'
import { linesOf, withLines } from './lines'
import { mapPositions } from './mapPositions'
import type { Bounds, CoordinateSystem, Geometry, Position } from './types'

/** From edge to edge, in units of the system; without an end where that has no such edge. */
export function worldWidth(crs: CoordinateSystem): number {
  if (!isPlaced(crs)) return Infinity
  if (isGeographic(crs)) return 360
  const { projName, a, k0 = 1, to_meter: metre = 1 } = projectionIn(crs.definition)
  return projName === 'merc' ? (2 * Math.PI * a * k0) / metre : Infinity
}

/** The same place on the turn around the earth on which a map shows it that looks at `x`. */
export function nearTo([x, ...rest]: Position, middle: number, world: number): Position {
  const turns = Math.round((middle - x) / world)
  return [turns ? x + turns * world : x, ...rest]
}

/** The same place between the edges, as data have it. */
export const withinEdges = (position: Position, world: number): Position =>
  Math.abs(position[0]) > world / 2 ? nearTo(position, 0, world) : position

/**
 * By how many turns each position must move for the line to go the short way; null: by none. A step of a whole turn is
 * meant as it is, and so is a ring around a pole.
 */
export function turnsAlong(count: number, xOf: (n: number) => number, world: number): Int32Array | null {
  let turns: Int32Array | null = null
  for (let n = 1, turn = 0; n < count; n++) {
    const step = (xOf(n) - xOf(n - 1)) / world
    if (Math.abs(step) > 0.5 && Math.abs(step) < 1 - 1e-9) turn -= Math.sign(step)
    if (turn) turns ??= new Int32Array(count)
    if (turns) turns[n] = turn
  }
  return turns?.[count - 1] && xOf(0) === xOf(count - 1) ? null : turns
}

/** A geometry as a map shows it that looks at `x`: its lines go the short way, and lie on the nearest turn. */
export function seenFrom(geometry: Geometry, x: number, world: number): Geometry {
  if (world === Infinity) return geometry
  let isMoved = false
  const lines = linesOf(geometry).map((line) => {
    const turns = turnsAlong(line.length, (n) => line[n][0], world)
    const xs = (n: number) => line[n][0] + (turns?.[n] ?? 0) * world
    let [left, right] = [Infinity, -Infinity]
    for (let n = 0; n < line.length; n++) {
      left = Math.min(left, xs(n))
      right = Math.max(right, xs(n))
    }
    const shift = line.length ? Math.round((x - (left + right) / 2) / world) * world : 0
    if (!turns && !shift) return line
    isMoved = true
    return line.map(([, ...rest], n) => [xs(n) + shift, ...rest])
  })
  return isMoved ? withLines(geometry, lines) : geometry
}

/** A geometry as data have it; the very same one when it lies between the edges. */
export function betweenEdges(geometry: Geometry, world: number): Geometry {
  const isBeyond = linesOf(geometry).some((line) => line.some(([x]) => Math.abs(x) > world / 2))
  return isBeyond ? mapPositions(geometry, (position) => withinEdges(position, world)) : geometry
}

/** Part of what a map shows, between the edges of the world, and the turn around it on which the map shows it. */
export interface SeenPart {
  bounds: Bounds
  turn: number
}

/** A wide screen that shows the earth as small as can be has fewer of them side by side. */
const mostTurns = 24

/** The middle of bounds that reach around the earth more often than anybody looks. */
export function withinTurns(bounds: Bounds, world: number): Bounds {
  const { left, right } = bounds
  if (right - left <= mostTurns * world) return bounds
  const middle = (left + right) / 2
  const beside = (mostTurns * world) / 2
  return { ...bounds, left: middle - beside, right: middle + beside }
}

/** Numbers far beyond the edges are no longitudes: such data lie where these say, on one endless turn. */
export const worldFor = ({ left, right }: Bounds, world: number): number =>
  Math.max(-left, right) > mostTurns * world ? Infinity : world

/** Where in data that reach so far the map has to look for what it shows. */
export function partsAround(seen: Bounds, reach: Bounds, world: number): SeenPart[] {
  if (worldFor(reach, world) === Infinity) return [{ bounds: seen, turn: 0 }]
  const bounds = withinTurns(seen, world)
  // Data may reach beyond the edges; how far those of another system reach here is known about.
  const [low, high] = [Math.min(-world / 2, reach.left), Math.max(world / 2, reach.right)]
  const isWide = reach.right - reach.left > world / 2
  const more = world / 16
  const [first, last] = isWide ? [low, high] : [reach.left - more, reach.right + more]
  const parts: SeenPart[] = []
  const end = Math.floor((bounds.right - first) / world)
  for (let turn = Math.ceil((bounds.left - last) / world); turn <= end; turn++) {
    const [from, to] = [bounds.left, bounds.right].map((x) => x - turn * world)
    const [left, right] = [Math.max(from, low), Math.min(to, high)]
    if (left < right || from === to) parts.push({ bounds: { ...bounds, left, right }, turn })
  }
  return parts
}
