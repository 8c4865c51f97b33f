import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import { worldWidth } from '../geometry/aroundEarth'
import type { Bounds, CoordinateSystem } from '../geometry/types'

export interface DataArea {
  bounds: Bounds
  crs: CoordinateSystem
}

/** Where the objects of a dataset lie; null when it has none. */
export async function dataArea(data: Remote<DataService>, ref: DatasetRef): Promise<DataArea | null> {
  const { bounds, crs, raster } = await data.dataset(ref)
  if (!bounds) return null
  const world = worldWidth(crs)
  if (raster || !(bounds.right - bounds.left > world / 2)) return { bounds, crs }
  // Islands on both sides of the edge of the world lie close together, and not in a ring around all the rest.
  let across = { ...bounds, left: 0, right: world }
  for (const _ of ['roughly', 'truly']) {
    const pixel = (across.right - across.left) / 2048
    const { coordinates } = await data.view(ref, { bounds: across, crs, pixel })
    let [left, right] = [Infinity, -Infinity]
    for (let at = 0; at < coordinates.length; at += 2) {
      left = Math.min(left, coordinates[at])
      right = Math.max(right, coordinates[at])
    }
    if (!(right - left < world / 2)) return { bounds, crs }
    across = { ...bounds, left: left - pixel, right: right + pixel }
  }
  return { bounds: across, crs }
}
