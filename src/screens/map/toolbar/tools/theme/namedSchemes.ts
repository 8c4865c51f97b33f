/*
 * Turns the engine's colour schemes and gradients into rows for the toolbar's lists, keyed by the
 * engine's own names. Words and pictures are fetched inside the functions, so each call takes them
 * as they are then.
 */
import { getPublicAssets } from '@/assets'
import { ColorGradientType, colorSchemes } from '@/bridge/EngineBridge'
import { filled, words } from '@/language'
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
  // Picture names have underscores where scheme names have spaces or hyphens. A scheme without a
  // picture still gets its row, with colorScheme undefined.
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

const inks = ['BLACK', 'BLUE', 'CYAN', 'GREEN', 'PINK', 'RED', 'WHITE', 'YELLOW'] as const

/** Ramps suit every kind of theme. Most are called by their ends. */
export function colorRamps() {
  const { Analyst_Params } = words()
  // These keys can't be described by two ends: GREENORANGEVIOLET, for one, ends with none of the
  // inks and would be said to end in black.
  const others: Record<string, string> = {
    GREENORANGEVIOLET: Analyst_Params.GREEN_ORANGE_PURPLE_GRADIENT,
    RAINBOW: Analyst_Params.RAINBOW_COLOR,
    SPECTRUM: Analyst_Params.SPECTRAL_GRADIENT,
    TERRAIN: Analyst_Params.TERRAIN_GRADIENT,
  }
  // A key such as YELLOWRED would give yellow by its start and red by its end.
  const ink = (isEnd: (name: string) => boolean) => Analyst_Params[inks.find(isEnd) ?? 'BLACK']
  return Object.keys(ColorGradientType)
    .sort()
    .map((key) => ({
      key,
      title:
        others[key] ??
        filled(Analyst_Params.GRADIENT_BETWEEN, {
          from: ink((name) => key.startsWith(name)),
          to: ink((name) => key.endsWith(name)),
        }),
    }))
}
