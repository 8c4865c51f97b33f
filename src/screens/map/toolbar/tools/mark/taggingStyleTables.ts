import { ConstToolType } from '@/constants/ConstToolType'
import { type LanguagePack, words } from '@/language'
import type { ToolbarMenuItem } from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** How the value of a part of the style is chosen. */
const shapes = {
  symbol: { containerType: 'symbol', isFullScreen: false },
  color: { containerType: 'colorTable', isFullScreen: false },
  font: { containerType: 'table', isFullScreen: false },
  slider: { isFullScreen: true, isTouchProgress: true },
} as const satisfies Record<string, ToolbarVisibleParams>

type Row = readonly [title: keyof LanguagePack['Map_Main_Menu'], bar: string, shape: keyof typeof shapes]

const menus = {
  LINE: [
    ['STYLE_SYMBOL', 'LINE', 'symbol'],
    ['STYLE_LINE_WIDTH', 'LINE_WIDTH', 'slider'],
    ['STYLE_COLOR', 'LINE_COLOR_SET', 'color'],
  ],
  POINT: [
    ['THEME_MARKER_SYMBOL', 'POINT', 'symbol'],
    ['STYLE_SYMBOL_SIZE', 'POINT_SIZE', 'slider'],
    ['STYLE_COLOR', 'POINT_COLOR_SET', 'color'],
    ['STYLE_ROTATION', 'POINT_ROTATION', 'slider'],
    ['STYLE_TRANSPARENCY', 'POINT_TRANSPARENCY', 'slider'],
  ],
  REGION: [
    ['STYLE_SYMBOL', 'REGION', 'symbol'],
    ['STYLE_FOREGROUND', 'REGION_FORECOLOR_SET', 'color'],
    ['STYLE_BORDER', 'REGION_BORDERCOLOR_SET', 'color'],
    ['STYLE_BORDER_WIDTH', 'REGION_BORDER_WIDTH', 'slider'],
    ['STYLE_TRANSPARENCY', 'REGION_TRANSPARENCY', 'slider'],
  ],
  TEXT: [
    ['STYLE_FONT', 'TEXT_FONT', 'font'],
    ['STYLE_FONT_SIZE', 'TEXT_FONT_SIZE', 'slider'],
    ['STYLE_ROTATION', 'TEXT_ROTATION', 'slider'],
    ['STYLE_COLOR', 'TEXT_COLOR_SET', 'color'],
  ],
} as const satisfies Record<string, readonly Row[]>

const bars = ConstToolType.MAP_MARKS_TAGGING_STYLE

/**
 * What can be changed in the style of a mark, for the bar that is open. An entry is known by the code of its own bar:
 * two titles may read the same in one of the languages.
 */
export function styleMenu(type: string): ToolbarMenuItem[] {
  const [kind = ''] = type.slice(bars.length + 1).split('_')
  const rows: readonly Row[] = menus[kind as keyof typeof menus] ?? []
  return rows.map(([title, bar, shape]) => {
    const selectKey = `${bars}_${bar}`
    return {
      key: words().Map_Main_Menu[title],
      selectKey,
      action: () =>
        ToolbarDispatcher.getParams().setToolbarVisible?.(true, selectKey, { ...shapes[shape], selectKey }),
    }
  })
}
