import { words } from '@/language'
import { store } from '@/store'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { saveOpenMap } from '../../../saveOrLeave'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { askForName } from './askForName'

const closeMenu = async () => ToolbarDispatcher.getParams().setToolbarVisible?.(false)

export async function save(): Promise<void> {
  if (await saveOpenMap()) await closeMenu()
}

/** Saves a copy; the open map keeps its name. The page that asks for the name stays until the copy is there. */
export async function saveAs(): Promise<void> {
  const { name } = store.getState().map.currentMap
  await askForName(words().Map_Main_Menu.START_SAVE_AS_MAP, name || 'DefaultMap', async (wanted) => {
    if (!(await saveOpenMap({ name: wanted, isNew: true }))) return
    NavigationService.goBack('InputPage')
    await closeMenu()
  })
}
