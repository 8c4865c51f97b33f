import type { Vector3 } from 'three'
import type { ArSession } from './types'

/** Gives the session another datum. Spots that were taken before stay where they are in the room. */
export function fixAnew(
  session: ArSession,
  datum: Parameters<ArSession['fix']>[0],
  spots: readonly Vector3[],
): Vector3[] {
  const { world } = session
  const inRoom = spots.map((spot) => world.localToWorld(spot.clone()))
  session.fix(datum)
  return inRoom.map((spot) => world.worldToLocal(spot))
}
