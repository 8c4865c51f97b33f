import { type AppState, appState } from '@/platform/appState'
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { freeName } from '@/platform/files/freeName'
import { cleanPath, isInside, lastName } from '@/platform/files/path'
import { type Http, type HttpErrorCode, http as network } from '@/platform/http'
import { createQueue } from '@/platform/queue'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { documentFromXml, documentToXml } from '../document/documentXml'
import { newMap } from '../document/newMap'
import type { MapDocument } from '../document/types'
import { namesOf } from '../geometry/crs'
import { askService, mapsOfService } from '../mapServices/mapsOfService'
import { filesOfDatasource } from '../media/filesOfData'
import { followMedia, type MediaNames } from '../media/takeMedia'
import type { Session } from '../session'
import { documentOf, mapPlace } from '../session/place'
import { appendMap } from '../workspace/appendMap'
import { makeRoom, removeBelongings } from '../workspace/copyBelongings'
import { copyDatasource } from '../workspace/copyDatasource'
import { type DatasourceConnection, linkOf } from '../workspace/datasourceConnection'
import { exportPackage } from '../workspace/exportPackage'
import { importPackage } from '../workspace/importPackage'
import { isAmongMarks } from '../workspace/isAmongMarks'
import { isReachable } from '../workspace/isReachable'
import { LastPlace } from '../workspace/LastPlace'
import { MapDrafts } from '../workspace/MapDrafts'
import { MapShelf } from '../workspace/MapShelf'
import { missingInFiles, type TellMissing } from '../workspace/missingData'
import { openData } from '../workspace/openData'
import { fileDatasets, openDatasource } from '../workspace/openDatasource'
import { openSavedMap } from '../workspace/openSavedMap'
import { pictureMaps } from '../workspace/pictureMaps'
import { rememberMarks } from '../workspace/rememberMarks'
import { accountOf, users } from '../workspace/savedMap'
import { withoutEmptyMarks } from '../workspace/withoutEmptyMarks'
import type { Workspace } from '../workspace/workspaceFile'

interface WorkspaceInfo {
  /** Path of the workspace file. Its content says what it is, not the type that some callers add. */
  server: string
  mapName?: string
  /** The folder of the account that gets it; without one it's the account at work. */
  account?: string
  [more: string]: unknown
}

interface MapPrivacy {
  /** False: the map lies in the guest's folder, whoever is logged in. */
  IsPrivate?: boolean
}

/** Workspaces, maps and their files, and the datasources that a map is made of. */
export function createWorkspaceOperations(
  session: Session,
  files: FileService = deviceFiles,
  http: Http = network,
  app: Pick<AppState, 'onChange'> = appState,
  givenUp = browserKeyValueStore('givenUpChanges'),
  places = browserKeyValueStore('mapPlace'),
) {
  const shelf = new MapShelf(session, files)
  const drafts = new MapDrafts(session, files, app, givenUp)
  const lastPlace = new LastPlace(session, places)
  const queue = createQueue()
  session.events.on('dataChanged', (ref) => {
    const remembered = rememberMarks(session, files, ref)
    void queue(() => remembered)
  })

  /** Opening, saving and closing wait for each other, so that none sees half of another. */
  const inTurn =
    <A extends unknown[], R>(work: (...args: A) => R | Promise<R>) =>
    (...args: A): Promise<R> =>
      queue(() => work(...args))

  const exportMaps = async (
    names: string[],
    target: string,
    replace: boolean,
    extra: ExportExtra = {},
    before?: Workspace & { file: string },
  ) => {
    const maps = await shelf.contents(names, extra.IsPrivate)
    const pack = async ({ document, sidecar }: (typeof maps)[number]) => {
      const left = extra.notExport?.[document.name] ?? []
      const layers = document.layers.filter((_, index) => !left.includes(index))
      return {
        document: await withoutEmptyMarks(session.data, {
          ...document,
          name: given(document, extra),
          layers,
        }),
        sidecar,
        animations: `${session.account}/Data/Animation/${document.name}`,
      }
    }
    const chosen = await Promise.all(maps.map(pack))
    const mediaOf = (path: string) =>
      filesOfDatasource(session.data, path).catch((error: unknown) => {
        console.warn(`The photos of ${lastName(path)} don't come along: ${error}`)
        return []
      })
    const media = await exportPackage(files, chosen, cleanPath(target), replace, mediaOf, before)
    if (extra.tellMissing) {
      const missing = await Promise.all(chosen.map(({ document }) => missingInFiles(session.data, document)))
      extra.tellMissing(missing.flat(), media.length)
    }
    return true
  }

  /** What nobody has changed is as the workspace's own file says. */
  const saveWorkspace = async (target: string) => {
    const { workspace: file } = shelf
    if (!file) return exportMaps(shelf.names, target, true)
    const { maps, scenes } = await shelf.readWorkspace(file)
    const present = maps.filter(({ document }) => shelf.names.includes(document.name))
    return exportMaps(shelf.changed, target, true, {}, { maps: present, scenes, file })
  }

  const close = () => {
    session.replace(null)
    return true
  }

  return {
    openWorkspace: inTurn(async ({ server }: WorkspaceInfo) => {
      await shelf.openWorkspace(server)
      return true
    }),
    closeWorkspace: inTurn(() => {
      shelf.closeWorkspace()
      return true
    }),
    saveWorkspace: inTurn(() => {
      if (!shelf.workspace) throw new Error('No workspace is open')
      return saveWorkspace(shelf.workspace)
    }),
    saveWorkspaceWithInfo: inTurn(({ server }: WorkspaceInfo) => saveWorkspace(cleanPath(server))),
    workspaceIsModified: async () => session.modified && shelf.names.includes(session.document?.name ?? ''),

    /** What a workspace file holds, without opening it. */
    async getLocalWorkspaceInfo(path: string) {
      const { maps, scenes } = await shelf.readWorkspace(path)
      const links = maps.flatMap(({ document }) => document.datasources)
      return {
        maps: maps.map(({ document }) => document.name),
        scenes: [...scenes],
        datasources: [...new Map(links.map((link) => [link.server, link])).values()],
      }
    },
    getMapsByFile: async (path: string) =>
      (await shelf.readWorkspace(path)).maps.map(({ document }) => document.name),

    /** Answers the names that the imported maps have in the account, or with the guest when they aren't private. */
    importWorkspaceInfo: inTurn(
      ({ server, mapName, account }: WorkspaceInfo, _module?: string, isPrivate: boolean = true) => {
        const into = account ? cleanPath(account) : shelf.accountFor(isPrivate)
        const follow = async (path: string, names: MediaNames) => {
          await session.data.openDatasource(path)
          await followMedia(session.data, path, names).finally(() => session.data.closeDatasource(path))
        }
        const still = (came: string, present: string) =>
          isAmongMarks(session.data, came, present).catch((error: unknown) => {
            console.warn(`Nobody knows whether these are one's own marks: ${error}`)
            return false
          })
        return importPackage(files, cleanPath(server), into, mapName, follow, still)
      },
    ),
    /** Takes road networks into the account, beside its data. */
    copyNaviRuzFile: inTurn(async (paths: string[], account: string = session.account) => {
      const folder = `${cleanPath(account)}/Data/Datasource`
      for (const path of paths)
        await files.copy(cleanPath(path), `${folder}/${await files.freeName(folder, lastName(path))}`)
      return true
    }),
    /** Takes a data file into the account, unless it is there, and opens it. Answers what was added. */
    importDatasourceFile: inTurn(async (path: string, _kind = '') => {
      let server = cleanPath(path)
      if (!isInside(server, session.account)) {
        const folder = `${session.account}/Data/Datasource`
        const target = `${folder}/${await files.freeName(folder, lastName(server))}`
        await copyDatasource(files, server, target)
        server = target
      }
      const { alias } = linkOf({ server })
      await session.openDatasource(alias, server)
      return [{ alias, server, engineType: EngineType.PQB }]
    }),
    exportWorkspace: inTurn(
      (maps: string[] = [], target: string = '', replace: boolean = false, extra: ExportExtra = {}) =>
        exportMaps(maps, target, replace, extra),
    ),
    exportWorkspaceByMap: inTurn(
      (name: string, target: string = '', { IsPrivate, tellMissing }: ExportExtra = {}) =>
        exportMaps([name], target, true, { IsPrivate, tellMissing }),
    ),
    /** Pictures of maps, for those who look at what is shared without this application. */
    async pictureMaps(names: string[], folder: string, extra: ExportExtra = {}) {
      const maps = await queue(() => shelf.contents(names, extra.IsPrivate))
      await pictureMaps(
        session,
        files,
        maps.map(({ document }) => ({ ...document, name: given(document, extra) })),
        cleanPath(folder),
      )
      return true
    },

    getMaps: async () => shelf.names.map((name) => ({ name })),
    /** False when there is no saved map of this name. */
    openMapName: inTurn((name: string, { IsPrivate }: MapPrivacy = {}) => shelf.find(name, IsPrivate)),
    openMapByName: inTurn((name: string, _flag = false, _extra: unknown = null) => shelf.show(name)),
    openMapByIndex: inTurn((index: number, _flag = false, _extra: unknown = null) => {
      const name = shelf.names[index]
      return name === undefined ? false : shelf.show(name)
    }),
    closeMap: inTurn(close),
    closeMapControl: inTurn(close),
    /** Takes a map off the list; its file stays. −1 is the one that was closed last, or still is open. */
    removeMapByIndex: inTurn((index: number) => {
      if (index === -1 && session.document) close()
      const name = index === -1 ? shelf.lastShown : shelf.names[index]
      return name !== undefined && shelf.remove(name)
    }),
    removeMapByName: inTurn((name: string) => {
      if (session.document?.name === name) close()
      return shelf.remove(name)
    }),
    addMap: inTurn(async (name: string, { IsPrivate }: MapPrivacy = {}) => {
      const [{ document }] = await shelf.contents([name], IsPrivate)
      shelf.missing = await appendMap(session, document)
      return true
    }),

    /** Without a name the open map's file is written anew. False when another map has the name. */
    saveMap: inTurn((name: string = '', _first = true, _second = true) =>
      name.trim() ? shelf.saveAs(name) : shelf.saveInPlace(),
    ),
    saveAsMap: inTurn((name: string = '') => shelf.saveAs(name)),
    /** Answers the name that the map got: another one when a map has the wanted one. */
    saveMapName: inTurn(
      (
        name: string = '',
        _module: string = '',
        addition: object = {},
        isNew: boolean = false,
        _first = false,
        _second = true,
      ) => shelf.save(name, addition, isNew),
    ),

    getMapInfo: async () => ({ name: session.document?.name ?? '', missing: [...shelf.missing] }),
    getMapName: async () => session.document?.name ?? '',
    getMapIndex: async (name: string) => shelf.names.indexOf(name),
    isModified: async () => session.modified,
    mapIsModified: async () => session.modified,
    isAnyMapOpened: async () => session.document !== null,
    getMapDatasourcesAlias: async () => documentOf(session).datasources.map(({ alias }) => alias),

    /** For a new map that is about to get symbols of its own: what a deleted one of its name has left gives way. */
    makeRoomForMap: inTurn(async (name: string) => {
      await makeRoom(files, session.account, '', name)
      return true
    }),
    /**
     * From now on, changes that nobody saved outlive the page, and so does the place that the map shows. A module without a
     * name keeps none. `mapName` is what an open map without a file is called from now on.
     */
    async keepMapChanges(module: string, mapName: string = ''): Promise<boolean> {
      if (mapName && session.document && !session.mapPath)
        session.change((document) => ({ ...document, name: mapName }), { silent: true })
      drafts.keepFor(module)
      if (module) await lastPlace.takeUp()
      return true
    },
    /** Says that the map closes without a word of its user about its changes, and answers whether there are any. */
    leaveMapChanges: () => drafts.leave(),
    /** Changes that a dead page left behind, of the open map and of maps without a file: taken up again, or dropped. */
    getUnfinishedMaps: () => drafts.unfinished(),
    resumeMap: inTurn(async (id: string) => {
      shelf.missing = await drafts.resume(id)
      return true
    }),
    async discardMapChanges(id: string): Promise<boolean> {
      await drafts.discard(id)
      return true
    },

    /**
     * For a map whose file has gone: its symbols and animations go, too, and a later one of its name begins without
     * what was remembered of it. While it is open, it goes on as one that was never saved.
     */
    forgetDeletedMap: inTurn(async (path: string) => {
      const file = cleanPath(path)
      if (session.mapPath === file) session.markSaved('', newMap())
      else if (!(await files.exists(file)))
        await removeBelongings(files, accountOf(file), lastName(file).replace(/\.xml$/i, ''))
      await drafts.forget(file)
      await lastPlace.forget(file)
      return true
    }),

    mapToXml: async () => {
      const document = { ...documentOf(session), view: mapPlace(session) }
      return documentToXml(document, session.account)
    },
    /** A text from `mapToXml` brings the map back as it was then. Without a text nothing changes. */
    mapFromXml: inTurn(async (text?: string) => {
      if (!text) return false
      const document = documentFromXml(text, session.account, session.datasources)
      if (!session.document) {
        shelf.missing = await openSavedMap(session, document, '')
        return true
      }
      const { document: ready, missing } = await openData(session, document)
      shelf.missing = missing
      session.restore(ready)
      return true
    }),
    saveMapToXML: async (path: string) => {
      const document = { ...documentOf(session), view: mapPlace(session) }
      await files.write(path, documentToXml(document, session.account))
      return true
    },
    openMapFromXML: inTurn(async (path: string) => {
      const file = cleanPath(path)
      const account = isInside(file, users) ? accountOf(file) : session.account
      const document = documentFromXml(await files.readText(file), account)
      shelf.missing = await openSavedMap(session, document, '')
      return true
    }),

    openDatasourceWithIndex: inTurn(
      async (connection: DatasourceConnection, index: number = -1, onTop = true, _second = true) => {
        await openDatasource(session, http, connection, index, onTop ? 'top' : 'bottom')
        return true
      },
    ),
    openDatasourceWithName: inTurn(
      async (connection: DatasourceConnection, dataset: string = '', onTop = true, _second = true) => {
        await openDatasource(session, http, connection, dataset, onTop ? 'top' : 'bottom')
        return true
      },
    ),
    /** Whether the source can be used now: the file is there, or the service can be reached. */
    async isDatasourceOpen(connection: DatasourceConnection) {
      const link = linkOf(connection)
      if (link.engineType === EngineType.PQB) return files.exists(link.server)
      const [map] = await mapsOfService(link, http).catch(() => [])
      return map !== undefined && isReachable(link, map)
    },
    /** What a source holds, by the numbers that open it; where it can't be opened, `code` may say why. */
    async getDatasourceInfo(connection: DatasourceConnection): Promise<DatasourceContents> {
      const link = linkOf(connection)
      const list = async () => {
        if (link.engineType === EngineType.PQB) return fileDatasets(session, link.server)
        return (await askService(link, http)).map(({ name }) => ({ name, type: DatasetType.IMAGE }))
      }
      try {
        const datasets = await list()
        const datasetArr = datasets.map(({ name, type }, index) => ({
          datasetName: name,
          datasetType: type,
          index,
        }))
        return { isCanOpen: true, datasetArr }
      } catch (error) {
        const { message = String(error), code } = error as {
          message?: string
          code?: DatasourceContents['code']
        }
        console.warn(`${link.alias} can't be opened: ${message}`)
        return { isCanOpen: false, datasetArr: [], ...(code && { code }) }
      }
    },
    isAvilableAlias: async (alias: string) =>
      freeName(alias, [...session.datasources.keys(), ...session.onlineSources.keys()]),
    getZOVName: async (path: string) =>
      (await fileDatasets(session, path)).map(({ name, type, crs }) => ({
        datasetName: name,
        datasetType: type,
        ...namesOf(crs),
      })),
    addDatasetToMap: inTurn(
      async ({ datasetName, ...connection }: DatasourceConnection & { datasetName: string }) => {
        await openDatasource(session, http, connection, datasetName, 'top')
        return true
      },
    ),
  }
}

interface DatasourceContents {
  isCanOpen: boolean
  datasetArr: { datasetName: string; datasetType: number; index: number }[]
  /** "nothing": no map of the service can be shown. */
  code?: HttpErrorCode | 'nothing'
}

interface ExportExtra extends MapPrivacy {
  /** By map name: places of layers that stay behind, counted from the top. */
  notExport?: Record<string, number[]>
  /** By map name: what a map is called where it goes. */
  names?: Record<string, string>
  tellMissing?: TellMissing
}

const given = ({ name }: MapDocument, { names }: ExportExtra) => names?.[name] ?? name
