import { isGeographic, isPlaced, projectionIn } from './crs'
import type { CoordinateSystem } from './types'

/** In units of a system; where nobody knows them, they may be degrees. */
export function millimetre(crs: CoordinateSystem): number {
  if (!isPlaced(crs) || isGeographic(crs)) return 1e-8
  return 0.001 / (projectionIn(crs.definition).to_meter ?? 1)
}
