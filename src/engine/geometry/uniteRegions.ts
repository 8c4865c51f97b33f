import { geos } from './geos'
import { piecesOf, type Region, regionOf } from './region'

/** Everything that two regions cover, as one region. Where they touch along an edge, the edge is gone. */
export async function uniteRegions(a: Region, b: Region): Promise<Region> {
  return regionOf((await geos()).union(piecesOf(a), piecesOf(b))) ?? a
}
