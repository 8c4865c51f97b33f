import { geos } from '../geometry/geos'
import { isRegion, piecesOf, regionOf } from '../geometry/region'
import type { Change } from './PendingEdit'

/**
 * Rings that cross themselves are put right before anybody else has to read them. A stored object that was
 * pressed flat keeps that shape, a new one has none.
 */
export async function withSoundShape(change: Change): Promise<Change> {
  const { before, after } = change
  if (!after?.geometry || !isRegion(after.geometry)) return change
  const pieces = piecesOf(after.geometry)
  // Better a stored shape that needs repair than none.
  const sound = await geos()
    .then((engine) => engine.repair(pieces))
    .catch(() => pieces)
  if (sound === pieces || (sound.length === 0 && before)) return change
  return { ...change, after: { ...after, geometry: regionOf(sound) } }
}
