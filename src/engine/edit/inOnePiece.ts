import { betweenEdges, nearTo, seenFrom, worldWidth } from '../geometry/aroundEarth'
import { linesOf } from '../geometry/lines'
import type { Geometry } from '../geometry/types'
import type { Touched } from './objectAt'
import type { Change } from './PendingEdit'

/**
 * Lets a tool work on an object that may lie across the edge of the world as if there were none: the object is in one
 * piece, and what fingers say of it lies beside it. What comes out is stored between the edges again.
 */
export async function inOnePiece(
  subject: Touched,
  work: (subject: Touched) => Promise<Change[]> | Change[],
): Promise<Change[]> {
  const { layer, feature } = subject
  const world = worldWidth(layer.crs)
  const x = feature.geometry && linesOf(feature.geometry)[0]?.[0]?.[0]
  if (world === Infinity || typeof x !== 'number') return work(subject)
  const whole = { ...feature, geometry: seenFrom(feature.geometry!, x, world) }
  const beside = {
    ...layer,
    toData: (position: number[]) => nearTo(layer.toData(position), x, world),
    fromMap: (geometry: Geometry) => seenFrom(layer.fromMap(geometry), x, world),
  }
  const changes = await work({ layer: beside, feature: whole })
  return changes.map((change) => ({
    ...change,
    layer,
    before: change.before === whole ? feature : change.before,
    after: change.after?.geometry
      ? { ...change.after, geometry: betweenEdges(change.after.geometry, world) }
      : change.after,
  }))
}
