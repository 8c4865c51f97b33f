import type { LanguagePack } from '@/language'
import { ToolbarDispatcher } from '../../../ToolbarDispatcher'
import { askTheme, currentLayer, haveThemed } from '../themeEngine'
import type { ThemeOperation } from '../themeKinds'
import type { ThemeItem } from './themeItems'

interface ItemKind {
  title: keyof LanguagePack['Map_Main_Menu']
  get: ThemeOperation
  set: ThemeOperation
}

/** Thematic layers whose classes are changed one by one, by the code that opens their page. */
export const itemKinds: Partial<Record<string, ItemKind>> = {
  MAP_THEME_PARAM_RANGE_MODE: {
    title: 'THEME_RANGES_MAP_TITLE',
    get: 'getRangeList',
    set: 'setCustomThemeRange',
  },
  MAP_THEME_PARAM_RANGELABEL_MODE: {
    title: 'THEME_RANGES_LABEL_MAP_TITLE',
    get: 'getRangeLabelList',
    set: 'setCustomRangeLabel',
  },
  MAP_THEME_PARAM_UNIQUE_COLOR: {
    title: 'THEME_UNIQUE_VALUES_MAP_TITLE',
    get: 'getUniqueList',
    set: 'setCustomThemeUnique',
  },
  MAP_THEME_PARAM_UNIQUELABEL_COLOR: {
    title: 'THEME_UNIQUE_VALUE_LABEL_MAP_TITLE',
    get: 'getUniqueLabelList',
    set: 'setCustomUniqueLabel',
  },
}

/** What is remembered while the user looks at the map. */
export interface ItemNotes {
  /** The map as the theme tools have found it. */
  mapXml: string
  customType: string
  customModeData: readonly ThemeItem[]
  /** The item whose colour is chosen. */
  index: number
}

export const itemNotes = () => ToolbarDispatcher.getData<ItemNotes>()

const LayerName = () => currentLayer().name ?? ''

export const readItems = ({ get }: ItemKind) =>
  askTheme<readonly ThemeItem[]>(get, { LayerName: LayerName() })

/** Shows the items on the map. False: the engine can't take them, and the user knows. */
export const showItemsOnMap = ({ set }: ItemKind, items: readonly ThemeItem[]) =>
  haveThemed(set, { LayerName: LayerName(), RangeList: items }, 'PARAMS_ERROR')
