import { linesOf } from './lines'
import type { Geometry, Line, Position } from './types'

export interface PlaceOnLine {
  position: Position
  /** How far `position` lies from the place that was asked for. */
  away: number
  /** The position lies on the segment from vertex `after` to the next one. */
  after: number
  /** Way along the line to the position, and the whole length of the line. */
  distance: number
  length: number
}

/** Where a line comes nearest to a place. */
export function nearestOnLine(line: Line, at: Position): PlaceOnLine {
  let best = { position: line[0], away: separation(line[0], at), after: 0, distance: 0 }
  let length = 0
  for (let i = 0; i + 1 < line.length; i++) {
    const [a, b] = [line[i], line[i + 1]]
    const segment = separation(a, b)
    const position = nearestOnSegment(a, b, at)
    const away = separation(position, at)
    if (away < best.away) best = { position, away, after: i, distance: length + separation(a, position) }
    length += segment
  }
  return { ...best, length }
}

function nearestOnSegment(a: Position, b: Position, at: Position): Position {
  const [dx, dy] = [b[0] - a[0], b[1] - a[1]]
  const share = ((at[0] - a[0]) * dx + (at[1] - a[1]) * dy) / (dx * dx + dy * dy)
  if (!(share > 0)) return a
  if (share >= 1) return b
  const position = [a[0] + share * dx, a[1] + share * dy]
  if (a.length > 2 && b.length > 2) position.push(a[2] + share * (b[2] - a[2]))
  return position
}

/** A vertex: the n-th line of `linesOf`, and its place there. */
export interface VertexPlace {
  line: number
  vertex: number
}

export function nearestVertex(geometry: Geometry, at: Position): VertexPlace & { away: number } {
  let best = { line: 0, vertex: 0, away: Number.POSITIVE_INFINITY }
  linesOf(geometry).forEach((positions, line) => {
    positions.forEach((position, vertex) => {
      const away = separation(position, at)
      if (away < best.away) best = { line, vertex, away }
    })
  })
  return best
}

/** Where the lines or rings of a geometry come nearest to a place, and on which of them. */
export function nearestOn(geometry: Geometry, at: Position): PlaceOnLine & { line: number } {
  const places = linesOf(geometry).map((line, n) => ({ ...nearestOnLine(line, at), line: n }))
  return places.reduce((best, place) => (place.away < best.away ? place : best))
}

export function separation(a: Position, b: Position): number {
  return Math.hypot(a[0] - b[0], a[1] - b[1])
}
