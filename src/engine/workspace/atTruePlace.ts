import type { DatasetInfo } from '../data/types'
import type { Session } from '../session'
import { dataArea } from '../session/dataArea'
import { hasNoData } from './addLayer'

/** The dataset, with the place where its objects truly lie if the map begins with it: that is looked at then. */
export async function atTruePlace(
  session: Session,
  path: string,
  dataset: DatasetInfo,
): Promise<DatasetInfo> {
  if (session.document && !hasNoData(session.document)) return dataset
  const area = await dataArea(session.data, { path, dataset: dataset.name })
  return { ...dataset, bounds: area?.bounds ?? null }
}
