import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, ViewBlock } from '../data/types'
import type { Bounds, CoordinateSystem } from '../geometry/types'

/** How data come into the coordinate system of a map. */
export interface Placing {
  crs: CoordinateSystem
  /** Layers of other coordinate systems come to their place; else their numbers are taken as they are. */
  projects: boolean
}

/** The objects of a dataset within the bounds, as a map places them. */
export async function askView(
  data: Remote<DataService>,
  ref: DatasetRef,
  { bounds, pixel, filter }: { bounds: Bounds; pixel: number; filter: string },
  { crs, projects }: Placing,
): Promise<ViewBlock> {
  const query = { bounds, crs, pixel, ...(filter && { filter }) }
  return data.view(ref, projects ? query : { ...query, crs: (await data.dataset(ref)).crs })
}
