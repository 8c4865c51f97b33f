import { freeName } from '@/platform/files/freeName'
import { isPlaced } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import type { LongWorkOptions } from '../worker/sideWork'

export interface CoordSysItem {
  title: string
  value: number
}

/** Metres, arc seconds and parts per million. */
export interface DatumTransformParams {
  offsetX: number
  offsetY: number
  offsetZ: number
  rotationX: number
  rotationY: number
  rotationZ: number
  ratitionDifference: number
}

export interface ConvertDatasetParams {
  datasourceName: string
  datasetName: string
  transMothodId: number
  transMothodParameter: DatumTransformParams
  /** 1: the result becomes a new dataset, 0: it takes the place of the old one. */
  saveAs: number
  outputDatasourceName?: string
  outputDatasetName?: string
  /** The code of a system; text for one that has none. */
  coordSysType: number | string
}

/** The catalogue of coordinate systems, and the work that gives datasets another one. */
export function createOProcess(session: Session) {
  const { data } = session

  const pathOf = async (alias: string): Promise<string> => {
    await session.openDatasource(alias)
    return session.path(alias)!
  }
  const refOf = async (alias: string, dataset: string) => ({ path: await pathOf(alias), dataset })

  const systemOf = async (value: number | string): Promise<CoordinateSystem> => {
    const found = (await Systems.open()).ofText(Number(value) ? `EPSG:${value}` : String(value))
    if (!found) throw new Error(`There is no coordinate system "${value}"`)
    return found
  }
  const listed = async (isGeographic: boolean): Promise<CoordSysItem[]> =>
    (await Systems.open())
      .search('')
      .filter(({ definition }) => definition.startsWith('+proj=longlat') === isGeographic)
      .map(({ name, code }) => ({ title: name, value: code! }))

  return {
    getGeoCoordSysTypes: () => listed(true),
    getPrjCoordSysTypes: () => listed(false),

    /** All of it is converted, or nothing; a name that is taken stays with its dataset. */
    async convertDataset(
      order: ConvertDatasetParams,
      { onProgress }: Pick<LongWorkOptions, 'onProgress'> = {},
    ): Promise<boolean> {
      const { datasourceName, datasetName, transMothodId: method, transMothodParameter: given } = order
      const from = await refOf(datasourceName, datasetName)
      const parameters = [
        ...[given.offsetX, given.offsetY, given.offsetZ],
        ...[given.rotationX, given.rotationY, given.rotationZ, given.ratitionDifference],
      ]
      const crs = { ...(await systemOf(order.coordSysType)), transformation: { method, parameters } }
      const into = order.saveAs
        ? await refOf(order.outputDatasourceName ?? datasourceName, order.outputDatasetName ?? '')
        : undefined
      await data.project(from, crs, into, onProgress)
      // Steps that were taken before would write objects back to where they lay.
      if (!into) session.history.clear()
      const changed = into ?? from
      session.dataChanged(changed.path, changed.dataset)
      return true
    },

    async getAvailableDatasetNameByDatasource(alias: string, name: string): Promise<string> {
      const { datasets } = await data.datasource(await pathOf(alias))
      return freeName(
        name,
        datasets.map((dataset) => dataset.name),
      )
    },

    /** Says in which system the data have been all along: they don't move in it. */
    async setPrjCoordSys(alias: string, dataset: string, code: number | string): Promise<boolean> {
      const ref = await refOf(alias, dataset)
      await data.setSystem(ref, await systemOf(code))
      session.dataChanged(ref.path, dataset)
      return true
    },

    /** Whether anybody knows where on the earth a dataset lies. */
    async hasPrjCoordSys(alias: string, dataset: string): Promise<boolean> {
      return isPlaced((await data.dataset(await refOf(alias, dataset))).crs)
    },
  }
}
