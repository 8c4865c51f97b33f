import { isClosed, linesOf, withLines } from './lines'
import type { VertexPlace } from './nearest'
import type { Geometry, Position } from './types'

/** Puts a vertex elsewhere. The first and last vertex of a ring are one and move together. */
export function moveVertex(geometry: Geometry, { line, vertex }: VertexPlace, to: Position): Geometry {
  return withLines(
    geometry,
    linesOf(geometry).map((positions, n) => {
      if (n !== line) return positions
      const last = positions.length - 1
      const moved = positions.with(vertex, to)
      return isClosed(positions) && vertex % last === 0 ? moved.with(0, to).with(last, to) : moved
    }),
  )
}
