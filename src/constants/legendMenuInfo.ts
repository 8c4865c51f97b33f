import { getLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { ConstToolType } from './ConstToolType'
import { ToolbarBtnType } from './ToolbarBtnType'

const titles = ['LEGEND_COLOR', 'LEGEND_COLUMN', 'LEGEND_WIDTH', 'LEGEND_HEIGHT'] as const

/** What can be changed about the legend: its colour from a table, the rest with the slider over the map. */
const menuWith = (toggle: ToolbarBtnType) => (language: string, orientation: string) => {
  const { CANCEL, MENU, MENU_FLEX, TOOLBAR_COMMIT } = ToolbarBtnType
  const buttons = [CANCEL, toggle, MENU, MENU_FLEX, TOOLBAR_COMMIT]
  const height = ConstToolType.THEME_HEIGHT[orientation.startsWith('LANDSCAPE') ? 2 : 3]
  return titles.map((selectKey) => ({
    key: getLanguage(language).Map_Main_Menu[selectKey],
    selectKey,
    action() {
      if (selectKey !== 'LEGEND_COLOR')
        return GLOBAL.toolBox?.setState({
          ...{ buttons, selectKey, isFullScreen: true, isTouchProgress: true, showMenuDialog: false },
        })
      return GLOBAL.toolBox?.setVisible(true, ConstToolType.LEGEND, {
        ...{ buttons, selectKey, height, isFullScreen: false, containerType: 'colorTable' as const },
      })
    },
  }))
}

/** Of a legend that is seen. */
export const legendMenuInfo = menuWith(ToolbarBtnType.VISIBLE)
/** Of a hidden one. */
export const legendMenuInfoNotVisible = menuWith(ToolbarBtnType.NOT_VISIBLE)
