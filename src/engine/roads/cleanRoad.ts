/**
 * The ways to clean a road up. Each answers what becomes of it: the road itself first, then new ones that were cut off. Within
 * `tolerance` two positions are the same one.
 */
import { extendLine } from '../geometry/extendLine'
import { linesOf, withLines } from '../geometry/lines'
import { nearestOnLine, separation } from '../geometry/nearest'
import { simplify } from '../geometry/simplify'
import { smooth } from '../geometry/smooth'
import { splitNear, splitWhereMet } from '../geometry/splitWhereMet'
import { trimLine } from '../geometry/trimLine'
import type { Geometry, Line, Position } from '../geometry/types'

/** Each edge becomes so many. */
export const smoothRoad = (road: Geometry, pieces: number): Geometry[] =>
  each(road, (line) => [smooth(line, pieces)])

/** Leaves out vertices that say nothing: on the plane that `flat` leads to, nothing moves by more than `tolerance`. */
export const thinRoad = (
  road: Geometry,
  flat: (position: Position) => Position,
  tolerance: number,
): Geometry[] =>
  each(road, (line) => {
    const laid = line.map(flat)
    const kept = new Set(simplify(laid, tolerance))
    return [line.filter((_, vertex) => kept.has(laid[vertex]))]
  })

export const splitRoadAt = (road: Geometry, at: Position, tolerance: number): Geometry[] =>
  onNearest(road, at, (line) => splitNear(line, nearestOnLine(line, at).position, tolerance))

export const splitRoadBy = (road: Geometry, knife: Geometry, tolerance: number): Geometry[] =>
  each(road, (line) => splitWhereMet(line, linesOf(knife), tolerance))

export const extendRoad = (road: Geometry, base: Geometry, at: Position, tolerance: number): Geometry[] =>
  onNearest(road, at, (line) => {
    const extended = linesOf(base).map((other) => extendLine(line, other, at, tolerance))
    const longer = extended.filter((other) => other !== line && other.length > line.length)
    return [longer.length > 0 ? longer.reduce((a, b) => (added(b, line) < added(a, line) ? b : a)) : line]
  })

export const trimRoad = (road: Geometry, base: Geometry, at: Position, tolerance: number): Geometry[] =>
  onNearest(road, at, (line) => trimLine(line, linesOf(base), at, tolerance))

/** How much longer a line has become. */
function added(longer: Line, line: Line): number {
  const [from, to] =
    longer[0] === line[0] ? [line[line.length - 1], longer[longer.length - 1]] : [line[0], longer[0]]
  return separation(from, to)
}

function onNearest(road: Geometry, at: Position, work: (line: Line) => Line[]): Geometry[] {
  const away = linesOf(road).map((line) => nearestOnLine(line, at).away)
  const nearest = away.indexOf(Math.min(...away))
  return each(road, (line, place) => (place === nearest ? work(line) : [line]))
}

/** A road in several parts stays one: of each line the first piece belongs to it. */
function each(road: Geometry, work: (line: Line, place: number) => Line[]): Geometry[] {
  const pieces = linesOf(road).map(work)
  const own = withLines(
    road,
    pieces.map(([first]) => first),
  )
  const others = pieces.flatMap(([, ...rest]) => rest)
  return [own, ...others.map((coordinates): Geometry => ({ type: 'LineString', coordinates }))]
}
