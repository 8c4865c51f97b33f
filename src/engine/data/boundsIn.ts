import { nearTo, worldWidth } from '../geometry/aroundEarth'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { movedBounds } from './viewBlock'

/**
 * The box that holds an area in another system. Across the edge of the world places go on: an area from 170° to 190° is no
 * ring around the earth.
 */
export function boundsIn(bounds: Bounds, from: CoordinateSystem, to: CoordinateSystem): Bounds {
  const way = transformer(from, to)
  if (!way) return bounds
  const [world, there] = [from, to].map(worldWidth)
  if (there === Infinity) return movedBounds(bounds, way)
  const [middle] = way([(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2])
  return movedBounds(bounds, (position) => {
    if (world === Infinity) return nearTo(way(position), middle, there)
    const [x, y] = position
    const turns = Math.round(x / world)
    const [across, up] = way([x - turns * world, y])
    return [across + there * turns, up]
  })
}
