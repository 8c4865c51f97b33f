import { worldWidth } from '../geometry/aroundEarth'
import { isPlaced, transformer } from '../geometry/crs'
import type { CoordinateSystem } from '../geometry/types'
import type { DataFile } from './DataFile'
import type { Table } from './Table'
import type { Extent } from './viewAround'
import { movedBounds } from './viewBlock'

/** How far a dataset reaches in the numbers of a system, and where the world ends there. */
export function extentIn(crs: CoordinateSystem, file: DataFile, table: Table): Extent {
  const reach = file.reach(table) ?? { left: 0, bottom: 0, right: 0, top: 0 }
  return {
    reach: movedBounds(reach, transformer(table.crs, crs)),
    world: isPlaced(table.crs) ? worldWidth(crs) : Infinity,
  }
}
