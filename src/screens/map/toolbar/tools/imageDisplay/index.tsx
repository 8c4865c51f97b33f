/*
 * Lets the user choose how the current layer's picture is displayed and stretched. The way in is
 * showSetting, which first checks that the layer can be set and then opens a menu of two entries.
 * Each entry opens a picker whose content is read from the engine, and confirming, cancelling or
 * closing a picker leads back to the menu.
 */
import { getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { SinglePicker } from '@/components'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolbarContent, type ToolCode, type ToolHooks } from '../../FunctionModule'
import { displayModes, stretchTypes } from './choices'

const { LAYER_SETTING_IMAGE_MENU, LAYER_SETTING_IMAGE_DISPLAY_MODE, LAYER_SETTING_IMAGE_STRETCH_TYPE } =
  ConstToolType

/** Changes how the current layer's picture is drawn. Every choice shows at once. */
export const layerSettingImageModule = () =>
  new FunctionModule({
    type: ConstToolType.LAYER_SETTING_IMAGE,
    image: getThemeAssets().functionBar.icon_tool_style,
    getData: contentFor,
    getMenuData: () =>
      ([LAYER_SETTING_IMAGE_DISPLAY_MODE, LAYER_SETTING_IMAGE_STRETCH_TYPE] as const).map((selectKey) => ({
        key: words().Map_Layer[selectKey],
        selectKey,
        action: () =>
          GLOBAL.toolBox?.setVisible(true, selectKey, { containerType: 'multiPicker', isFullScreen: false }),
      })),
    actions: imageAction,
  })

/**
 * Read anew at each call, so it follows the current layer.
 */
const path = () => store.getState().layers.currentLayer.path ?? ''

async function contentFor(type: ToolCode): Promise<ToolbarContent> {
  // The menu bar has nothing but a cancel button, so the engine isn't asked for anything.
  if (type === LAYER_SETTING_IMAGE_MENU) return { data: [], buttons: [ToolbarBtnType.CANCEL] }
  const mode = await OMap.getImageDisplayMode(path())
  const stretch = await OMap.getImageStretchType(path())
  const isMode = type === LAYER_SETTING_IMAGE_DISPLAY_MODE
  // Each setting limits the other, so both are read whichever is to be chosen. With stretch type 3
  // the display mode 1 is left out and only 0 remains; with display mode 1 the stretch types are
  // 0, 1, 2, 4 and 5.
  const choices = isMode ? displayModes(stretch) : stretchTypes(mode)
  const set = isMode ? OMap.setImageDisplayMode : OMap.setImageStretchType
  // Undefined when the engine's value is not among the choices; the picker then gets no initial
  // key.
  const present = choices.find(({ value }) => value === (isMode ? mode : stretch))
  return {
    data: [],
    buttons: [],
    // The key makes React build a new picker when the type changes, so no scroll position or
    // choice is carried from one setting to the other.
    customView: () => (
      <SinglePicker
        key={type}
        popData={choices}
        initialKey={present?.key}
        viewableItems={3}
        confirm={(choice) =>
          void GLOBAL.toolBox?.tap('confirm', async () => {
            // Awaited before the menu comes back, so that a picker opened next reads the new value
            // and offers the matching choices.
            if (choice) await set(path(), choice.value)
            await showMenu()
          })
        }
        cancel={() => void showMenu()}
      />
    ),
  }
}

/**
 * No height and an empty list: what is to be seen is the menu dialog.
 */
const showMenu = async () =>
  GLOBAL.toolBox?.setVisible(true, LAYER_SETTING_IMAGE_MENU, {
    containerType: 'list',
    height: 0,
    showMenuDialog: true,
  })

const imageAction = {
  /** Opens the tool for the current layer; from a page beside the map it leads there. */
  async showSetting(leadsToMap = false) {
    // Online maps are pictures too, but they come as they are.
    const canBeSet = await OMap.getImageDisplayMode(path()).then(
      () => true,
      () => false,
    )
    // A display mode that can't be read has become false above, so the tool ends here before the
    // toolbar or the page has changed.
    if (!canBeSet) return Toast.show(words().Prompt.THE_CURRENT_LAYER_CANNOT_BE_STYLED)
    layerSettingImageModule().setModuleData()
    GLOBAL.toolBox?.showFullMap()
    if (leadsToMap) NavigationService.navigate('MapView')
    await showMenu()
  },
  /** A step back leads from a choice to the menu. */
  async close(type) {
    // False is answered on the menu only. From a picker the menu is shown instead and nothing is
    // returned.
    if (type === LAYER_SETTING_IMAGE_MENU) return false
    await showMenu()
  },
} satisfies ToolHooks & { showSetting: unknown }
