import { linesOf, withLines } from './lines'
import { nearestOn } from './nearest'
import type { Geometry, Position } from './types'

/** Puts a vertex into the edge nearest to it. */
export function addVertex(geometry: Geometry, at: Position): Geometry {
  const { line, after } = nearestOn(geometry, at)
  return withLines(
    geometry,
    linesOf(geometry).map((positions, n) => (n === line ? positions.toSpliced(after + 1, 0, at) : positions)),
  )
}
