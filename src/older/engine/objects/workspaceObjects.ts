/*
 * Gives callers the workspace, its datasources and their datasets by id. Calls that change
 * something go through the services or the data service, and handles to what is gone are let go
 * afterwards. Aliases are turned into paths by the session, and the handles of datasources and
 * datasets are matched by path. The nodes of a network are hidden from counting, finding and
 * deleting, but still count as names that are taken. The path of the opened workspace file is the
 * only state kept here.
 */
import { DatasetType } from '@/engine/codes/DatasetType'
import { EngineType } from '@/engine/codes/EngineType'
import { DataError } from '@/engine/data/DataError'
import type { DatasetInfo } from '@/engine/data/types'
import { newMap } from '@/engine/document/newMap'
import { renameAliasesInUse } from '@/engine/document/renameAliases'
import { unknownSystem, wgs84 } from '@/engine/geometry/crs'
import { isLocalPlane } from '@/engine/geometry/localPlane'
import { nodesOf } from '@/engine/roads/networkNodes'
import { changeMapsWherePossible } from '@/engine/workspace/changeMaps'
import { openData } from '@/engine/workspace/openData'
import type { FileService } from '@/platform/files/files'
import { cleanPath, extension, isInside, lastName } from '@/platform/files/path'
import type { HeldDataset, HeldObjects } from './HeldObjects'
import type { Services } from './Services'

/** The workspace and its datasources. */
export function createWorkspaceObjects(held: HeldObjects, services: Services, files: FileService) {
  const { session } = held
  const { data } = session

  /** Without a file of its own the workspace is the account's data. */
  let file = ''

  // Checks the id as well, so callers of this need no check of their own. The order of this list
  // is what an index counts by.
  const aliases = (id: string): string[] => {
    held.check(id, 'workspace')
    return [...session.datasources.keys()]
  }
  const aliasAt = (id: string, index: number): string | undefined => aliases(id)[index]

  /** What users see as datasets of their own: the nodes of a network belong to it. */
  const datasetsOf = async (id: string): Promise<DatasetInfo[]> => {
    const { datasets } = await data.datasource(held.datasources.of(id).path)
    const networks = datasets.filter(({ type }) => type === DatasetType.Network)
    // Only nodes whose network is there are hidden; a dataset that merely has such a name is
    // listed.
    return datasets.filter(({ name }) => !networks.some((network) => nodesOf(network.name) === name))
  }
  const freeOf = async (id: string, wanted: string): Promise<string> => {
    const { datasets } = await data.datasource(held.datasources.of(id).path)
    const taken = new Set(datasets.map(({ name }) => name.toLowerCase()))
    let name = wanted
    // Upper and lower case don't tell names apart, and the number is put to the wanted name each
    // time: with "roads" and "Roads_1" there, "Roads" becomes "Roads_2".
    for (let number = 1; taken.has(name.toLowerCase()); number++) name = `${wanted}_${number}`
    return name
  }

  return {
    JSWorkspace: {
      createObj: async () => ({ workspaceId: held.the('workspace') }),
      open: async (id: string, server: string) => {
        held.check(id, 'workspace')
        const opened = await services.OMap.openWorkspace({ server })
        const { datasources } = await services.OMap.getLocalWorkspaceInfo(server)
        await openData(session, { ...newMap(''), datasources })
        // Set last, so a workspace that fails to open leaves the former path in place.
        file = cleanPath(server)
        return opened
      },
      saveWorkspace: async (id: string, server?: string) => {
        held.check(id, 'workspace')
        return server ? services.OMap.saveWorkspaceWithInfo({ server }) : services.OMap.saveWorkspace()
      },
      async closeWorkspace(id: string) {
        held.check(id, 'workspace')
        const closed = await services.OMap.closeWorkspace()
        // The path and the handles go only once the service has closed the workspace; if that
        // fails, both stay.
        file = ''
        held.workspaceClosed()
        return closed
      },
      async getConnectionInfo(id: string) {
        held.check(id, 'workspace')
        const Server = file || `${session.account}/Data/Datasource/Workspace.oxwu`
        return { ID: held.settings.hold({ Server }) }
      },
      getMaps: async (id: string): Promise<string[]> => {
        held.check(id, 'workspace')
        return (await services.OMap.getMaps()).map(({ name }) => name)
      },
      getDatasources: async (id: string) => aliases(id),
      getDatasourcesCount: async (id: string) => aliases(id).length,
      getDatasourceAlias: async (id: string, index: number) => aliasAt(id, index),
      /** By its place or its alias. */
      async getDatasource(id: string, which: number | string) {
        // An index is turned into an alias first, so both ways end in the same lookup. What isn't
        // found gives null, not an error.
        const path = session.path((typeof which === 'number' ? aliasAt(id, which) : which) ?? '')
        return path ? { datasourceId: held.datasource(path) } : null
      },
      /** False when the alias is taken. The account's maps go on showing the datasource. */
      async renameDatasource(id: string, alias: string, wanted: string) {
        const path = session.path(alias)
        const name = wanted.trim()
        // An unknown alias, a blank name and the alias it has already give false as well.
        if (!path || !name || aliases(id).includes(name)) return false
        await services.ODatasource.renameDatasource(alias, name)
        // A map is changed only if it links this very path under the old alias. One that already
        // uses the new name for another link is returned as it is, since two links would then
        // share an alias.
        await changeMapsWherePossible(session, files, (document) =>
          document.datasources.some((link) => link.alias === alias && link.server === path) &&
          !document.datasources.some((link) => link.alias === name)
            ? renameAliasesInUse(document, new Map([[alias, name]]))
            : document,
        )
        return true
      },
      /** False while the open map shows some of its data. */
      async closeDatasource(id: string, alias: string) {
        held.check(id, 'workspace')
        // Looked up before closing, while the alias still belongs to an open datasource; the
        // handles below are found by this path.
        const path = session.path(alias)
        if (!(await services.ODatasource.closeDatasourceByAlias(alias))) return false
        held.datasources.letGo((each) => each.path === path)
        held.datasets.letGo((each) => each.path === path)
        return true
      },
      /** A new file inside the account, which is opened. Nothing that is there is written over. */
      async createDatasource(id: string, server: string, engineType: number = EngineType.PQB) {
        held.check(id, 'workspace')
        // All checks below use the cleaned path, and all of them come before the file is made, so
        // a refused call leaves nothing behind.
        const path = cleanPath(server)
        if (engineType !== EngineType.PQB || extension(path) !== 'pqb')
          throw new DataError('WrongKind', 'New datasources are ".pqb" files')
        if (!isInside(path, session.account))
          throw new DataError('BadName', 'A datasource lies in the folder of its account')
        if (await files.exists(path)) throw new DataError('Exists', `${lastName(path)} is there already`)
        // The file name without its ending: "Roads.pqb" is opened as "Roads".
        const alias = lastName(path).slice(0, -'.pqb'.length)
        if (session.path(alias)) throw new DataError('Exists', `Another datasource is open as "${alias}"`)
        await data.createDatasource(path)
        await session.openDatasource(alias, path)
        return true
      },
    },

    JSDatasource: {
      getAlias: async (id: string) => held.openDatasource(id).alias,
      // An id that is no longer held gives false, as does one whose datasource has since been
      // closed.
      isOpened: async (id: string) =>
        held.datasources.has(id) && [...session.datasources.values()].includes(held.datasources.of(id).path),
      isReadOnly: async (id: string) => (await data.datasource(held.datasources.of(id).path)).readOnly,
      getDatasetCount: async (id: string) => (await datasetsOf(id)).length,
      /** By its place or its name. */
      async getDataset(id: string, which: number | string) {
        const { path } = held.datasources.of(id)
        const all = await datasetsOf(id)
        // Places count in the list without nodes, the same that getDatasetCount counts.
        const found = typeof which === 'number' ? all[which] : all.find(({ name }) => name === which)
        return found ? { datasetId: held.dataset({ path, dataset: found.name }) } : null
      },
      getAvailableDatasetName: freeOf,
      async createDatasetVector(id: string, info: string) {
        const { path } = held.datasources.of(id)
        const { name, type } = held.settings.of(info) as { name: string; type: DatasetInfo['type'] }
        // New datasets are in WGS 84, also when no map is open. Only a map in a local plane makes
        // their system unknown.
        const crs = session.document && isLocalPlane(session.document.crs) ? unknownSystem : wgs84
        await data.createDataset(path, { name, type, crs })
        return { datasetVectorId: held.dataset({ path, dataset: name }) }
      },
      /** A network takes its nodes along; they don't go alone. */
      async deleteDataset(id: string, name: string) {
        const { path, alias } = held.openDatasource(id)
        // Asks the list without nodes, so the nodes of a network are refused here when named
        // alone.
        if (!(await datasetsOf(id)).some((each) => each.name === name))
          throw new DataError('NotFound', `There is no dataset "${name}" that could be deleted`)
        const gone = [name, nodesOf(name)]
        // Read before anything is deleted: it tells whether this is a network and whether its
        // nodes exist, so missing ones are passed over.
        const { datasets } = await data.datasource(path)
        const isNetwork = datasets.some((each) => each.name === name && each.type === DatasetType.Network)
        for (const each of isNetwork ? gone : [name])
          if (datasets.some((dataset) => dataset.name === each))
            await services.ODatasource.deleteDataset(alias, each)
        const isGone = (each: HeldDataset) => each.path === path && gone.includes(each.dataset)
        // For a dataset other than a network, one that happens to have the name of its nodes keeps
        // its handles.
        held.datasets.letGo((each) => isGone(each) && (isNetwork || each.dataset === name))
        return true
      },
      async getConnectionInfo(id: string) {
        const { path: server, alias } = held.openDatasource(id)
        const engineType = EngineType.PQB
        return { datasourceConnectionInfoId: held.settings.hold({ server, alias, engineType }) }
      },
    },
  }
}
