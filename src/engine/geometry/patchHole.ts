import { pointInRegion } from './pointInRegion'
import { piecesOf, type Region, regionOf } from './region'
import type { Position } from './types'

/** The region without the hole at this position: it covers that place too. Elsewhere nothing changes. */
export function patchHole(region: Region, at: Position): Region {
  const isOpen = (ring: Position[]) => !pointInRegion(at, { type: 'Polygon', coordinates: [ring] })
  const pieces = piecesOf(region).map(([outer, ...holes]) => [outer, ...holes.filter(isOpen)])
  return regionOf(pieces)!
}
