import { OAnalyst } from '@/bridge/EngineBridge'
import { getDatasetInfoFromTolvik, store } from '@/store'

/** The datasets of the GIS server in use, in its own order. */
export async function serverDatasets(): Promise<string[]> {
  const { ip, port } = store.getState().online.tolvikData
  const { datasetCount = 0, datasetNames = [] } = (await OAnalyst.getOnlineAnalysisData(ip, port)) ?? {}
  return datasetCount > 0 ? datasetNames : []
}

/** The fields of such a dataset, without those that are the system's own. */
export async function serverFields(dataset: string): Promise<string[]> {
  const { ip, port } = store.getState().online.tolvikData
  const info = await store.dispatch(getDatasetInfoFromTolvik({ ip, port, dataset }))
  const { fieldNames = [] } = (info ?? {}) as { fieldNames?: string[] }
  return fieldNames.filter((name) => !/^ov/i.test(name))
}
