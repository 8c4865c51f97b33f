import {
  type Dataset,
  DatasetType,
  type DatasetVector,
  type Datasource,
  type LayerEntry,
  type Map as OpenMap,
  type Workspace,
} from '@/bridge/EngineBridge'
import { allLayers, withMembers } from './mapLayers'

export interface DatasetRow {
  key: string
  name: string
  type: number
  /** The place of its datasource. */
  section: number
  dataset: Dataset | DatasetVector
  datasource: Datasource
  /** Of the nodes of a network, which can't be without it. */
  network?: Dataset
}

export interface DatasourceSection {
  /** The alias. */
  key: string
  isShow: boolean
  index: number
  datasource: Datasource
  data: DatasetRow[]
}

/** The open datasources with all that they hold; the nodes of a network stand right below it. */
export async function readDatasources(workspace: Workspace): Promise<DatasourceSection[]> {
  const count = (await workspace.getDatasourcesCount()) ?? 0
  const sections: DatasourceSection[] = []
  for (let index = 0; index < count; index++) {
    const datasource = await workspace.getDatasource(index)
    if (!datasource) throw new Error(`Datasource ${index} can't be read`)
    const key = (await datasource.getAlias()) ?? ''
    sections.push({ key, isShow: true, index, datasource, data: await readDatasets(datasource, index) })
  }
  return sections
}

async function readDatasets(datasource: Datasource, section: number): Promise<DatasetRow[]> {
  const count = (await datasource.getDatasetCount()) ?? 0
  const rows: DatasetRow[] = []
  for (let index = 0; index < count; index++) {
    const dataset = await datasource.getDataset(index)
    if (!dataset) throw new Error(`Dataset ${index} can't be read`)
    const [name = '', type = -1] = [await dataset.getName(), await dataset.getType()]
    rows.push({ key: `${section}-${name}`, name, type, section, dataset, datasource })
    const nodes = type === DatasetType.Network && (await (await dataset.toDatasetVector())?.getChildDataset())
    if (!nodes) continue
    const [nodesName = '', nodesType = -1] = [await nodes.getName(), await nodes.getType()]
    const own = { key: `sub-${section}-${nodesName}`, name: nodesName, type: nodesType, dataset: nodes }
    rows.push({ ...own, section, datasource, network: dataset })
  }
  return rows
}

/** The objects of a dataset. The nodes of a network are no dataset apart, only these. */
export const vectorOf = async (dataset?: Dataset | DatasetVector): Promise<DatasetVector | undefined> =>
  dataset && 'toDatasetVector' in dataset ? dataset.toDatasetVector() : dataset

/** Tells which layers of a map show a dataset. Those of the same name in other datasources are others. */
export async function shownBy(
  map: OpenMap,
  given?: readonly LayerEntry[],
): Promise<(row: DatasetRow) => LayerEntry[]> {
  const shown: [LayerEntry, string | undefined][] = []
  for (const entry of given ? await withMembers(given) : await allLayers(map))
    shown.push([entry, (await entry.layer.getDataset())?._OVDatasetId])
  return ({ name, dataset, network }) => {
    const id = ((network ?? dataset) as Dataset)._OVDatasetId
    return shown.flatMap(([entry, shownId]) => (shownId === id && entry.datasetName === name ? [entry] : []))
  }
}

/** Closes a datasource. First all that shows its data leaves the map: the engine closes none that is in use. */
export async function closeDatasource(
  { key, datasource }: DatasourceSection,
  workspace: Workspace,
  map: OpenMap,
): Promise<boolean> {
  for (const { layer, name } of await allLayers(map)) {
    const shown = await (await layer.getDataset())?.getDatasource()
    if (shown?._OVDatasourceId === datasource._OVDatasourceId) await map.removeLayer(name)
  }
  return (await workspace.closeDatasource(key)) === true
}
