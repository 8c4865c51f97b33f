import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { endMap, saveMap, setMap2Dto3D, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { renamed, showOutcome } from '@/utils/whyFailed'
import { mapWays } from './mapModule'
import { nameOfOpenMap } from './nameOfOpenMap'

interface Copy {
  /** Without one, the map keeps its own. */
  name?: string
  /** The open map stays the current one. */
  isNew?: boolean
}

/** Saves the open map, or a copy of it, and says how that went. False: all is as before. */
export async function saveOpenMap({ name, isNew }: Copy = {}): Promise<boolean> {
  const { save } = mapWays()
  return save ? save() : saveMapName(name ?? (await nameOfOpenMap()), GLOBAL.Type, {}, isNew)
}

/** Saves a copy of the open map. When another map has the name, the copy gets one beside it. */
export const saveAsMap = (title = '') => saveOpenMap({ name: title, isNew: true })

/** Saves the open map under that name and says how that went. False: all is as before. `done` hears of either. */
export async function saveMapName(
  name = '',
  module = '',
  addition: Record<string, unknown> = {},
  isNew = false,
  done = () => {},
): Promise<boolean> {
  const { SAVING, SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
  const hadName = isNew || Boolean(store.getState().map.currentMap.name)
  GLOBAL.Loading?.setLoading(true, SAVING)
  try {
    const saved = await store.dispatch(saveMap({ mapName: name, nModule: module, addition, isNew }))
    // Nobody has chosen the name that a map gets when it is saved for the first time.
    if (saved) showOutcome(SAVE_SUCCESSFULLY, renamed(name, saved) || (hadName ? '' : isolated(saved)))
    else Toast.show(SAVE_FAILED)
    done()
    return Boolean(saved)
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}

export const isMapChanged = async (): Promise<boolean> =>
  (await OMap.isAnyMapOpened().catch(() => false)) && (await OMap.mapIsModified())

/** Goes on with `next` once the open map is saved or given up. Whoever cancels keeps it as it is. */
export async function askToSave(next: () => unknown): Promise<void> {
  if (await isMapChanged()) GLOBAL.SaveMapView?.setVisible(true, null, next)
  else await next()
}

let isLeaving = false

/** Closes the open map and its screen, as it is. "Closing" can be read for so many ms. */
export async function leaveMap(farewell = 0): Promise<void> {
  if (isLeaving) return
  isLeaving = true
  GLOBAL.Loading?.setLoading(true, words().Prompt.CLOSING)
  try {
    await mapWays().endWork?.()
    await store.dispatch(setMap2Dto3D(false))
    await store.dispatch(endMap())
    await OMap.removeGeometrySelectedListener()
    GLOBAL.Type = undefined
    await new Promise((resolve) => setTimeout(resolve, farewell))
    NavigationService.goBack()
  } catch (error) {
    console.error(`The map can't be left: ${error}`)
  } finally {
    GLOBAL.Loading?.setLoading(false)
    isLeaving = false
  }
}
