import { partsAround, worldWidth } from '../geometry/aroundEarth'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { boundsIn } from './boundsIn'
import type { DataFile } from './DataFile'
import type { Table } from './Table'
import { movedBounds } from './viewBlock'

/**
 * Where a dataset has what lies in an area of another system. A national grid goes on where the data have the edge of the
 * world: then it is on both sides of that. Who asks in a system with such an edge asks for each side.
 */
export function areasIn(bounds: Bounds, crs: CoordinateSystem, file: DataFile, table: Table): Bounds[] {
  const way = transformer(crs, table.crs)
  const world = worldWidth(table.crs)
  const reach = way && worldWidth(crs) === Infinity && world < Infinity && file.reach(table)
  if (!reach) return [movedBounds(bounds, way)]
  const area = boundsIn(bounds, crs, table.crs)
  const parts = partsAround(area, reach, world).map((part) => part.bounds)
  return parts.length > 0 ? parts : [area]
}
