/*
 * Gathers the rows, menus and operations of thematic maps in one object, so that other tools can
 * reach them by name. Most members hand on to the modules beside this one; what is decided here is
 * which table or menu belongs to a toolbar code and which menu entry stands behind a table of
 * options. Members made by `options` and `menuOf` are functions that build their rows when called,
 * not when the module loads.
 */
import { ConstToolType } from '@/constants/ConstToolType'
import { colors } from '@/constants/colors'
import type { ToolbarContent, ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import {
  entries,
  formItems,
  getThemeFiveMenu,
  getThemeFourMenu,
  getThemeThreeMenu,
  graphFields,
  menuItems,
  optionItems,
} from './changeTheme'
import { createOf, createTable, createThemeByDataset, createThemeByLayer, fileTable } from './createTheme'
import { byHand, colorRamps, namedSchemes } from './namedSchemes'
import { askTheme } from './themeEngine'
import { isThemeFieldTypeAvailable } from './themeFields'
import type { ThemeKind } from './themeKinds'
import { besideMenus, type OptionEntry, themeMenus } from './themeMenus'
import type { OptionTable } from './themeOptions'

const { MAP_THEME_CREATE, MAP_THEME_CREATE_BY_LAYER, MAP_THEME_START_CREATE, MAP_ADD } = ConstToolType

/** The options of a table. A tap sets one for the current layer. */
const options = (table: OptionTable) => () => {
  // The current layer's entries come first, because several menus can use the same table with
  // different settings. getLabelFont, for example, is in all three label menus, but the one for
  // range labels also sends `type: 'range'`. The other menus follow, so that a table is found even
  // when the current layer has no entry for it.
  const menus = [entries(), Object.values(besideMenus), ...Object.values(themeMenus)].flat()
  const entry = menus.find((each): each is OptionEntry => each.view === 'options' && each.options === table)
  return entry ? optionItems(entry) : []
}
const menuOf = (kind: ThemeKind) => () => menuItems(themeMenus[kind])

/** Of a file, up to the first point in its name. A name without a folder stays whole. */
function basename(path: string): string {
  // The greedy `.*` runs to the last separator. Slashes are tried before backslashes, so a path
  // with both is cut at its last slash.
  const [, name] = /^.*\/(.*)$/s.exec(path) ?? /^.*\\(.*)$/s.exec(path) ?? []
  return name === undefined ? path : name.split('.', 1)[0]!
}

/** All that thematic tools show, by its name: for tools that show a part of it elsewhere. */
export const themeData = {
  getThemeMapCreate: (type: ToolCode): ToolbarContent => ({
    data: type === MAP_THEME_CREATE || type === MAP_THEME_CREATE_BY_LAYER ? createTable() : [],
    buttons: [],
  }),
  getThemeMapStartCreate: (type: ToolCode): ToolbarContent => ({
    data: type === MAP_THEME_START_CREATE ? fileTable() : [],
    buttons: [],
  }),
  // The graph code has a menu of its own. Codes other than these two get no buttons.
  getThemeMapParam(type: ToolCode): ToolbarContent {
    if (type === 'MAP_THEME_PARAM_GRAPH') return { data: [], buttons: getThemeFiveMenu() }
    return { data: [], buttons: type === 'MAP_THEME_PARAM' ? getThemeFourMenu() : [] }
  },
  getThemeThreeMenu,
  getThemeFourMenu,
  getThemeFiveMenu,
  isThemeFieldTypeAvailable,
  basename,
  /** Offers the account's datasources, whose data are then added by the tool for that. */
  async getUnifyStyleAdd(): Promise<void> {
    // The parts of the toolbar are optional, so each step is guarded: without the tool, the list
    // opens empty and without buttons.
    const { toolNamed, setToolbarVisible } = ToolbarDispatcher.getParams()
    const tool = await toolNamed?.('addModule')
    tool?.setModuleData(MAP_ADD)
    const { data = [], buttons } = (await tool?.getData?.(MAP_ADD)) ?? {}
    // The first section alone is kept of what the tool offers.
    await setToolbarVisible?.(true, MAP_ADD, {
      containerType: 'list',
      data: data.slice(0, 1) as typeof data,
      buttons,
    })
  },

  getRangeColorScheme: () => namedSchemes('range'),
  // The row for colours given by hand leads the list, as it does in schemeList when `giveEach` is
  // passed.
  getUniqueColorScheme: () => [byHand(), ...namedSchemes('unique')],
  getThemeGraphColorScheme: () => namedSchemes('graph'),
  getAggregationColorScheme: () => namedSchemes('heatMap'),
  getColorGradientType: colorRamps,

  getRangeMode: options('getRangeMode'),
  getGridRangeMode: options('getGridRangeMode'),
  getLabelFont: options('getLabelFont'),
  getLabelFontName: options('getLabelFontName'),
  getLabelFontRotation: options('getLabelFontRotation'),
  getLabelBackShape: options('getLabelBackShape'),
  getGraphThemeGradutedMode: options('getGraphThemeGradutedMode'),
  getGraduatedSymbolGradutedMode: options('getGraduatedSymbolGradutedMode'),
  getColorTable: () => colors,
  getThemeGraphType: formItems,
  getGraphThemeExpressionsData: graphFields,
  /** Does what a tool has noted as its `themeParams`. */
  setThemeGraphGraduatedMode: () =>
    askTheme<boolean>(
      'setThemeGraphGraduatedMode',
      ToolbarDispatcher.getData<{ themeParams: object }>().themeParams ?? {},
    ),

  createThemeByDataset,
  createThemeByLayer,
  createThemeGridUniqueMap: createOf('THEME_GRID_UNIQUE'),
  createThemeGridRangeMap: createOf('THEME_GRID_RANGE'),
  createHeatMap: createOf('THEME_HEATMAP'),

  uniqueMenuInfo: menuOf('THEME_UNIQUE_STYLE'),
  rangeMenuInfo: menuOf('THEME_RANGE_STYLE'),
  labelMenuInfo: menuOf('THEME_UNIFY_LABEL'),
  uniqueLabelMenuInfo: menuOf('THEME_UNIQUE_LABEL'),
  rangeLabelMenuInfo: menuOf('THEME_RANGE_LABEL'),
  graphMenuInfo: menuOf('THEME_GRAPH_STYLE'),
  dotDensityMenuInfo: menuOf('THEME_DOT_DENSITY'),
  graduatedSymbolMenuInfo: menuOf('THEME_GRADUATED_SYMBOL'),
  gridUniqueMenuInfo: menuOf('THEME_GRID_UNIQUE'),
  gridRangeMenuInfo: menuOf('THEME_GRID_RANGE'),
  heatmapMenuInfo: menuOf('THEME_HEATMAP'),
}
