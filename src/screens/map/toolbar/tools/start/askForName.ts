import { words } from '@/language'
import { proposedName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { folders } from './account'

/** Asks what a map is to be called, and proposes a name that no map has. `use` decides when the page closes. */
export async function askForName(title: string, wanted: string, use: (name: string) => void): Promise<void> {
  const value = await FileTools.getAvailableMapName(folders.maps, proposedName(wanted, 'Map'))
  NavigationService.navigate('InputPage', {
    headerTitle: title,
    value,
    placeholder: words().Prompt.ENTER_MAP_NAME,
    type: 'name',
    cb: use,
  })
}
