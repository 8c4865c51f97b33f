import type { Position } from '../geometry/types'
import { metresPerDegree } from './metresPerDegree'

/** Tells how many metres positions lie east and north of a place. On no earth they are metres already. */
export function metresAround([x, y]: Position, isOnEarth = true): (position: Position) => Position {
  const [across, up] = isOnEarth ? metresPerDegree(y) : [1, 1]
  return (position) => [(position[0] - x) * across, (position[1] - y) * up]
}
