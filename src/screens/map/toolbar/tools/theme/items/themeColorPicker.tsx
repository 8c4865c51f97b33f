import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule } from '../../../FunctionModule'
import { ThemeColorPickerView } from './ThemeColorPickerView'

/** Gives one class of a thematic layer another colour, over the map. Cancel leads back to the page of its classes. */
export const themeColorPickerModule = () =>
  new FunctionModule({
    type: 'MAP_COLOR_PICKER',
    getData: () => ({
      data: [],
      buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.TOOLBAR_COMMIT],
      customView: () => <ThemeColorPickerView />,
    }),
    getToolbarSize: () => ({ height: 300 }),
    actions: {
      commit: () => false,
      close() {
        GLOBAL.toolBox?.close()
        NavigationService.navigate('CustomModePage')
      },
    },
  })
