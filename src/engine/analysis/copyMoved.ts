import { copyTables, type Move } from '../data/copyTables'
import { DataError } from '../data/DataError'
import { isRaster } from '../data/raster/describeRaster'
import type { Table } from '../data/Table'
import type { SideJob } from '../worker/sideJobs'

/** How many shapes are moved between two reports. */
const toldEvery = 1000

/** Copies a dataset with its shapes taken elsewhere. */
export function copyMoved({ from, into, tell }: SideJob<unknown>, table: Table, goal: Move): string[] {
  if (!table.geometry || isRaster(table)) throw new DataError('WrongKind', `${table.name} holds no shapes`)
  const count = from.count(table)
  let done = 0
  const onShape = () => {
    if (++done % toldEvery === 0) tell(done / count)
  }
  return copyTables(from, [table.name], into, { ...goal, onShape })
}
