import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import { fileNames } from './mediaFields'

type Data = Remote<DataService>

/** The photos and films that the objects of a dataset name. */
export async function filesOfDataset(data: Data, ref: DatasetRef): Promise<string[]> {
  const fields = await data.fields(ref)
  if (!fields.some(({ name }) => name === 'MediaFilePaths')) return []
  const { texts = [] } = await data.column(ref, 'MediaFilePaths')
  return texts.flatMap(fileNames)
}

/** The same for a whole file, which may be closed. */
export async function filesOfDatasource(data: Data, path: string): Promise<string[]> {
  const { datasets } = await data.openDatasource(path, true)
  try {
    const names: string[] = []
    for (const { name } of datasets) names.push(...(await filesOfDataset(data, { path, dataset: name })))
    return [...new Set(names)]
  } finally {
    await data.closeDatasource(path)
  }
}
