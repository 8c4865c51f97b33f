/*
 * Finds the picture for a kind of thematic layer in the assets of the theme in effect. These are
 * read at each call, so a change of theme reaches the next drawing.
 */
import { ThemeType } from '@/bridge/EngineBridge'
import { getThemeAssets } from './getThemeAssets'
import type { Picture } from './picture'

type ThemeIcons = ReturnType<typeof getThemeAssets>['themeType']
/**
 * Keeps the names that have a partner ending in `_selected`: `theme_graphmap` passes because
 * `theme_graphmap_selected` exists. A name without one is a type error in the table below, and the
 * highlighted lookup can add the ending without a check.
 */
type Drawing = {
  [Key in keyof ThemeIcons]: `${Key}_selected` extends keyof ThemeIcons ? Key : never
}[keyof ThemeIcons]

const drawings: Record<number, Drawing> = {
  [ThemeType.UNIQUE]: 'theme_create_unique_style',
  [ThemeType.RANGE]: 'theme_create_range_style',
  [ThemeType.LABEL]: 'theme_create_unify_label',
  [ThemeType.LABELUNIQUE]: 'theme_create_unique_label',
  [ThemeType.LABELRANGE]: 'theme_create_range_label',
  [ThemeType.GRAPH]: 'theme_graphmap',
  [ThemeType.DOTDENSITY]: 'theme_dot_density',
  [ThemeType.GRADUATEDSYMBOL]: 'theme_graduated_symbol',
  [ThemeType.GRIDUNIQUE]: 'theme_grid_unique',
  [ThemeType.GRIDRANGE]: 'theme_grid_range',
}

/** The picture of a kind of thematic layer. */
export function getThemeIconByType(kind: number): Picture {
  const { themeType, layerType } = getThemeAssets()
  // A kind without an entry, such as -1, gives undefined here and so the unknown picture.
  const drawing = drawings[kind]
  return drawing ? themeType[drawing] : layerType.icon_unknown
}

/** The same for a highlighted row. */
export function getThemeWhiteIconByType(kind: number): Picture {
  const { themeType, layerType } = getThemeAssets()
  const drawing = drawings[kind]
  return drawing ? themeType[`${drawing}_selected`] : layerType.icon_unknown_selected
}
