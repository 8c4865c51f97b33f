import { isClosed, linesOf, withLines } from './lines'
import type { VertexPlace } from './nearest'
import { isRegion } from './region'
import type { Geometry } from './types'

/**
 * Takes a vertex out. A ring keeps three corners and a line two ends: when one is at its least, nothing
 * changes and the answer is the geometry itself.
 */
export function deleteVertex(geometry: Geometry, { line, vertex }: VertexPlace): Geometry {
  const lines = linesOf(geometry)
  const positions = lines[line]
  const least = isRegion(geometry) ? 4 : 2
  if (positions.length <= least) return geometry
  return withLines(
    geometry,
    lines.map((each, n) => (n === line ? without(each, vertex) : each)),
  )
}

function without(positions: number[][], vertex: number): number[][] {
  const last = positions.length - 1
  if (!isClosed(positions) || vertex % last !== 0) return positions.toSpliced(vertex, 1)
  const open = positions.slice(1, last)
  return [...open, open[0]]
}
