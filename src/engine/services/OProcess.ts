import { files } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { isPlaced, transformer, wgs84 } from '../geometry/crs'
import { definitionIn } from '../geometry/systems/definitionIn'
import { describeSystem, type SystemFacts } from '../geometry/systems/describeSystem'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { openedDataset } from '../session/openedDataset'
import { createSideWork, type LongWorkOptions } from '../worker/sideWork'
import { followData } from '../workspace/systemSince'

export interface CoordSysItem {
  title: string
  /** The code of a system; text for one that has none. */
  value: number | string
  /** Where it is used. */
  area?: string
}

/** Metres, arc seconds and parts per million. */
export interface DatumTransformParams {
  /** With 3 the offsets alone count. */
  paraNumber: number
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
export function createOProcess(session: Session, sideWork = createSideWork(session.data, files)) {
  const { data } = session

  const refOf = (alias: string, dataset: string) => openedDataset(session, alias, dataset)

  const refuseTaken = async ({ path, dataset }: DatasetRef) => {
    const { datasets } = await data.datasource(path)
    if (datasets.some(({ name }) => name.toLowerCase() === dataset.toLowerCase()))
      throw new DataError('Exists', `There is a dataset ${dataset} already`)
  }

  /** A system without a code is told by its definition, as some dataset has it, or by the text of a file. */
  const systemOf = async (value: number | string): Promise<CoordinateSystem> => {
    const found =
      (await copied(value)) ?? (await Systems.open()).ofText(Number(value) ? `EPSG:${value}` : String(value))
    if (!found) throw new Error(`There is no coordinate system "${value}"`)
    return found
  }
  const copied = async (definition: number | string): Promise<CoordinateSystem | undefined> => {
    if (!definition || Number(definition)) return undefined
    const open = await Promise.all([...session.datasources.values()].map((path) => data.datasource(path)))
    return open.flatMap(({ datasets }) => datasets).find(({ crs }) => crs.definition === definition)?.crs
  }
  const listed = async (isGeographic: boolean, words: string): Promise<CoordSysItem[]> =>
    (await Systems.open())
      .search(words)
      .filter(({ definition }) => definition.startsWith('+proj=longlat') === isGeographic)
      .map(({ name, code, area }) => ({ title: name, value: code!, area }))

  return {
    /** Those in whose name, code or area all words are found; without words all of them. */
    getGeoCoordSysTypes: (words = '') => listed(true, words),
    getPrjCoordSysTypes: (words = '') => listed(false, words),

    /** What the content of a ".prj" or ".xml" file says; false when that is no coordinate system. */
    async getCoordSysFromText(text: string): Promise<SystemFacts | false> {
      const systems = await Systems.open()
      const definition = definitionIn(text)
      const found = systems.ofText(definition)
      if (!found) return false
      const facts = describeSystem(found, systems.ofCode(found.code ?? 0))
      return found.code ? facts : { ...facts, priCoordSysType: definition }
    },

    /**
     * Whether a dataset lies far from the area that a system is made for: where it is converted to that system, or else
     * where its numbers would lie in it.
     */
    async isFarFromCoordSys(
      alias: string,
      dataset: string,
      value: number | string,
      isConverted = false,
    ): Promise<boolean> {
      const { bounds, crs } = await data.dataset(await refOf(alias, dataset))
      const system = await systemOf(value)
      const from = isConverted ? crs : system
      if (!bounds || !isPlaced(from)) return false
      const place = movedBounds(bounds, transformer(from, wgs84))
      return (await Systems.open()).isFar(place, system)
    },

    /** All of it is converted, or nothing; a name that is taken stays with its dataset. */
    async convertDataset(order: ConvertDatasetParams, options: LongWorkOptions = {}): Promise<boolean> {
      const { datasourceName, datasetName, transMothodId: method, transMothodParameter: given } = order
      const from = await refOf(datasourceName, datasetName)
      const offsets = [given.offsetX, given.offsetY, given.offsetZ]
      const others = [given.rotationX, given.rotationY, given.rotationZ, given.ratitionDifference]
      const parameters = given.paraNumber === 3 ? offsets : [...offsets, ...others]
      const crs = { ...(await systemOf(order.coordSysType)), transformation: { method, parameters } }
      const into = order.saveAs
        ? await refOf(order.outputDatasourceName ?? datasourceName, order.outputDatasetName ?? '')
        : undefined
      if (into) await refuseTaken(into)
      const revision = await data.revision(from)
      await sideWork({
        ...{ ...options, job: 'project', inputs: [from], order: { crs, name: into?.dataset ?? datasetName } },
        async takeHome(made, datasets) {
          await data.openDatasource(made)
          try {
            if (!into) return await data.takeShapes(from, { path: made, dataset: datasets[0]! }, revision)
            await refuseTaken(into)
            await data.copyDatasets(made, datasets, into.path)
          } finally {
            await data.closeDatasource(made)
          }
        },
      })
      // Steps that were taken before would write objects back to where they lay.
      if (!into) session.history.clear()
      const changed = into ?? from
      session.dataChanged(changed.path, changed.dataset)
      return true
    },

    async getAvailableDatasetNameByDatasource(alias: string, name: string): Promise<string> {
      await session.openDatasource(alias)
      const { datasets } = await data.datasource(session.path(alias)!)
      return freeName(
        name,
        datasets.map((dataset) => dataset.name),
      )
    },

    /** Says in which system the data have been all along: they don't move in it. */
    async setPrjCoordSys(alias: string, dataset: string, code: number | string): Promise<boolean> {
      const ref = await refOf(alias, dataset)
      await data.setSystem(ref, await systemOf(code))
      await followData(session)
      session.dataChanged(ref.path, dataset)
      return true
    },

    /** Whether anybody knows where on the earth a dataset lies. */
    async hasPrjCoordSys(alias: string, dataset: string): Promise<boolean> {
      return isPlaced((await data.dataset(await refOf(alias, dataset))).crs)
    },
  }
}
