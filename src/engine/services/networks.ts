import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, isInside, lastName } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DatasourceInfo } from '../data/types'
import { isBuilding, isInside as isInsideBuilding } from '../roads/building'
import { covers, datasourceName, type NetworkFile, networkPath, networksOf } from '../roads/networkFiles'
import { roadName } from '../roads/roadName'
import type { DeviceSession } from '../session'
import { openedDataset } from '../session/openedDataset'
import { createSideWork, intoDatasource, type LongWorkOptions } from '../worker/sideWork'
import { createAccountDatasources } from '../workspace/accountDatasources'
import type { RoadDataset } from './roadCollecting'

/** A building with floors, or a road network: what ways can be looked for in. */
export interface NavigationData {
  /** No two have the same. */
  name: string
  isIndoor: boolean
  datasourceName: string
  /** The network dataset that shows it on a map; empty for a building. */
  datasetName: string
  /** Of the file with the network, without its ending; empty for a building. */
  modelFileName: string
}

export interface LineDatasets {
  title: string
  /** Its datasets are listed below it. */
  visible: boolean
  data: RoadDataset[]
}

/** A network that is to be built. */
export interface NetworkPlan {
  sourceDatasourceName: string
  sourceDatasetName: string
  /** The field with the names of the roads, where it isn't "RoadName". */
  sourceDatasetFiled?: string
  /** Gets the dataset that shows the network. */
  datasourceName: string
  /** Path of the file with the network. */
  filePath: string
}

interface Point {
  x: number
  y: number
}

const lines: number[] = [DatasetType.LINE, DatasetType.LineZ, DatasetType.LINE3D]
/** Datasources with marks, which are no roads, by how their names begin. */
const marks = /^Label_/

/** Road networks and buildings: which there are, which of them know a place, and how one is built. */
export function createNetworkOperations(
  session: DeviceSession,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  const { data } = session
  const datasources = createAccountDatasources(session, files)
  const buildings = async () => (await datasources()).filter(([, info]) => isBuilding(info))
  const ofBuilding = ([alias]: [string, unknown]): NavigationData => ({
    ...{ name: alias, isIndoor: true, datasourceName: alias, datasetName: '', modelFileName: '' },
  })
  const isIn = async ({ path }: DatasourceInfo, { x, y }: Point) => {
    await data.openDatasource(path)
    return isInsideBuilding(data, path, [x, y]).finally(() => data.closeDatasource(path))
  }
  /** A building may have the name of a network's file. */
  const ofNetwork =
    (taken: string[]) =>
    ({ name, about: { datasource = '', dataset = '' } }: NetworkFile): NavigationData => ({
      name: taken.includes(name) ? `${name}.onm` : name,
      ...{ isIndoor: false, datasourceName: datasource, datasetName: dataset, modelFileName: name },
    })

  return {
    /** Buildings first, then road networks. */
    async getAllNavData(): Promise<[NavigationDataList, NavigationDataList]> {
      const indoor = (await buildings()).map(ofBuilding)
      const names = indoor.map(({ name }) => name)
      const outdoor = (await networksOf(session.account, files)).map(ofNetwork(names))
      return [
        { title: 'datasource', data: indoor },
        { title: 'dataset', data: outdoor },
      ]
    },

    /** What knows a longitude and latitude: buildings, then road networks, the newest of them first. */
    async getPointBelongs(x: number, y: number): Promise<NavigationData[]> {
      const all = await buildings()
      const names = all.map(([alias]) => alias)
      const around = await Promise.all(all.map(([, info]) => isIn(info, { x, y })))
      const networks = await networksOf(session.account, files)
      return [
        ...all.filter((_, place) => around[place]).map(ofBuilding),
        ...networks
          .filter(({ about }) => covers(about, [x, y]))
          .sort((one, other) => other.written - one.written)
          .map(ofNetwork(names)),
      ]
    },

    async isIndoorPoint(x: number, y: number): Promise<boolean> {
      for (const [, info] of await buildings()) if (await isIn(info, { x, y })) return true
      return false
    },

    async isInBounds({ x, y }: Point, { modelFileName }: Pick<NavigationData, 'modelFileName'>) {
      const path = networkPath(session.account, modelFileName)
      const network = (await networksOf(session.account, files)).find((each) => each.path === path)
      return network !== undefined && covers(network.about, [x, y])
    },

    async getAllLineDatasets(): Promise<LineDatasets[]> {
      return (await datasources()).flatMap(([title, { datasets }]) => {
        const data = datasets
          .filter(({ type }) => lines.includes(type))
          .map(({ name }) => ({ datasetName: name, datasourceName: title }))
        return data.length && !marks.test(title) ? [{ title, visible: true, data }] : []
      })
    },

    async hasLineDataset(): Promise<boolean> {
      return (await datasources()).some(([, { datasets }]) =>
        datasets.some(({ type }) => lines.includes(type)),
      )
    },

    /** Names of the fields that each dataset has of its own. */
    queryFieldInfos: (datasets: RoadDataset[]): Promise<(RoadDataset & { fieldName: string[] })[]> =>
      Promise.all(
        datasets.map(async ({ datasetName, datasourceName }) => {
          const fields = await data.fields(await openedDataset(session, datasourceName, datasetName))
          const fieldName = fields.filter(({ system }) => !system).map(({ name }) => name)
          return { datasetName, datasourceName, fieldName }
        }),
      ),

    /** A new datasource of the account, which is open from then on. */
    async createNavDatasource(name: string): Promise<boolean> {
      const path = `${session.account}/Data/Datasource/${fileNameOf(name)}.pqb`
      await data.createDatasource(path)
      await session.openDatasource(name, path)
      return true
    },

    /** Makes lines a network: a file that ways are looked for in and a dataset that shows it, both or neither. */
    async buildOutdoorNetwork(plan: NetworkPlan, options: LongWorkOptions = {}): Promise<boolean> {
      const { sourceDatasetFiled: roadField = roadName, datasourceName: datasource } = plan
      const file = cleanPath(plan.filePath)
      if (!isInside(file, session.account)) throw new DataError('BadName', `${file} isn't the account's`)
      if (await files.exists(file)) throw new DataError('Exists', `${lastName(file)} is there already`)
      const source = await openedDataset(session, plan.sourceDatasourceName, plan.sourceDatasetName)
      const { path } = await openedDataset(session, datasource, '')
      const taken = (await data.datasource(path)).datasets.map(({ name }) => name)
      const dataset = freeName(lastName(file).replace(/\.onm$/i, ''), taken)
      return sideWork({
        ...{ ...options, job: 'network', inputs: [source] },
        order: { roadField, dataset: { datasource: datasourceName(path), dataset } },
        async takeHome(from, _, content) {
          await files.write(file, content!)
          await intoDatasource(data, from, path).catch(async (error) => {
            await files.remove(file)
            throw error
          })
          session.dataChanged(path, dataset)
          return true
        },
      })
    },
  }
}

interface NavigationDataList {
  title: string
  data: NavigationData[]
}
