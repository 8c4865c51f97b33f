import { geos } from './geos'
import { piecesOf, type Region, regionOf } from './region'

/**
 * Cuts a hole into a region. A hole lies inside: whatever of the drawn shape would cut through the edge of the
 * region changes nothing, so it answers the region itself.
 */
export async function drawHole(region: Region, hole: Region): Promise<Region> {
  const engine = await geos()
  const pieces = piecesOf(region)
  const outside = engine.difference(
    piecesOf(hole),
    pieces.map(([outer]) => [outer]),
  )
  if (outside.length > 0) return region
  const left = engine.difference(pieces, piecesOf(hole))
  return left.length === pieces.length ? regionOf(left)! : region
}
