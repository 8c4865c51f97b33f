import { getThemeAssets, getToolAssets, type Picture } from '@/assets'
import { RangeMode } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'

export interface ThemeOption {
  /** As the engine takes it. */
  value: string | number
  title: keyof LanguagePack['Map_Main_Menu']
  image: Picture
}

type Line = readonly [value: ThemeOption['value'], title: ThemeOption['title'], image: Picture]

function growths(theme: 'THEME_GRAPH' | 'THEME_GRADUATED_SYMBOL'): Line[] {
  const { themeType } = getThemeAssets()
  return [
    [`${theme}_GRADUATEDMODE_CONS_KEY`, 'THEME_CONSTANT', themeType.theme_graph_graduatedmode_cons],
    [`${theme}_GRADUATEDMODE_LOG_KEY`, 'THEME_LOGARITHM', themeType.theme_graph_graduatedmode_log],
    [`${theme}_GRADUATEDMODE_SQUARE_KEY`, 'THEME_SQUARE_ROOT', themeType.theme_graph_graduatedmode_square],
  ]
}

const label = 'MAP_THEME_PARAM_UNIFORMLABEL'

/** Small fixed choices, each with its picture. */
const tables = {
  rangeModes() {
    const { equalInterval, squareRoot, deviation, logarithm, quantile } = getToolAssets().theme
    return [
      [RangeMode.EQUALINTERVAL, 'THEME_EQUAL_INTERVAL', equalInterval],
      [RangeMode.SQUAREROOT, 'THEME_SQURE_ROOT_INTERVAL', squareRoot],
      [RangeMode.STDDEVIATION, 'THEME_STANDARD_DEVIATION_INTERVAL', deviation],
      [RangeMode.LOGARITHM, 'THEME_LOGARITHMIC_INTERVAL', logarithm],
      [RangeMode.QUANTILE, 'THEME_QUANTILE_INTERVAL', quantile],
    ]
  },
  fontStyles() {
    const { bold, italic, underline, strikeout, shadow, outline } = getToolAssets().font
    return [
      [`${label}_FONT_BOLD`, 'STYLE_BOLD', bold],
      [`${label}_FONT_ITALIC`, 'STYLE_ITALIC', italic],
      [`${label}_FONT_UNDERLINE`, 'STYLE_UNDERLINE', underline],
      [`${label}_FONT_STRIKEOUT`, 'STYLE_STRIKEOUT', strikeout],
      [`${label}_FONT_SHADOW`, 'STYLE_SHADOW', shadow],
      [`${label}_FONT_OUTLINE`, 'STYLE_OUTLINE', outline],
    ]
  },
  backShapes() {
    const { none, diamond, roundRectangle, rectangle, ellipse, triangle } = getToolAssets().theme
    return [
      [`${label}_BACKSHAPE_NONE`, 'THEME_DEFAULT', none],
      [`${label}_BACKSHAPE_DIAMOND`, 'THEME_DIAMOND', diamond],
      [`${label}_BACKSHAPE_ROUNDRECT`, 'THEME_ROUND_RECTANGLE', roundRectangle],
      [`${label}_BACKSHAPE_RECT`, 'THEME_RECTANGLE', rectangle],
      [`${label}_BACKSHAPE_ELLIPSE`, 'THEME_ELLIPSE', ellipse],
      [`${label}_BACKSHAPE_TRIANGLE`, 'THEME_TRIANGLE', triangle],
    ]
  },
  rotations() {
    const { rotateLeft, rotateRight } = getToolAssets().theme
    return [
      ['90', 'ROTATE_LEFT', rotateLeft],
      ['-90', 'ROTATE_RIGHT', rotateRight],
    ]
  },
  graphGrowths: () => growths('THEME_GRAPH'),
  symbolGrowths: () => growths('THEME_GRADUATED_SYMBOL'),
} satisfies Record<string, () => Line[]>

export type OptionTable = keyof typeof tables

export const themeOptions = (table: OptionTable): ThemeOption[] =>
  tables[table]().map(([value, title, image]) => ({ value, title, image }))
