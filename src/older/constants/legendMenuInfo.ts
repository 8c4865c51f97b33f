import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { getLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

const titles = ['LEGEND_COLOR', 'LEGEND_COLUMN', 'LEGEND_WIDTH', 'LEGEND_HEIGHT'] as const
const { CANCEL, VISIBLE, NOT_VISIBLE, MENU, MENU_FLEX, TOOLBAR_COMMIT } = ToolbarBtnType

/**
 * What can be changed about the legend: its colour from a table, the rest with the slider over the map. `buttons` names those
 * that the legend's tool shows below.
 */
const menuWith = (toggle: ToolbarBtnType) => (language: string, orientation: string) => {
  const height = ConstToolType.THEME_HEIGHT[orientation.startsWith('LANDSCAPE') ? 2 : 3]
  return titles.map((selectKey) => ({
    key: getLanguage(language).Map_Main_Menu[selectKey],
    selectKey,
    buttons: [CANCEL, toggle, MENU, MENU_FLEX, TOOLBAR_COMMIT],
    action() {
      if (selectKey !== 'LEGEND_COLOR')
        return GLOBAL.toolBox?.setState({
          ...{ selectKey, boxHeight: 0, isFullScreen: true, isTouchProgress: true, showMenuDialog: false },
        })
      return GLOBAL.toolBox?.setVisible(true, ConstToolType.LEGEND, {
        ...{ selectKey, height, isFullScreen: false, containerType: 'colorTable' as const },
      })
    },
  }))
}

/** Of a legend that is seen. */
export const legendMenuInfo = menuWith(VISIBLE)
/** Of a hidden one. */
export const legendMenuInfoNotVisible = menuWith(NOT_VISIBLE)
