import { betweenEdges, seenFrom, worldWidth } from '../geometry/aroundEarth'
import { boundsOf } from '../geometry/bounds'
import { geos } from '../geometry/geos'
import { isRegion, piecesOf, type Region, regionOf } from '../geometry/region'
import type { Geometry } from '../geometry/types'
import type { Change } from './PendingEdit'

/**
 * The shape with rings that don't cross themselves; the very same one when there is nothing to put right, null for a
 * region that was pressed flat. Across the edge of the `world` it counts as one piece.
 */
export async function soundShape(geometry: Geometry, world = Infinity): Promise<Geometry | null> {
  if (!isRegion(geometry)) return geometry
  const pieces = piecesOf(seenFrom(geometry, boundsOf(geometry).right, world) as Region)
  // Better a shape that needs repair than none.
  const sound = await geos()
    .then((engine) => engine.repair(pieces))
    .catch(() => pieces)
  if (sound === pieces) return geometry
  const region = regionOf(sound)
  return region && betweenEdges(region, world)
}

/** Whether a region's edge crosses itself, so that it would be stored in another shape than it was drawn. */
export async function isCrossed(geometry: Geometry): Promise<boolean> {
  const sound = await soundShape(geometry)
  return sound !== null && sound !== geometry
}

/**
 * Rings that cross themselves are put right before anybody else has to read them. A stored object that was
 * pressed flat keeps that shape, a new one has none.
 */
export async function withSoundShape(change: Change): Promise<Change> {
  const { before, after } = change
  if (!after?.geometry) return change
  const geometry = await soundShape(after.geometry, worldWidth(change.layer.crs))
  if (geometry === after.geometry || (!geometry && before)) return change
  return { ...change, after: { ...after, geometry } }
}
