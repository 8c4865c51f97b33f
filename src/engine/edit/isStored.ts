import type { DataService, DatasetRef } from '../data/types'
import { boundsOf } from '../geometry/bounds'
import type { Geometry } from '../geometry/types'

/** Of all that lies in one place, so many objects are looked at, the last stored first. */
const enough = 100

type Data = Pick<DataService, 'openDatasource' | 'closeDatasource' | 'dataset' | 'featuresIn'>

/** Whether a new object, whose writing was begun when the page died, did get into its dataset. */
export async function isStored(data: Data, ref: DatasetRef, shape: Geometry): Promise<boolean> {
  await data.openDatasource(ref.path)
  try {
    const { crs } = await data.dataset(ref)
    const there = await data.featuresIn(ref, boundsOf(shape), crs, enough)
    return there.some(({ geometry }) => JSON.stringify(geometry) === JSON.stringify(shape))
  } finally {
    await data.closeDatasource(ref.path)
  }
}
