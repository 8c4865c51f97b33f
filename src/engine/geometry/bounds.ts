/*
 * Finds upright boxes, around all positions of a geometry or about a single one.
 */
import { linesOf } from './lines'
import type { Bounds, Geometry, Position } from './types'

export function boundsOf(geometry: Geometry): Bounds {
  // These limits give way to the first position; without any, `left` stays Infinity and `right`
  // -Infinity.
  let [left, bottom, right, top] = [Infinity, Infinity, -Infinity, -Infinity]
  for (const line of linesOf(geometry))
    for (const [x, y] of line) {
      left = Math.min(left, x)
      right = Math.max(right, x)
      bottom = Math.min(bottom, y)
      top = Math.max(top, y)
    }
  return { left, bottom, right, top }
}

/** The square around a position, `reach` to every side. */
export function boundsAround([x, y]: Position, reach: number): Bounds {
  return { left: x - reach, bottom: y - reach, right: x + reach, top: y + reach }
}
