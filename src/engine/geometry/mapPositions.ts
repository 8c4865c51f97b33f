import { linesOf, withLines } from './lines'
import type { Geometry, Position } from './types'

/** The same geometry with every position changed: moved, or taken to another coordinate system. */
export function mapPositions(geometry: Geometry, change: (position: Position) => Position): Geometry {
  return withLines(
    geometry,
    linesOf(geometry).map((line) => line.map(change)),
  )
}
