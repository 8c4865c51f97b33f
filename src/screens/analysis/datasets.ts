/*
 * Lists what an analysis can read: the user's datasource files, the datasets inside one of them,
 * and those that visible layers of the open map show. The kind tests are built once from the
 * engine's type codes, and `getDataSets` takes such a test as its filter. The alias settled in
 * `getDataSources` ties the parts together, since `shownDatasets` finds the file of a layer by it.
 */
import { DatasetType, OMap } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { dataLayers } from '@/screens/layers/dataLayers'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { getLayers, store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { isMarks } from '../layers/manager/sections'
import { asChoice } from '../projection/asChoice'

/** A file datasource of the user, as a wheel shows it. */
export interface DatasourceItem {
  key: string
  /** The alias by which the engine knows it. */
  value: string
  name: string
  path: string
}

export type DatasetItem = ReturnType<
  typeof asChoice<{ datasetName: string; datasetType: number; datasourceName: string }>
>

/** A dataset that an analysis reads, or nothing yet. */
export interface Source {
  dataSource?: DatasourceItem
  dataSet?: DatasetItem
}

export type KindTest = (dataset: { datasetType: number }) => boolean

/**
 * Gives back a test that remembers its kinds: `isLines` refuses a CAD dataset, while `hasShapes`
 * lets it pass.
 */
const ofKind =
  (...kinds: number[]): KindTest =>
  ({ datasetType }) =>
    kinds.includes(datasetType)

const { POINT, PointZ, POINT3D, LINE, LineZ, LINE3D, REGION, RegionZ, REGION3D, CAD } = DatasetType
const [points, lines, regions] = [
  [POINT, PointZ, POINT3D],
  [LINE, LineZ, LINE3D],
  [REGION, RegionZ, REGION3D],
]
export const isPoints = ofKind(...points)
export const isLines = ofKind(...lines)
export const isRegions = ofKind(...regions)
/** Drawings have all kinds of shape. */
export const mayHavePoints = ofKind(...points, CAD)
export const mayHaveRegions = ofKind(...regions, CAD)
export const hasShapes = ofKind(...points, ...lines, ...regions, CAD)

export async function getDataSources(): Promise<DatasourceItem[]> {
  const { userName } = store.getState().user.currentUser
  const folder = accountFolder(userName) + ConstPath.RelativePath.Datasource
  const files = await FileTools.getPathListByFilter(folder, { extension: 'pqb', type: 'file' })
  const open = await OMap.getDatasources()
  return files.map(({ name, path }) => {
    // A file that the engine already has open keeps the alias given there, found by its path.
    // Otherwise the name without its last extension serves, so "roads.old.pqb" becomes
    // "roads.old".
    const alias = open.find(({ server }) => server === path)?.alias ?? name.replace(/\.[^.]+$/, '')
    return { key: datasourceTitle(alias), name, path, value: alias }
  })
}

/** The datasets of a datasource, which is open afterwards. */
export async function getDataSets(
  { value, path }: DatasourceItem,
  isWanted: KindTest,
): Promise<DatasetItem[]> {
  const { list } = await OMap.getDatasetsByDatasource({ alias: value, server: path }, true)
  return list.filter(isWanted).map(asChoice)
}

/** What the open map shows of the user's own data: first the current layer, then from the top down. */
export async function shownDatasets(): Promise<Required<Source>[]> {
  const [dataSources, layers] = await Promise.all([getDataSources(), store.dispatch(getLayers())])
  // Read only after the layers have been fetched, not before the wait.
  const { currentLayer } = store.getState().layers
  const isCurrent = ({ path }: { path: string }) => path === currentLayer.path
  const all = await dataLayers(layers, (layer) => layer.isVisible && !isMarks(layer))
  // Both halves keep the order of `all`, so only the current layer moves to the front. A layer
  // whose alias fits none of the user's files, or whose type is no number, yields an empty list
  // and so drops out.
  return [...all.filter(isCurrent), ...all.filter((layer) => !isCurrent(layer))].flatMap((layer) => {
    const dataSource = dataSources.find(({ value }) => value === layer.datasourceAlias)
    const { datasetName, type: datasetType, datasourceAlias: datasourceName } = layer
    if (!dataSource || typeof datasetType !== 'number') return []
    return [{ dataSource, dataSet: asChoice({ datasetName, datasetType, datasourceName }) }]
  })
}
