import { EngineType, OMap } from '@/bridge/EngineBridge'
import type { BaseMap } from '@/constants/ConstOnline'
import { ConstPath } from '@/constants/ConstPath'
import { words } from '@/language'
import {
  getSymbolTemplates,
  openMap,
  openWorkspace,
  setAnalystLayer,
  setBufferSetting,
  setCollectionInfo,
  setCurrentPlotInfo,
  setCurrentTemplateInfo,
  setEditLayer,
  setOverlaySetting,
  setTemplate,
  store,
} from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { templateOf } from '@/utils/mapSidecar'
import { Toast } from '@/utils/toast'
import type { MapViewParams, WorkspaceDataEntry } from './MapViewParams'
import { mapWays } from './mapModule'
import { missingTitles } from './missingTitles'

/** How long one entry may keep the user waiting, in ms. It goes on opening after that. */
const timeLimit = 15_000

/**
 * Opens what a map screen shows, one entry after the other. Online maps that lie under a map of the device come when
 * they come. Answers whether a saved map is open now. Nothing more opens once the screen has gone: `isWanted` says so.
 */
export async function openMapData(
  wsData: MapViewParams['wsData'],
  isWanted: () => boolean,
): Promise<boolean> {
  forgetLastWork()
  const entries = wsData ? [wsData].flat().filter((entry) => entry !== null) : [await usualWorkspace()]
  const sources: BaseMap[] = []
  let hasMap = false
  for (const entry of entries) {
    if (!isWanted()) return false
    const opening = openEntry(entry, !Array.isArray(wsData)).catch((error: unknown) => {
      console.warn(`What the map shows can't be opened: ${error}`)
      return false
    })
    if (hasMap && isOnline(entry)) continue
    const isOpen = await Promise.race([opening, late()])
    hasMap ||= entry.type === 'Map' && isOpen
    if (isOpen && entry.type === 'Datasource') sources.push(entry)
  }
  if (!hasMap && sources.length > 0) await Promise.race([fillEmptyMap(sources), late()])
  return hasMap
}

/** What was chosen on another map means nothing on this one. */
function forgetLastWork(): void {
  const empty = [
    setEditLayer(),
    setBufferSetting(),
    setOverlaySetting(),
    setAnalystLayer(),
    setCollectionInfo(),
    setCurrentTemplateInfo(),
    setCurrentPlotInfo(),
    setTemplate(),
  ]
  for (const operation of empty) void store.dispatch(operation)
}

/** Datasources that were opened without a word on what to show of them show their first dataset. */
async function fillEmptyMap(sources: readonly BaseMap[]): Promise<void> {
  if ((await OMap.getLayersNames()).length > 0) return
  for (const { DSParams } of sources)
    await OMap.addLayer(DSParams.alias, 0).catch((error: unknown) =>
      console.warn(`${DSParams.alias} can't be shown: ${error}`),
    )
}

const late = () => new Promise<false>((resolve) => setTimeout(resolve, timeLimit, false))

const isOnline = (entry: WorkspaceDataEntry): entry is BaseMap =>
  entry.type === 'Datasource' && entry.DSParams.engineType !== EngineType.PQB

async function openEntry(entry: WorkspaceDataEntry, isAlone: boolean): Promise<boolean> {
  if (entry.type === 'Map') return openSavedMap(entry)
  // Some online maps are known without an address.
  if (!entry.DSParams?.server && !isOnline(entry)) {
    Toast.show(words().Application.MAP_NOT_OPENED)
    return false
  }
  if (entry.type === 'Workspace') return store.dispatch(openWorkspace(entry.DSParams))
  return (await OMap.openDatasource(entry.DSParams, entry.layerIndex ?? -1, isAlone)) === true
}

/** A map for collecting brings its template along. */
async function openSavedMap(entry: { name: string; path: string }): Promise<boolean> {
  const map = await store.dispatch(openMap(entry))
  if (!map) {
    GLOBAL.bubblePane?.addBubble({ title: words().Application.MAP_NOT_OPENED, type: 'error' })
    return false
  }
  await tellMissingData()
  const path = mapWays().newMap === 'fromTemplate' && templateOf(map)
  await store.dispatch(path ? getSymbolTemplates({ path, name: entry.name }) : setTemplate())
  return true
}

/** Names all that the map that was just opened, or a map that was added to it, has to do without. */
export async function tellMissingData(): Promise<void> {
  const { missing } = await OMap.getMapInfo()
  if (missing.length === 0) return
  const names = missingTitles(missing)
  GLOBAL.bubblePane?.addBubble({ title: words().Application.MAP_WITHOUT, names, type: 'warning' })
}

async function usualWorkspace(): Promise<WorkspaceDataEntry> {
  const { CN, EN } = ConstPath.RelativeFilePath.Workspace
  const folder = accountFolder(store.getState().user.currentUser.userName)
  const server = await FileTools.appendingHomeDirectory(folder + (GLOBAL.language === 'CN' ? CN : EN))
  return { type: 'Workspace', DSParams: { server } }
}
