import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef, Feature } from './types'

/** All objects of a dataset, or those that meet a condition. */
export async function allFeatures(
  data: Remote<DataService>,
  ref: DatasetRef,
  filter?: string,
): Promise<Feature[]> {
  const { count } = await data.dataset(ref)
  const { rows } = await data.records(ref, { page: 0, size: count, filter })
  return data.features(
    ref,
    rows.map(([id]) => Number(id)),
  )
}
