import { linesOf, withLines } from './lines'
import type { Geometry } from './types'

/** The same geometry run through the other way round. */
export function reverse(geometry: Geometry): Geometry {
  return withLines(
    geometry,
    linesOf(geometry).map((line) => line.toReversed()),
  )
}
