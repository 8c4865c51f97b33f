import { copyTables } from '../data/copyTables'
import { DataError } from '../data/DataError'
import { isRaster } from '../data/raster/describeRaster'
import type { CoordinateSystem } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'

interface ProjectOrder {
  /** It may say by what way data of other datums come there. */
  crs: CoordinateSystem
  /** Of the result. */
  name: string
}

/** How many shapes are moved between two reports. */
const toldEvery = 1000

/** Takes a dataset with shapes to another coordinate system, all of it or nothing. */
export async function projectDataset({
  from,
  names: [given = ''],
  into,
  order: { crs, name },
  tell,
}: SideJob<ProjectOrder>): Promise<string[]> {
  const table = from.table(given)
  if (!table.geometry || isRaster(table)) throw new DataError('WrongKind', `${given} holds no shapes`)
  const count = from.count(table)
  let done = 0
  const onShape = () => {
    if (++done % toldEvery === 0) tell(done / count)
  }
  return copyTables(from, [given], into, { name, crs, onShape })
}
