import { geos } from './geos'
import { piecesOf, type Region, regionOf } from './region'

/** What is left of a region outside the eraser, as one region; null when nothing is left. */
export async function eraseRegion(region: Region, eraser: Region): Promise<Region | null> {
  return regionOf((await geos()).difference(piecesOf(region), piecesOf(eraser)))
}
