import { getPublicAssets } from '@/assets'
import { ColorGradientType, colorSchemes } from '@/bridge/EngineBridge'
import { words } from '@/language'
import type { ToolbarRow } from '../../list/section'

export type SchemeFamily = keyof typeof colorSchemes

const previews = {
  range: 'rangeColorScheme',
  unique: 'uniqueColorScheme',
  graph: 'graphColorScheme',
  heatMap: 'aggregationColorScheme',
} as const

/** The colour schemes of a family, in its order. */
export function namedSchemes(family: SchemeFamily) {
  const pictures: Partial<Record<string, ToolbarRow['colorScheme']>> =
    getPublicAssets().theme[previews[family]]
  return Object.keys(colorSchemes[family]).map((name) => ({
    key: name,
    colorSchemeName: name,
    colorScheme: pictures[name.replaceAll(/[ -]/g, '_')],
  }))
}

/** Stands for colours that are given to each class by hand. */
export const byHand = () => ({
  key: 'USER_DEFINE',
  colorSchemeName: words().Map_Main_Menu.USER_DEFINE,
  colorScheme: getPublicAssets().theme.aggregationColorScheme.BA_Rainbow,
})

const inks: Record<string, string> = {
  ...{ BLACK: '黑', WHITE: '白', RED: '红', GREEN: '绿', BLUE: '蓝', YELLOW: '黄', PINK: '粉', CYAN: '青' },
  ...{ ORANGE: '橙', VIOLET: '紫' },
}
const others: Record<string, string> = { RAINBOW: '彩虹色', SPECTRUM: '光谱渐变', TERRAIN: '地形渐变' }

/** Ramps suit every kind of theme. Most are called by their ends. */
export const colorRamps = () =>
  Object.keys(ColorGradientType)
    .sort()
    .map((key) => ({
      key,
      title:
        others[key] ??
        `${key.replaceAll(new RegExp(Object.keys(inks).join('|'), 'g'), (ink) => inks[ink]!)}渐变色`,
    }))
