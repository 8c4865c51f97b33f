/*
 * Defines the toolbar module that places the colour picker over the map, for the class that the
 * notes name by index. The picker stores each colour in those notes itself, so closing only has to
 * lead back to the page.
 */
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { FunctionModule, type ToolbarContent, type ToolCode } from '../../../FunctionModule'
import { itemNotes } from './itemKinds'
import { ThemeColorPickerView } from './ThemeColorPickerView'

const type = 'MAP_COLOR_PICKER'

/** Gives one class of a thematic layer another colour, over the map. Cancel leads back to the page of its classes. */
export const themeColorPickerModule = () =>
  new FunctionModule({
    type,
    getData: themeColorPickerData.getData,
    getToolbarSize: () => ({ height: 300 }),
    actions: themeColorPickerAction,
  })

export const themeColorPickerData = {
  getData(code: ToolCode): ToolbarContent {
    if (code !== type) return { data: [], buttons: [] }
    // Read when the content is built; the view gets this list and index as its starting point.
    const { customModeData = [], index = 0 } = itemNotes()
    const item = customModeData[index]
    return {
      data: [],
      buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.TOOLBAR_COMMIT],
      customView: () => <ThemeColorPickerView {...item?.color} data={customModeData} selectedIndex={index} />,
    }
  },
}

export const themeColorPickerAction = {
  commit: () => false,
  // CustomModePage builds its list from the notes again, with the colours kept so far.
  close() {
    GLOBAL.toolBox?.close()
    NavigationService.navigate('CustomModePage')
  },
}
