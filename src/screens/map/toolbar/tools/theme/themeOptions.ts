/*
 * Turns small tables of engine values into options a menu can show, with a title from the language
 * pack and a picture. A caller hands themeOptions the name of a table; that table's function is
 * run, and the title key in each of its lines is replaced by the text. Pictures and texts are
 * fetched during that call, not while the module loads, so only the list of font names is kept
 * between calls.
 */
import { getThemeAssets, getToolAssets, type Picture } from '@/assets'
import { RangeMode } from '@/bridge/EngineBridge'
import { ConstThemeKeys as keys } from '@/constants/ConstThemeKeys'
import { type LanguagePack, words } from '@/language'

export interface ThemeOption {
  /** As the engine takes it. */
  value: string | number
  title: string
  image: Picture
}

/**
 * Being a key of the language pack, a misspelt title fails to compile instead of showing up as a
 * blank entry.
 */
type Text = keyof LanguagePack['Map_Main_Menu']
/** A name of its own stands for itself in every language. */
type Line = readonly [value: ThemeOption['value'], title: Text | { name: string }, image: Picture]

/**
 * The key is put together from the theme: 'THEME_GRAPH' gives
 * keys.THEME_GRAPH_GRADUATEDMODE_CONS_KEY. Both themes share the same pictures and titles and
 * differ in the value alone, so renaming such a key has to keep this pattern.
 */
function growths(theme: 'THEME_GRAPH' | 'THEME_GRADUATED_SYMBOL'): Line[] {
  const { themeType } = getThemeAssets()
  return [
    [keys[`${theme}_GRADUATEDMODE_CONS_KEY`], 'THEME_CONSTANT', themeType.theme_graph_graduatedmode_cons],
    [keys[`${theme}_GRADUATEDMODE_LOG_KEY`], 'THEME_LOGARITHM', themeType.theme_graph_graduatedmode_log],
    [
      keys[`${theme}_GRADUATEDMODE_SQUARE_KEY`],
      'THEME_SQUARE_ROOT',
      themeType.theme_graph_graduatedmode_square,
    ],
  ]
}

/**
 * Split at single spaces, so a font whose name contains a space cannot be added to this string; it
 * would fall apart into two entries.
 */
const fonts = '微软雅黑 宋体 楷体 黑体 隶书 幼圆 华文行楷 华文琥珀 华文楷体 方正舒体 方正姚体 华文新魏'.split(
  ' ',
)

/** Small fixed choices, each with its picture. No menu offers the last two. */
const tables = {
  // The values are members of RangeMode here, whereas getGridRangeMode offers string keys for
  // similar titles. The two tables cannot stand in for one another.
  getRangeMode() {
    const { equalInterval, squareRoot, deviation, logarithm, quantile } = getToolAssets().theme
    return [
      [RangeMode.EQUALINTERVAL, 'THEME_EQUAL_INTERVAL', equalInterval],
      [RangeMode.SQUAREROOT, 'THEME_SQURE_ROOT_INTERVAL', squareRoot],
      [RangeMode.STDDEVIATION, 'THEME_STANDARD_DEVIATION_INTERVAL', deviation],
      [RangeMode.LOGARITHM, 'THEME_LOGARITHMIC_INTERVAL', logarithm],
      [RangeMode.QUANTILE, 'THEME_QUANTILE_INTERVAL', quantile],
    ]
  },
  getLabelFont() {
    const { bold, italic, underline, strikeout, shadow, outline } = getToolAssets().font
    return [
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_BOLD, 'STYLE_BOLD', bold],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_ITALIC, 'STYLE_ITALIC', italic],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_UNDERLINE, 'STYLE_UNDERLINE', underline],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_STRIKEOUT, 'STYLE_STRIKEOUT', strikeout],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_SHADOW, 'STYLE_SHADOW', shadow],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_FONT_OUTLINE, 'STYLE_OUTLINE', outline],
    ]
  },
  getLabelBackShape() {
    const { none, diamond, roundRectangle, rectangle, ellipse, triangle } = getToolAssets().theme
    return [
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_NONE, 'THEME_DEFAULT', none],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_DIAMOND, 'THEME_DIAMOND', diamond],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_ROUNDRECT, 'THEME_ROUND_RECTANGLE', roundRectangle],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_RECT, 'THEME_RECTANGLE', rectangle],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_ELLIPSE, 'THEME_ELLIPSE', ellipse],
      [keys.MAP_THEME_PARAM_UNIFORMLABEL_BACKSHAPE_TRIANGLE, 'THEME_TRIANGLE', triangle],
    ]
  },
  // The angles are strings, so a comparison with the number 90 by === fails. Turning left is the
  // positive one.
  getLabelFontRotation() {
    const { rotateLeft, rotateRight } = getToolAssets().theme
    return [
      ['90', 'ROTATE_LEFT', rotateLeft],
      ['-90', 'ROTATE_RIGHT', rotateRight],
    ]
  },
  getGraphThemeGradutedMode: () => growths('THEME_GRAPH'),
  getGraduatedSymbolGradutedMode: () => growths('THEME_GRADUATED_SYMBOL'),
  // Offers three of the five divisions in getRangeMode, without standard deviation and quantile.
  getGridRangeMode() {
    const { equalInterval, squareRoot, logarithm } = getToolAssets().theme
    return [
      [keys.MAP_THEME_PARAM_RANGE_MODE_EQUALINTERVAL, 'THEME_EQUAL_INTERVAL', equalInterval],
      [keys.MAP_THEME_PARAM_RANGE_MODE_SQUAREROOT, 'THEME_SQURE_ROOT_INTERVAL', squareRoot],
      [keys.MAP_THEME_PARAM_RANGE_MODE_LOGARITHM, 'THEME_LOGARITHMIC_INTERVAL', logarithm],
    ]
  },
  // A font name is both value and title, wrapped as { name } so that themeOptions does not look it
  // up in the language pack.
  getLabelFontName: () => fonts.map((name) => [name, { name }, getToolAssets().theme.none] as const),
} satisfies Record<string, () => Line[]>

/**
 * Follows the keys of tables, which satisfies leaves known while it checks the lines; a new table
 * can be asked for without a change here.
 */
export type OptionTable = keyof typeof tables

/**
 * A string title is a key to look up, an object brings its own text: 'STYLE_BOLD' becomes
 * words().Map_Main_Menu.STYLE_BOLD, while { name: '宋体' } becomes '宋体'. The order of the table is
 * the order of the options.
 */
export const themeOptions = (table: OptionTable): ThemeOption[] =>
  (tables[table]() as Line[]).map(([value, title, image]) => ({
    value,
    title: typeof title === 'string' ? words().Map_Main_Menu[title] : title.name,
    image,
  }))
