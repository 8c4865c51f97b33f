import type { CoordinateSystem } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { copyMoved } from './copyMoved'

interface ProjectOrder {
  /** It may say by what way data of other datums come there. */
  crs: CoordinateSystem
  /** Of the result. */
  name: string
}

/** Takes a dataset with shapes to another coordinate system, all of it or nothing. */
export const projectDataset = async (job: SideJob<ProjectOrder>): Promise<string[]> =>
  copyMoved(job, job.from.table(job.names[0]), job.order)
