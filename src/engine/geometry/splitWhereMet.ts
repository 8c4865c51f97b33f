import { crossings } from './crossings'
import { nearestOnLine, separation } from './nearest'
import { splitLine } from './splitLine'
import type { Line, Position } from './types'

/**
 * Cuts a line wherever others cross it or end at it, give or take `tolerance`: lines that were once cut or extended there meet
 * to a few digits only. No piece is shorter than that.
 */
export const splitWhereMet = (line: Line, others: readonly Line[], tolerance: number): Line[] =>
  others
    .flatMap((other) => crossings(line, other, tolerance))
    .reduce((parts, { position }) => parts.flatMap((part) => splitNear(part, position, tolerance)), [line])

/** Cuts a line at a place on it, or at the vertex that is meant by it. At either end, and beside the line, nothing changes. */
export function splitNear(line: Line, at: Position, tolerance: number): Line[] {
  const { position, away } = nearestOnLine(line, at)
  if (away > tolerance) return [line]
  return splitLine(line, line.find((vertex) => separation(vertex, position) <= tolerance) ?? position)
}
