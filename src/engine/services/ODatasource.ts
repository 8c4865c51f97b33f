/*
 * Lets callers open, close, create, copy, delete and describe datasources and the datasets in
 * them. The session holds the table from alias to file path, while the data underneath is
 * addressed by path, so calls first turn what they get into a path. Calls with an alias mostly use
 * pathOf, which leaves the datasource open in the session; calls with a connection or a file
 * mostly use within, which opens it for one piece of work. The exchange operations added at the
 * end are handed the same two helpers.
 */
import { files } from '@/platform/files/files'
import { cleanPath } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import type { FieldKind } from '../codes/FieldType'
import { DataError } from '../data/DataError'
import type { DatasetInfo, Field } from '../data/types'
import { allLayers } from '../document/layerTree'
import { onlineMaps } from '../document/onlineMaps'
import { renameAliasesInUse } from '../document/renameAliases'
import { sameSystem, webMercator, wgs84 } from '../geometry/crs'
import { describeSystem, type SystemFacts } from '../geometry/systems/describeSystem'
import { Systems } from '../geometry/systems/Systems'
import type { Bounds } from '../geometry/types'
import { droppedFilesOf } from '../media/DroppedFiles'
import { removeNetworksOf } from '../roads/networkFiles'
import { weightField } from '../roads/weightField'
import type { Session } from '../session'
import { importMapCache } from '../workspace/importMapCache'
import { namesOnMaps } from '../workspace/namesOnMaps'
import { removeDataset } from '../workspace/removeDataset'
import { mapsShowing } from '../workspace/usesOfData'
import { createExchangeOperations } from './exchange'
import { createGeoJsonOperations } from './geoJsonExchange'
import { createMediaExchange } from './mediaExchange'

/** How callers name a datasource: by the alias of an open one, by its file, or both. */
export interface Connection {
  alias?: string
  /**
   * Path of the file. It wins over the alias in fileOf and within when both are given.
   */
  server?: string
  /**
   * When it is missing, getDatasetsByDatasource takes the type from the open map's datasource of
   * the same alias, and PQB failing that.
   */
  engineType?: number
  description?: string
}

/**
 * One dataset in a list. datasourceName is the alias that was asked for, or the bare file name
 * when there was none.
 */
export interface DatasetEntry {
  datasetName: string
  datasetType: DatasetKind
  datasourceName: string
  description: string
}

/** A dataset with what pages tell about its coordinate system. */
export interface PlacedDatasetEntry extends DatasetEntry {
  coordParams: SystemFacts
}

export interface WorkspaceDatasource {
  alias: string
  engineType: number
  data: PlacedDatasetEntry[]
}

export interface FieldEntry {
  name: string
  caption: string
  type: FieldKind
  length: number
  defaultValue: Field['defaultValue']
  isRequired: boolean
  isSystemField: boolean
}

export function createODatasource(session: Session) {
  const { data } = session

  // Without a server the alias becomes a file in the account's own folder: "Roads" gives
  // <account>/Data/Datasource/Roads.pqb if fileNameOf leaves the name as it is. A server gets no
  // folder or ending added.
  const fileOf = ({ alias = '', server }: Connection) =>
    server ? cleanPath(server) : `${session.account}/Data/Datasource/${fileNameOf(alias)}.pqb`

  /** Path of the workspace's datasource of this alias, which is opened when it isn't yet. */
  const pathOf = async (alias: string): Promise<string> => {
    await session.openDatasource(alias)
    // Set only once the opening above has been awaited, since the session knows the paths of open
    // aliases.
    return session.path(alias)!
  }

  /** Lends a datasource that may be open or not, and leaves it as it was. */
  const within = async <T>(connection: Connection, work: (path: string) => Promise<T>): Promise<T> => {
    const known = connection.alias === undefined ? undefined : session.path(connection.alias)
    // An open alias leads to the file it was opened from, which need not lie in the default
    // folder. The default path is only for an alias that isn't open.
    const path = connection.server || !known ? fileOf(connection) : known
    // Paired with the close below, even if the session has this file open already. Leaving such a
    // file open relies on openings of the same path being counted. It stands before the try, so an
    // opening that fails isn't closed.
    await data.openDatasource(path)
    try {
      return await work(path)
    } finally {
      await data.closeDatasource(path)
    }
  }

  const entriesOf = async (path: string, alias: string) =>
    (await data.datasource(path)).datasets.map((dataset) => datasetEntry(dataset, alias))

  const create = async (connection: Connection) => {
    // Nothing is entered in the session here; the new datasource gets an open alias only through a
    // later call.
    await data.createDatasource(fileOf(connection), connection.description)
    return true
  }

  /** A datasource whose data the open map shows stays open. */
  const close = async (alias: string): Promise<boolean> => {
    // Layers inside groups count too. The groups themselves have no data, and without an open map
    // nothing is in use.
    const used = allLayers(session.document?.layers ?? []).some(
      ({ layer }) => layer.kind !== 'group' && layer.alias === alias,
    )
    // False has two meanings, still shown or not open, and callers can't tell them apart.
    if (used || !session.path(alias)) return false
    await session.closeDatasource(alias)
    return true
  }

  /** Smaller copies and value ranges are made in one go. False: the dataset is no picture or grid. */
  const prepareRaster = async (alias: string, dataset: string): Promise<boolean> => {
    const ref = { path: await pathOf(alias), dataset }
    if (!(await data.dataset(ref)).raster) return false
    await data.prepareRaster(ref)
    // Comes after the preparation has finished, so that whoever reads the dataset again finds the
    // new copies and ranges.
    session.dataChanged(ref.path, dataset)
    return true
  }

  return {
    createDatasource: create,
    createDatasourceFile: create,

    async openDatasource(connection: Connection): Promise<boolean> {
      const path = fileOf(connection)
      // An empty alias counts as missing, so the file name serves: "Data/Roads.pqb" opens as
      // "Roads".
      await session.openDatasource(connection.alias || aliasOf(path), path)
      return true
    },

    async renameDatasource(alias: string, newAlias: string): Promise<boolean> {
      const path = session.path(alias)
      if (!path) throw new DataError('NotFound', `No datasource is open as "${alias}"`)
      // The file is opened under the new alias first, then the layers are switched over, and the
      // old alias is closed last. In any other order layers would for a while name an alias that
      // isn't open.
      await session.openDatasource(newAlias, path, alias)
      if (session.document)
        session.change((document) => renameAliasesInUse(document, new Map([[alias, newAlias]])), {
          silent: true,
        })
      await session.closeDatasource(alias)
      return true
    },

    async closeDatasourceByIndex(index: number): Promise<boolean> {
      // Counts in the order in which getDatasources lists the open files. An index beyond them,
      // such as that of an online source, gives false.
      const alias = [...session.datasources.keys()][index]
      return alias === undefined ? false : close(alias)
    },

    /** The empty alias stands for those of the map that was closed; what the user opened otherwise stays. */
    async closeDatasourceByAlias(alias: string): Promise<boolean> {
      if (alias) return close(alias)
      // Goes past the check in close: layers aren't looked at, and the answer is true in any case.
      await session.closeDatasource('')
      return true
    },

    /** Also takes the path of a companion file, which goes with its datasource and may be gone already. */
    async deleteDatasource(path: string): Promise<boolean> {
      const file = cleanPath(path)
      if (/\.pqd$/i.test(file)) {
        await files.remove(file)
        return true
      }
      // Several aliases may stand for one file, so each entry is compared. The loop runs over a
      // copy because closing changes the session's table.
      for (const [alias, open] of [...session.datasources]) if (open === file) await close(alias)
      await droppedFilesOf(session).noteDatasource(file)
      await data.deleteDatasource(file)
      await removeNetworksOf({ path: file }, session.account, files)
      return true
    },

    async createDataset(alias: string, name: string, type: DatasetKind): Promise<boolean> {
      // A new dataset starts in WGS 84; callers have no say in it.
      await data.createDataset(await pathOf(alias), { name, type, crs: wgs84 })
      return true
    },

    async deleteDataset(alias: string, name: string): Promise<boolean> {
      await removeDataset(session, files, { path: await pathOf(alias), dataset: name })
      return true
    },

    /** The maps of the account that would miss one of these datasets, by name. */
    async getMapsShowing(alias: string, names: string[]): Promise<string[]> {
      return mapsShowing(session, files, await pathOf(alias), names)
    },

    /** Rejects when there is no such datasource: whoever looks for a free name would never find one. */
    async isAvailableDatasetName(alias: string, name: string): Promise<boolean> {
      const { datasets } = await data.datasource(await pathOf(alias))
      // Case doesn't count: "roads" is taken when there is a "Roads".
      return !datasets.some((dataset) => dataset.name.toLowerCase() === name.toLowerCase())
    },

    /** The datasource is named by its file or by its alias. */
    async removeDatasetByName(datasource: string, name: string): Promise<boolean> {
      // The slash decides: "Data/Roads.pqb" is a file, "Roads" an alias.
      const connection = datasource.includes('/') ? { server: datasource } : { alias: datasource }
      await within(connection, (path) => removeDataset(session, files, { path, dataset: name }))
      return true
    },

    async copyDataset(from: string, to: string, names: string[]): Promise<boolean> {
      // The target is closed first and the source last, also when copying fails.
      await within({ server: from }, (source) =>
        within({ server: to }, (target) => data.copyDatasets(source, names, target)),
      )
      return true
    },

    /** The workspace's open files, and the online sources of the open map. */
    async getDatasources(): Promise<Required<Omit<Connection, 'description'>>[]> {
      const open = [...session.datasources].map(([alias, server]) => ({
        alias,
        server,
        engineType: EngineType.PQB,
      }))
      // Sources of the map whose alias is already open are left out, so they aren't listed twice.
      const online = session.document?.datasources.filter(({ alias }) => !session.path(alias)) ?? []
      return [...open, ...online.map(({ alias, server, engineType }) => ({ alias, server, engineType }))]
    },

    /** With `open` the datasource stays open under its alias, by which later calls name it. */
    async getDatasetsByDatasource(connection: Connection, open = false): Promise<{ list: DatasetEntry[] }> {
      const alias = connection.alias || aliasOf(connection.server ?? '')
      // This opening belongs to the session and outlasts the one that within makes and ends below.
      if (open && connection.server) await session.openDatasource(alias, cleanPath(connection.server))
      const link = session.document?.datasources.find((each) => each.alias === alias)
      const kind = connection.engineType ?? link?.engineType ?? EngineType.PQB
      // Other engines have no file to open, so they give an empty list rather than an error.
      if (kind !== EngineType.PQB) return { list: [] }
      return { list: await within(connection, (path) => entriesOf(path, alias)) }
    },

    getNamesOnMaps: (server: string) => namesOnMaps(session, files, cleanPath(server)),

    async getDatasetsByExternalDatasource(connection: Connection): Promise<DatasetEntry[]> {
      // Unlike getDatasetsByDatasource this doesn't ask for the engine type, and it answers the
      // bare list.
      const alias = connection.alias || aliasOf(connection.server ?? '')
      return within(connection, (path) => entriesOf(path, alias))
    },

    /** The workspace's open files, and the online maps that the open map shows. */
    async getDatasetsByWorkspaceDatasource(): Promise<WorkspaceDatasource[]> {
      const systems = await Systems.open()
      // Within this method the name hides the imported file service.
      const files = [...session.datasources].map(async ([alias, path]) => ({
        ...{ alias, engineType: EngineType.PQB },
        data: (await data.datasource(path)).datasets.map((dataset) => ({
          ...datasetEntry(dataset, alias),
          coordParams: describeSystem(dataset.crs, systems.ofCode(dataset.crs.code ?? 0)),
        })),
      }))
      // Online maps are all described in web Mercator, so one description serves for each of their
      // rows.
      const coordParams = describeSystem(webMercator, systems.ofCode(webMercator.code!))
      const online = onlineMaps(session.document).map(({ link: { alias, engineType }, datasets }) => ({
        ...{ alias, engineType },
        data: datasets.map((name) => ({
          ...datasetEntry({ name, type: DatasetType.WMS, description: '' }, alias),
          coordParams,
        })),
      }))
      // Keeps the order, open files before online maps. One datasource that can't be read makes
      // the whole call fail.
      return [...(await Promise.all(files)), ...online]
    },

    async getFieldInfos(
      dataset: Connection & { datasetName: string },
      filter?: { typeFilter?: number[] } | null,
      _flag = true,
    ): Promise<FieldEntry[]> {
      const fields = await within(dataset, (path) => data.fields({ path, dataset: dataset.datasetName }))
      const types = filter?.typeFilter
      // A missing filter and an empty one both let every field through.
      return fields.filter(({ type }) => !types?.length || types.includes(type)).map(fieldEntry)
    },

    async getDatasetBounds(place: { datasource: string; dataset: string }): Promise<Bounds | undefined> {
      const { bounds } = await data.dataset({ path: await pathOf(place.datasource), dataset: place.dataset })
      // Callers get undefined, not null, for a dataset without bounds.
      return bounds ?? undefined
    },

    async isPrgCoordSysWGS1984(
      dataset: Connection & { datasetName: string; datasourceName?: string },
    ): Promise<boolean> {
      // Entries from the lists here carry datasourceName, while within looks at the alias only.
      // The alias wins if both are there.
      const connection = { ...dataset, alias: dataset.alias ?? dataset.datasourceName }
      const info = await within(connection, (path) => data.dataset({ path, dataset: dataset.datasetName }))
      return sameSystem(info.crs, wgs84)
    },

    buildPyramid: prepareRaster,
    updataStatistics: prepareRaster,

    importMapCache: (path: string, target: string) => importMapCache(files, path, target),

    ...createExchangeOperations(session, files, within),
    ...createGeoJsonOperations(session, files, pathOf),
    ...createMediaExchange(session, files, within),
  }
}

/**
 * "Data/Roads.PQB" gives "Roads". Without a slash the search answers −1, so the cut starts at 0
 * and keeps the whole name; an empty path stays empty.
 */
function aliasOf(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1).replace(/\.pqb$/i, '')
}

function datasetEntry(
  { name, type, description }: Pick<DatasetInfo, 'name' | 'type' | 'description'>,
  alias: string,
): DatasetEntry {
  return { datasetName: name, datasetType: type, datasourceName: alias, description }
}

export function fieldEntry(field: Field): FieldEntry {
  const { name, caption, type, length, defaultValue, required, system } = field
  // The weight field is told as an ordinary one even where the data marks it as a system field.
  const isSystemField = system && name !== weightField
  return { name, caption, type, length, defaultValue, isRequired: required, isSystemField }
}
