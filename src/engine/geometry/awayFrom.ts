import { nearestOn } from './nearest'
import { pointInRegion } from './pointInRegion'
import { isRegion } from './region'
import type { Geometry, Position } from './types'

/** How far a position lies from a geometry; 0 on it or, for a region, inside. */
export function awayFrom(geometry: Geometry, at: Position): number {
  if (isRegion(geometry) && pointInRegion(at, geometry)) return 0
  return nearestOn(geometry, at).away
}
