import { OMap, OScene } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { ConstInfo } from '@/constants/ConstInfo'
import { getLanguage } from '@/language'
import { nameOfOpenMap } from '@/screens/map/nameOfOpenMap'
import {
  closeMap,
  saveMap as saveCurrentMap,
  setAnalystParams,
  setCollectionInfo,
  setCurrentLayer,
  setCurrentMap,
  setCurrentTemplateInfo,
  setCurrentTemplateList,
  setEditLayer,
  setMap2Dto3D,
  setMapSetting,
  setSelection,
  setTemplate,
  store,
} from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Forgets what belonged to the map that was open. */
    clearMapData?: () => void
    /** Closing the map also leaves its screen. A tool that goes on with another map sets it to false. */
    isBackHome?: boolean
    /** A workspace with 3D scenes is open. */
    openWorkspace?: boolean
  }
}

const prompt = () => getLanguage(GLOBAL.language).Prompt

/** Saves the open map, or the scene, and leaves it. False: it is open as before. */
export async function saveMap(): Promise<boolean | undefined> {
  await endGuidance()
  if (GLOBAL.Type === ChunkType.MAP_3D) return saveScene()

  const { Template } = store.getState().map.currentMap
  GLOBAL.Loading?.setLoading(true, prompt().SAVING)
  const name = await store
    .dispatch(saveCurrentMap({ mapName: await nameOfOpenMap(), addition: Template ? { Template } : {} }))
    .catch(() => undefined)
  GLOBAL.Loading?.setLoading(false)
  Toast.show(name === undefined ? prompt().SAVE_FAILED : prompt().SAVE_SUCCESSFULLY)
  if (name === undefined) return false
  void leaveMap()
  return true
}

/** Closes the open map, or the scene, without saving. */
export async function leaveMap(): Promise<void> {
  await endGuidance()
  if (GLOBAL.Type === ChunkType.MAP_3D) return leaveScene()
  if (!GLOBAL.isBackHome) {
    GLOBAL.isBackHome = true
    return
  }
  GLOBAL.Loading?.setLoading(true, prompt().CLOSING)
  try {
    await store.dispatch(closeMap())
    clearMapData()
    GLOBAL.Type = undefined
    NavigationService.goBack()
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}

export function clearMapData(): void {
  const empty = [
    setEditLayer(),
    setSelection(),
    setMapSetting(),
    setAnalystParams(),
    setCollectionInfo(),
    setCurrentTemplateInfo(),
    setCurrentTemplateList(),
    setTemplate(),
    setCurrentMap(),
    setCurrentLayer(),
  ]
  for (const operation of empty) void store.dispatch(operation)
}

async function endGuidance(): Promise<void> {
  if (GLOBAL.Type !== ChunkType.MAP_NAVIGATION) return
  // Guidance that can't be ended must not keep anybody from saving.
  for (const end of [OMap.stopGuide, OMap.clearPoint])
    await end().catch((error: unknown) => console.warn(String(error)))
  await store.dispatch(setMap2Dto3D(false))
}

/** The prompt's own next step never follows: a scene that was saved is left from here. */
async function saveScene(): Promise<false | undefined> {
  if (GLOBAL.openWorkspace) {
    const isSaved = await OScene.save!().then(
      (answer) => answer !== false,
      () => false,
    )
    Toast.show(isSaved ? ConstInfo.SAVE_SCENE_SUCCESS : prompt().SAVE_FAILED)
    if (!isSaved) return false
  }
  await leaveScene()
  return undefined
}

async function leaveScene(): Promise<void> {
  if (GLOBAL.openWorkspace) await OScene.closeWorkspace!().catch((error) => console.warn(String(error)))
  NavigationService.goBack()
}
