/*
 * Shifts x and y of a geometry; height and further numbers stay.
 */
import { mapPositions } from './mapPositions'
import type { Geometry, Position } from './types'

export function move(geometry: Geometry, [dx, dy]: Position): Geometry {
  return mapPositions(geometry, ([x, y, ...height]) => [x + dx, y + dy, ...height])
}
