import { DatasetType } from '../codes/DatasetType'
import { TransformationMode } from '../codes/TransformationMode'
import { DataError } from '../data/DataError'
import { isRaster } from '../data/raster/describeRaster'
import { type Registration, wayBy } from '../registration/Registration'
import type { SideJob } from '../worker/sideJobs'
import { copyMoved } from './copyMoved'
import { moveCells, type Resampling } from './moveCells'

interface RegisterOrder {
  registration: Registration
  /** Of the result. */
  name: string
  /** Of pictures and grids. */
  resampling?: Resampling
}

/** What leaves upright shapes upright: symbols and texts of their own would no longer fit otherwise. */
const upright: number[] = [TransformationMode.OFFSET, TransformationMode.RECTANGLE]

/** Takes a dataset to where control points say it belongs, all of it or nothing. */
export async function registerDataset(job: SideJob<RegisterOrder>): Promise<string[]> {
  const { from, names, order } = job
  const { registration, name, resampling } = order
  const table = from.table(names[0])
  const isUpright = upright.includes(registration.mode)
  if (table.kind === DatasetType.CAD && !isUpright)
    throw new DataError('WrongKind', `${table.name} can only be moved, or fitted into a rectangle`)
  const goal = { name, crs: registration.to, way: wayBy(registration, table.crs) }
  return isRaster(table)
    ? moveCells(job, table, { ...goal, isUpright, ...resampling })
    : copyMoved(job, table, goal)
}
