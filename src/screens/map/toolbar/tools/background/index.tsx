/*
 * Fills the toolbar with a table of colours or with the list of colour modes, depending on the
 * type it is opened with. Both come with the same two buttons. In the table, the key of the tapped
 * colour goes straight to the map as its background.
 */
import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { colors } from '@/constants/colors'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { colorModeName } from '../../../settings/colorModeName'
import { FunctionModule, type ToolbarContent, type ToolCode } from '../../FunctionModule'
import { ColorModeList } from './ColorModeList'

/** Changes the colour behind the map, or the colours of the whole map, with the map in view. */
export const mapSettingModule = () =>
  new FunctionModule({
    getData: contentFor,
    actions: {
      getChosen: () => OMap.getMapBackgroundColor(),
      colorAction: ({ key }) => OMap.setMapBackgroundColor(key),
    },
    async action(type) {
      await this.open(type, { containerType: 'colorTable', isFullScreen: false })
      // Waits for the toolbar, so the map comes to the front with it already open.
      NavigationService.navigate('MapView')
    },
  })

async function contentFor(type: ToolCode): Promise<ToolbarContent> {
  const buttons = [ToolbarBtnType.CANCEL, ToolbarBtnType.TOOLBAR_COMMIT]
  if (type !== ConstToolType.MAP_COLOR_MODE) return { data: colors, buttons }
  // Fetched before the view exists, since ColorModeList takes `present` only as the first value of
  // its state.
  const present = await colorModeName()
  return { buttons, customView: () => <ColorModeList present={present} /> }
}
