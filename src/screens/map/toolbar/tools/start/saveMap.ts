/*
 * Saves the open map under its own name or as a copy, and closes the toolbar once that has worked.
 * Both ways go through one helper, which shows the loading text, dispatches the store's save and
 * tells the outcome in a toast. Its answer decides what follows: after false, nothing is closed.
 */
import { words } from '@/components/words'
import { saveMap as saveOpenMap, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { nameOfOpenMap } from '../../../nameOfOpenMap'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { askForName } from './askForName'

async function save(mapName: string, isNew: boolean): Promise<boolean> {
  const { setContainerLoading } = ToolbarDispatcher.getParams()
  const { SAVING, SAVE_SUCCESSFULLY, SAVE_FAILED } = words().Prompt
  setContainerLoading?.(true, SAVING)
  const name = await store.dispatch(saveOpenMap({ mapName, nModule: GLOBAL.Type, isNew }))
  setContainerLoading?.(false)
  Toast.show(name ? SAVE_SUCCESSFULLY : SAVE_FAILED)
  // A missing or empty name counts as a failure, for the caller as for the toast above.
  return Boolean(name)
}

export async function saveMap(): Promise<void> {
  if (await save(await nameOfOpenMap(), false)) await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
}

/** Saves a copy; the open map keeps its name. The page that asks for the name stays until the copy is there. */
export async function saveMapAs(): Promise<void> {
  const { name } = store.getState().map.currentMap
  await askForName(words().Map_Main_Menu.START_SAVE_AS_MAP, name || 'DefaultMap', async (wanted) => {
    if (!(await save(wanted, true))) return
    NavigationService.goBack()
    await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
  })
}
