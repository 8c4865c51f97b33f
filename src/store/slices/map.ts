import { createAction, createReducer } from '@reduxjs/toolkit'
import { OMap, OScene, type TellMissing } from '@/bridge/EngineBridge'
import { type BaseMap, ConstOnline } from '@/constants/ConstOnline'
import { ConstPath } from '@/constants/ConstPath'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { files } from '@/platform/files/files'
import { lastName, parentFolder } from '@/platform/files/path'
import { safeName } from '@/platform/files/safeName'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { type MapSidecar, readMapSidecar } from '@/utils/mapSidecar'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import type { RootState } from '../models'
import type { Done, Operation } from '../Operation'
import { recentFirst } from '../recentFirst'

export interface WorkspaceConnection {
  /** Path of the workspace file. */
  server: string
  type?: number
  [more: string]: unknown
}

/** A saved map as lists show it. */
export interface MapRecord {
  name?: string
  title?: string
  path?: string
  module?: string
  [more: string]: unknown
}

/** The open map: what the engine tells of it and what stands in its sidecar. */
export interface CurrentMap extends Partial<MapSidecar> {
  name?: string
  /** Empty for a map that was never saved. */
  path?: string
  [more: string]: unknown
}

export interface MapState {
  /** Maps opened last, by user name and kind of map module, the newest first. */
  latestMap: Record<string, Record<string, CurrentMap[]>>
  maps: { name: string }[]
  /** Empty records stand for no map and no workspace. */
  currentMap: CurrentMap
  workspace: Partial<WorkspaceConnection>
  /** By user id; "default" for those who never changed theirs. */
  baseMaps: Record<string, BaseMap[]>
}

interface OpenedBy {
  userName: string
  moduleName: string
}

export const OPEN_WORKSPACE = createAction<Partial<WorkspaceConnection>>('OPEN_WORKSPACE')
export const GET_MAPS = createAction<MapState['maps']>('GET_MAPS')
/** With `extData` the map also enters that user's list of recent maps. */
export const SET_CURRENT_MAP = createAction<{ map: CurrentMap; extData?: OpenedBy }>('SET_CURRENT_MAP')
/** The map of this path has gone: no list names it any more, and while it is open it has no file. */
export const FORGET_MAP = createAction<string>('FORGET_MAP')
export const SET_BASEMAP = createAction<{ userId: string; baseMaps: BaseMap[] }>('SET_BASEMAP')

const { Baidu, Google, OSM, OrvaneCloud } = ConstOnline
const initial: MapState = {
  latestMap: {},
  maps: [],
  currentMap: {},
  workspace: {},
  baseMaps: { default: [Baidu, Google, OSM, OrvaneCloud] },
}

/** The open workspace and map, and the maps used before. */
export const map = createReducer(initial, (on) => {
  on.addCase(OPEN_WORKSPACE, (state, { payload }) => ({ ...state, workspace: payload }))
    .addCase(GET_MAPS, (state, { payload }) => ({ ...state, maps: payload }))
    .addCase(SET_CURRENT_MAP, (state, { payload: { map, extData } }) => ({
      ...state,
      currentMap: map,
      latestMap: extData && map.path ? withLatest(state.latestMap, map, extData) : state.latestMap,
    }))
    .addCase(FORGET_MAP, (state, { payload }) => ({
      ...state,
      currentMap: state.currentMap.path === payload ? { ...state.currentMap, path: '' } : state.currentMap,
      latestMap: withoutMap(state.latestMap, payload),
    }))
    .addCase(SET_BASEMAP, (state, { payload: { userId, baseMaps } }) => {
      const before = Object.hasOwn(state.baseMaps, userId) ? state.baseMaps[userId]! : []
      return {
        ...state,
        baseMaps: { ...state.baseMaps, [userId]: baseMaps.length > 0 ? baseMaps : before },
      }
    })
})

function withLatest(
  latest: MapState['latestMap'],
  map: CurrentMap,
  { userName, moduleName }: OpenedBy,
): MapState['latestMap'] {
  const own = Object.hasOwn(latest, userName) ? latest[userName]! : {}
  const maps = recentFirst(own[moduleName] ?? [], map, ({ path }) => path === map.path)
  return { ...latest, [userName]: { ...own, [moduleName]: maps } }
}

const eachOf = <Value, Next>(record: Record<string, Value>, next: (value: Value) => Next) =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [key, next(value)]))

const withoutMap = (latest: MapState['latestMap'], path: string): MapState['latestMap'] =>
  eachOf(latest, (modules) => eachOf(modules, (maps) => maps.filter((map) => map.path !== path)))

export const restoreMap = (kept: MapState): MapState => ({
  ...kept,
  maps: [],
  currentMap: {},
  workspace: {},
  baseMaps: kept.baseMaps ?? initial.baseMaps,
})

const userNameOf = ({ user }: RootState) => user.currentUser.userName || 'Customer'
const openedBy = (state: RootState): OpenedBy => ({
  userName: userNameOf(state),
  moduleName: GLOBAL.Type ?? '',
})

/** Whether an operation of the engine said yes. */
async function isDone(work: () => unknown): Promise<boolean> {
  try {
    return (await work()) === true
  } catch (error) {
    console.warn(error)
    return false
  }
}

type Answered<Answer> = (answer: Answer) => void

export const openWorkspace =
  (connection: WorkspaceConnection, done?: Answered<boolean>): Operation<boolean> =>
  async (dispatch) => {
    const info = { ...connection }
    const isOpen = await isDone(() => OMap.openWorkspace(info))
    dispatch(OPEN_WORKSPACE(isOpen ? info : {}))
    done?.(isOpen)
    return isOpen
  }

export const closeWorkspace =
  (done?: Answered<boolean>): Operation<boolean> =>
  async (dispatch) => {
    const isClosed = await isDone(() => OMap.closeWorkspace())
    dispatch(OPEN_WORKSPACE({}))
    done?.(isClosed)
    return isClosed
  }

/** Rejects when the engine can't read this saved map. The open one stays. */
export async function readMap({ name = '', path = '', module = '' }: MapRecord): Promise<void> {
  const options = { Module: module, IsPrivate: !path.includes(ConstPath.CustomerPath) }
  if (!(await OMap.openMapName(name, options))) throw new Error('the engine refused it')
}

/** Opens a saved map. False: it stays as it was. A record without a name or path opens nothing and answers nothing. */
export const openMap =
  (record: MapRecord, done?: Answered<CurrentMap | false>): Operation<CurrentMap | false | undefined> =>
  async (dispatch, getState) => {
    const name = record?.name || record?.title
    const path = record?.path
    if (!name || !path) return undefined
    const extData = openedBy(getState())

    try {
      const open = async () => {
        await readMap({ ...record, name })
        return OMap.openMap(name)
      }
      // Read beside the map: afterwards it would wait for the first picture.
      const [isOpen, sidecar] = await Promise.all([open(), readMapSidecar(path)])
      if (isOpen !== true) throw new Error('the engine refused it')
      const map: CurrentMap = { ...(await OMap.getMapInfo()), ...sidecar, path }
      await OMap.resetMapFixColorsModeValue(true)
      dispatch(SET_CURRENT_MAP({ map, extData }))
      done?.(map)
      return map
    } catch (error) {
      console.warn(`${name} can't be opened: ${error}`)
      done?.(false)
      return false
    }
  }

/** Whoever deletes a map, or finds it gone, says so: nothing of it comes back with a later map of its name. */
export const forgetDeletedMap =
  (path: string): Operation =>
  async (dispatch) => {
    dispatch(FORGET_MAP(path))
    await isDone(() => OMap.forgetDeletedMap(path))
  }

export interface SaveMapRequest {
  mapName: string
  nModule?: string
  /** Goes into the map's sidecar. */
  addition?: Record<string, unknown>
  /** Saves a copy; the open map stays the current one. */
  isNew?: boolean
  /** Only names a new map that has no file yet. */
  notSaveToXML?: boolean
}

/** Saves the open map and answers the name that it got. Nothing: it wasn't saved, and is open as before. */
export const saveMap =
  (request: SaveMapRequest, done?: Answered<string | false>): Operation<string | undefined> =>
  async (dispatch, getState) => {
    const extData = openedBy(getState())
    const before = getState().map.currentMap
    const saved = await savedMap(request, before, extData.userName)
    if (!saved) {
      done?.(false)
      return undefined
    }
    const map = saved.name === before.name ? { ...before, ...saved } : saved
    if (!request.isNew) dispatch(SET_CURRENT_MAP({ map, extData }))
    done?.(saved.name)
    return saved.name
  }

async function savedMap(
  { mapName, nModule = '', addition = {}, isNew = false, notSaveToXML }: SaveMapRequest,
  { Template }: CurrentMap,
  userName: string,
): Promise<{ name: string; path: string; Template?: string } | undefined> {
  if (notSaveToXML) return { name: mapName, path: '' }
  try {
    const layers = await OMap.getLayersByType(-1)
    const ownTagging = `@Label_${userName}#`
    const filterLayers = layers.map(({ name }) => name).filter((name) => name.includes(ownTagging))
    const template = Template && { Template }
    const beside = { ...addition, filterLayers, ...template }
    const name: unknown = await OMap.saveMapName(mapName, nModule, beside, isNew)
    if (typeof name !== 'string' || name === '') throw name
    // Also a map that had to take another name keeps its template, or the next save would lose that.
    return { name, path: `${accountFolder(userName)}${ConstPath.RelativePath.Map}${name}.xml`, ...template }
  } catch (error) {
    console.warn(`The map can't be saved: ${error}`)
    return undefined
  }
}

export const closeMap =
  (done?: Done): Operation =>
  async (dispatch) => {
    try {
      if (GLOBAL.coworkMode) {
        await OMap.removeUserCallout()
        await OMap.clearUserTrack()
      }
      await OMap.resetMapFixColorsModeValue(false)
      await OMap.closeMap()
      await OMap.removeMap(-1)
      await OMap.closeDatasource()
      dispatch(SET_CURRENT_MAP({ map: {} }))
    } catch (error) {
      console.warn(`The map can't be closed: ${error}`)
    }
    done?.()
  }

export const getMaps =
  (done?: Answered<MapState['maps'] | false>): Operation =>
  async (dispatch) => {
    try {
      const maps = (await OMap.getMaps()) ?? []
      dispatch(GET_MAPS(maps))
      done?.(maps)
    } catch {
      dispatch(GET_MAPS([]))
      done?.(false)
    }
  }

/** Changes what is known of the open map. */
export const setCurrentMap =
  (map: CurrentMap = {}, done?: Done): Operation =>
  async (dispatch) => {
    dispatch(SET_CURRENT_MAP({ map }))
    done?.()
  }

/** Whose base maps they are: only accounts of the online service have an id, the others a name on this device. */
const baseMapOwner = (state: RootState) => String(state.user.currentUser.userId || userNameOf(state))

/** The base maps of the account at work, or those that every account begins with. */
export const accountBaseMaps = (state: RootState): BaseMap[] =>
  state.map.baseMaps[baseMapOwner(state)] ?? state.map.baseMaps.default ?? []

/** Replaces the base maps of the account at work, unless another one is named. */
export const setBaseMap =
  ({ userId, baseMaps }: { userId?: string; baseMaps: BaseMap[] }, done?: Done): Operation =>
  async (dispatch, getState) => {
    dispatch(SET_BASEMAP({ userId: userId || baseMapOwner(getState()), baseMaps }))
    done?.()
  }

let isExporting = false

type Exported = (isDone: boolean, zipPath?: string) => void

/** One export at a time: a second one is refused and calls nobody back. */
async function exportAlone(work: () => Promise<void>): Promise<false | undefined> {
  if (isExporting) {
    Toast.show(words().Prompt.TYR_AGAIN_LATER)
    return false
  }
  isExporting = true
  await work().finally(() => {
    isExporting = false
  })
  return undefined
}

/** Has `fill` put files into a new folder of that name, packs it with its companions, and leaves only the archive. */
async function zipped(
  name: string,
  fill: (folder: string) => Promise<boolean>,
  zipPath: string,
  accompany: (folder: string) => Promise<string[]> = async () => [],
): Promise<boolean> {
  const own = `${unfinishedFolder}/archive-${crypto.randomUUID()}`
  try {
    if (!(await fill(`${own}/${name}`))) return false
    return await FileTools.zipFiles([`${own}/${name}`, ...(await accompany(own))], zipPath)
  } finally {
    if (await FileTools.fileIsExist(own)) await FileTools.deleteFile(own)
  }
}

export interface ExportRequest {
  /** Names of maps; of an open map only the first counts. */
  maps: string[]
  /** Names the workspace file and, without `zipPath`, the place of the archive. */
  outPath?: string
  zipPath?: string
  isOpenMap?: boolean
  fileReplace?: boolean
  extra?: Record<string, unknown>
  /** A picture of each map comes along, for whoever looks at it in a browser. */
  withPictures?: boolean
  tellMissing?: TellMissing
}

/** The online service looks for the pictures in a folder of this name. */
const picturesFolder = 'published'

/** Packs maps with their data into an archive. */
export const exportWorkspace =
  (request: ExportRequest, done?: Exported): Operation<false | undefined> =>
  async (_, getState) =>
    exportAlone(async () => {
      const { maps = [], outPath, isOpenMap, fileReplace = true, extra = {}, tellMissing } = request
      const { user, map } = getState()
      const userName = userNameOf(getState())
      const file = lastName(outPath ?? map.workspace.server ?? ConstPath.RelativeFilePath.WorkspaceFile)
      const name = file.replace(/\.[^.]*$/, '')
      const temporary = `${accountFolder(userName)}${ConstPath.RelativePath.Temp}${name}`
      const zipPath = request.zipPath || `${outPath ? parentFolder(outPath) : temporary}.zip`
      const privacy = { Module: '', IsPrivate: !UserType.isProbationUser(user.currentUser) }
      const fill = (folder: string) => {
        if (maps.length === 0) return Promise.resolve(false)
        const target = `${folder}/${file}`
        return isOpenMap
          ? OMap.exportWorkspaceByMap(maps[0]!, target, { ...privacy, tellMissing })
          : OMap.exportWorkspace(maps, target, fileReplace, { ...extra, tellMissing })
      }
      const accompany = async (own: string) => {
        const folder = `${own}/${picturesFolder}`
        const isDrawn =
          request.withPictures &&
          (await isDone(() => OMap.pictureMaps(maps, folder, { ...extra, ...privacy })))
        return isDrawn ? [folder] : []
      }
      try {
        const isPacked = await zipped(name, fill, zipPath, accompany)
        done?.(isPacked, isPacked ? zipPath : request.zipPath)
      } catch (error) {
        tellFailure(words().Prompt.EXPORT_FAILED, error)
        done?.(false, '')
      }
    })

/** Packs a 3D scene into an archive, where it may bear another name. */
export const exportmap3DWorkspace =
  (
    { name, wanted = name }: { name?: string; wanted?: string },
    done?: Exported,
  ): Operation<false | undefined> =>
  async (_, getState) => {
    if (!name) return undefined
    return exportAlone(async () => {
      const { Prompt } = words()
      const waiting = accountFolder(userNameOf(getState())) + ConstPath.RelativePath.Temp
      // A map of the same name may wait there for a friend.
      const zipPath = waiting + (await files.freeName(waiting, `${safeName(name)}.zip`))
      const fill = async (folder: string) => {
        const isExported = (await OScene.export3DScenceName(name, folder, wanted)) !== false
        if (!isExported) Toast.show(Prompt.EXPORT_FAILED)
        return isExported
      }
      const isPacked = await zipped(safeName(name), fill, zipPath).catch((error) => {
        console.warn(`The export failed: ${error}`)
        return false
      })
      if (isPacked) Toast.show(Prompt.SHARE_START)
      done?.(isPacked, isPacked ? zipPath : undefined)
    })
  }

/** Takes the scenes of a workspace into an account, which need not be the one at work. */
export const importSceneWorkspace =
  ({ server, userName }: { server?: string; userName?: string } = {}): Operation<unknown> =>
  async (_, getState) => {
    if (!server) return undefined
    if ((await OScene.is3DWorkspace({ server })) === false) return false
    return OScene.import3DWorkspace({ server, account: accountFolder(userName ?? userNameOf(getState())) })
  }
