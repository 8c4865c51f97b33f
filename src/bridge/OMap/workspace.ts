/*
 * Opens, saves and closes workspaces, maps and datasources. Simple calls are forwarded from a
 * table; others pick an engine call by the type of their argument, a number for an index and a
 * text for a name. Opening a map or a datasource also resets its direction through `turnNorth`. A
 * last group turns an error thrown at the start of the call into its answer, so its callers have
 * to look at what they get.
 */
import type { DatasourceConnection } from '@/engine/workspace/datasourceConnection'
import { forward, guard, logFailure } from '../operations'
import { native } from '../registry'
import { turnNorth } from './turning'
import { workspaceType } from './workspaceType'

export interface WorkspaceInfo {
  /** Path of the workspace file. */
  server: string
  type?: number
  mapName?: string
  [more: string]: unknown
}

const forwarded = forward('OMap', {
  closeWorkspace: [],
  workspaceIsModified: [],
  getLocalWorkspaceInfo: [],
  importWorkspaceInfo: [undefined, undefined, true],
  importDatasourceFile: [undefined, ''],
  exportWorkspace: [[], '', false, {}],
  exportWorkspaceByMap: [undefined, '', {}],
  pictureMaps: [undefined, undefined, {}],
  getMapsByFile: [],

  getMaps: [],
  openMapName: [undefined, {}],
  closeMap: [],
  saveMap: ['', true, true],
  getMapInfo: [],
  getMapName: [],
  getMapIndex: [],
  isModified: [],
  mapIsModified: [],
  isAnyMapOpened: [],
  makeRoomForMap: [],
  keepMapChanges: [undefined, ''],
  leaveMapChanges: [],
  getUnfinishedMaps: [],
  resumeMap: [],
  discardMapChanges: [],
  forgetDeletedMap: [],
  closeMapControl: [],
  mapToXml: [],
  mapFromXml: [],
  saveMapToXML: [],
  openMapFromXML: [],
  getMapDatasourcesAlias: [],

  isDatasourceOpen: [],
  getDatasourceInfo: [],
  isAvilableAlias: [],
  addDatasetToMap: [],
})

const own = guard('OMap', {
  /** Fills in the caller's record which kind of workspace its file holds. */
  openWorkspace(info: WorkspaceInfo) {
    // Replaces a type that the caller has set, because the extension decides. An extension in
    // mixed case, such as "Pqb", counts as unknown and gives 1.
    info.type = workspaceType(info.server)
    return native('OMap').openWorkspace(info)
  },
  saveWorkspace: (info: WorkspaceInfo | null) =>
    info === null ? native('OMap').saveWorkspace() : native('OMap').saveWorkspaceWithInfo(info),

  openMap(map: number | string, flag = false, extra: unknown = null) {
    const opened =
      typeof map === 'number'
        ? native('OMap').openMapByIndex(map, flag, extra)
        : native('OMap').openMapByName(map, flag, extra)
    // Runs after the opening call has been made but without waiting for its answer, so the engine
    // is called in this order. The caller still gets the promise of the opening, not that of the
    // turning.
    turnNorth()
    return opened
  },
  openDatasource(connection: DatasourceConnection, layer?: number | string, first = true, second = true) {
    // Indexes below -1 are raised to -1, so -5 becomes -1 while 0 and 2 stay. Without a layer the
    // call goes by name, with an empty text.
    const opened =
      typeof layer === 'number'
        ? native('OMap').openDatasourceWithIndex(connection, Math.max(layer, -1), first, second)
        : native('OMap').openDatasourceWithName(connection, layer || '', first, second)
    turnNorth()
    return opened
  },
  // An empty name answers `false` and the engine isn't called.
  addMap: (name = '', info: object = {}) => name !== '' && native('OMap').addMap(name, info),
  getPQBName: (path: string) => native('OMap').getZOVName(path),
})

/** These answer the failure itself when the engine can't be called: only a text is a name, only true a success. */
const answeringFailure = {
  saveMapName: (name = '', module = '', addition: object = {}, isNew = false, first = false, second = true) =>
    orFailure('saveMapName', () => native('OMap').saveMapName(name, module, addition, isNew, first, second)),
  saveAsMap: (name = '') => orFailure('saveAsMap', () => native('OMap').saveAsMap(name)),
  // The comparison is with `undefined` because 0 is an index like others and must not be taken for
  // a missing argument.
  removeMap: (map?: number | string) =>
    map === undefined
      ? undefined
      : orFailure('removeMap', () =>
          typeof map === 'number'
            ? native('OMap').removeMapByIndex(map)
            : native('OMap').removeMapByName(map),
        ),
}

/**
 * Logs an error thrown while the call starts and makes it the resolved value. A resolved promise
 * therefore doesn't prove success; the caller must tell an `Error` from a real answer.
 */
async function orFailure<Answer>(operation: string, call: () => Promise<Answer>): Promise<Answer | Error> {
  try {
    // Not awaited here: what the engine reports reaches the caller.
    return call()
  } catch (error) {
    logFailure(`OMap.${operation}`, error)
    return error as Error
  }
}

export const workspace = { ...forwarded, ...own, ...answeringFailure }
