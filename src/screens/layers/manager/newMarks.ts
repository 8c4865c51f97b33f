import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { folders, userName } from '@/screens/map/toolbar/tools/start/account'
import { store } from '@/store'
import { proposedName } from '@/utils/dataUtil'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { tellFailure } from '@/utils/whyFailed'

/** Asks for a name and makes a layer of marks that is called so. */
export async function newMarks(refresh: () => Promise<unknown>): Promise<void> {
  const { name = 'DefaultMap' } = store.getState().map.currentMap
  NavigationService.navigate('InputPage', {
    headerTitle: words().Map_Main_Menu.TOOLS_NAME,
    value: await FileTools.getAvailableMapName(folders.maps, proposedName(name)),
    placeholder: words().Prompt.ENTER_NAME,
    type: 'name',
    async cb(chosen: string) {
      try {
        await OMap.setLabelColor()
        GLOBAL.TaggingDatasetName = (await OMap.newTaggingDataset(chosen, userName()))?.datasetName
        await refresh()
        // The list is seen again only when nothing moves in it any more.
        NavigationService.goBack('InputPage')
      } catch (error) {
        tellFailure(words().Prompt.CREATE_FAILED, error)
      }
    },
  })
}
