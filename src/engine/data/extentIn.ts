import { worldFor, worldWidth } from '../geometry/aroundEarth'
import { isPlaced, transformer } from '../geometry/crs'
import type { CoordinateSystem } from '../geometry/types'
import type { DataFile } from './DataFile'
import type { Table } from './Table'
import type { Extent } from './viewAround'
import { movedBounds } from './viewBlock'

/** How far a dataset reaches in the numbers of a system, and where the world ends there. */
export function extentIn(crs: CoordinateSystem, file: DataFile, table: Table): Extent {
  const own = file.reach(table) ?? { left: 0, bottom: 0, right: 0, top: 0 }
  const reach = movedBounds(own, transformer(table.crs, crs))
  return { reach, world: isPlaced(table.crs) ? worldFor(reach, worldWidth(crs)) : Infinity }
}
