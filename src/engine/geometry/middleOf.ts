import { boundsOf } from './bounds'
import { linesOf } from './lines'
import { nearestOn } from './nearest'
import { pointInRegion } from './pointInRegion'
import { isRegion } from './region'
import type { Geometry, Position } from './types'

/** A position on a geometry near its middle: where to look for it, or to write beside it. */
export function middleOf(geometry: Geometry): Position {
  const { left, bottom, right, top } = boundsOf(geometry)
  const center = [(left + right) / 2, (bottom + top) / 2]
  if (isRegion(geometry) && pointInRegion(center, geometry)) return center
  return linesOf(geometry).length > 0 ? nearestOn(geometry, center).position : center
}
