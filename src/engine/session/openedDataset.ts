import type { DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'

/** Opens the datasource that a dataset lies in, if need be, and answers where the data side finds it. */
export async function openedDataset(
  session: Pick<DeviceSession, 'openDatasource' | 'path'>,
  alias: string,
  dataset: string,
): Promise<DatasetRef> {
  await session.openDatasource(alias)
  return { path: session.path(alias)!, dataset }
}
