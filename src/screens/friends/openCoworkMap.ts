import type { ImageSourcePropType } from 'react-native'
import { getFriend } from '@/conversation'
import { words } from '@/language'
import { type MapModule, setCurrentMapModule, store, type UserRecord } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'

export interface OwnMap {
  name: string
  path: string
}

/** What opens a map module: its tile on Home. */
export interface Launcher extends MapModule {
  title: string
  moduleImage: ImageSourcePropType
  action(user?: Partial<UserRecord>, map?: OwnMap): Promise<void>
}

type LaunchedModule = MapModule & { getChunk(language: string): Launcher }

/** In the order of the modules that the account has enabled. */
export const launchers = (modules: readonly MapModule[], language: string): Launcher[] =>
  (modules as readonly LaunchedModule[]).map((module) => module.getChunk(language))

/** False while the conversation lies above a map that something was shared from: there is one map at a time. */
export function canOpenMap(): boolean {
  const isFree = GLOBAL.coworkMode || !NavigationService.isInMap()
  if (!isFree) Toast.show(words().Application.CLOSE_MAP_FIRST)
  return isFree
}

/** Opens a map beside the conversation, so that those who talk can work on it together. */
export async function openCoworkMap(launcher: Launcher, index: number, map: OwnMap): Promise<void> {
  // The launcher and the map's screens look at these when they begin.
  getFriend().setCurMod(launcher)
  getFriend().curChat?.setCoworkMode(true)
  GLOBAL.coworkMode = true
  await store.dispatch(setCurrentMapModule(index))
  await launcher.action(store.getState().user.currentUser, map)
}
