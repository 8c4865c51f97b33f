import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, ViewBlock } from '../data/types'
import type { DatumTransformation } from '../document/types'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'

/** How data come into the coordinate system of a map. */
export interface Systems {
  crs: CoordinateSystem
  /** Layers of other coordinate systems come to their place; else their numbers are taken as they are. */
  projects: boolean
  transformation: DatumTransformation | null
}

/** The objects of a dataset within the bounds, as a map places them. */
export async function askView(
  data: Remote<DataService>,
  ref: DatasetRef,
  { bounds, pixel, filter }: { bounds: Bounds; pixel: number; filter: string },
  { crs, projects, transformation }: Systems,
): Promise<ViewBlock> {
  const query = { bounds, crs, pixel, ...(filter && { filter }) }
  if (projects && !transformation) return data.view(ref, query)
  const own = (await data.dataset(ref)).crs
  if (!projects) return data.view(ref, { ...query, crs: own })
  const forth = transformer(own, crs, transformation)
  const back = transformer(crs, own)
  if (!forth || !back) return data.view(ref, query)
  const there = carried(bounds, back)
  const share = (there.right - there.left) / (bounds.right - bounds.left)
  const block = await data.view(ref, { ...query, bounds: there, crs: own, pixel: pixel * share })
  for (let n = 0; n < block.coordinates.length; n += 2) {
    const [x, y] = forth([block.coordinates[n], block.coordinates[n + 1]])
    block.coordinates[n] = x
    block.coordinates[n + 1] = y
  }
  return block
}

/** Bounds in another system, with room for the few hundred metres that datums lie apart. */
function carried({ left, bottom, right, top }: Bounds, way: (position: Position) => Position): Bounds {
  const corners = [0, 0.5, 1].flatMap((across) =>
    [0, 0.5, 1].map((up) => way([left + (right - left) * across, bottom + (top - bottom) * up])),
  )
  const xs = corners.map(([x]) => x)
  const ys = corners.map(([, y]) => y)
  const box = { left: Math.min(...xs), right: Math.max(...xs), bottom: Math.min(...ys), top: Math.max(...ys) }
  const room = Math.max(box.right - box.left, box.top - box.bottom) * 0.1
  return { left: box.left - room, right: box.right + room, bottom: box.bottom - room, top: box.top + room }
}
