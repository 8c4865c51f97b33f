import { getThemeAssets } from '@/assets'
import type { LayerRecord } from '@/bridge/EngineBridge'
import { colors } from '@/constants/colors'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { SelectList, ToolbarButton, ToolbarItem, ToolbarMenuItem } from '../../FunctionModule'
import type { ToolbarListSection } from '../../list/section'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { type ChosenScheme, schemeList } from './schemeList'
import { askTheme, currentLayer, haveThemed } from './themeEngine'
import { themeFields } from './themeFields'
import { graphForms, kindOf, type NewTheme } from './themeKinds'
import { type GraphFieldEntry, type OptionEntry, type ThemeEntry, themeMenus } from './themeMenus'
import { themeOptions } from './themeOptions'

type Setting = Extract<ThemeEntry, { set: unknown }>

const layerName = () => currentLayer().name ?? ''

/** The menu of the current layer's kind. Its entries keep their names in every language. */
export const entries = (): readonly ThemeEntry[] => themeMenus[kindOf(currentLayer()) ?? 'THEME_HEATMAP']
export const entryOf = (selectKey: string) => entries().find(({ title }) => title === selectKey)

export const menu = (): ToolbarMenuItem[] => menuItems(entries())
export const menuItems = (entries: readonly ThemeEntry[]): ToolbarMenuItem[] =>
  entries.map((entry) => ({
    key: words().Map_Main_Menu[entry.title],
    selectKey: entry.title,
    action: () => show(entry),
  }))

const termsFor = ({ key, more }: Setting, value: unknown) => ({
  ...more,
  LayerName: layerName(),
  [key]: value,
})

export const set = (entry: Setting, value: unknown) => haveThemed(entry.set, termsFor(entry, value))

/** The menu over the map is for what was chosen last. */
export const noteChoice = (key: string) =>
  ToolbarDispatcher.getParams().getMenuAlertDialogRef?.()?.setMenuType(key)

/** Shows a value that a finger passes. It is no step yet. */
export const tryOut = (entry: Setting, value: unknown) => askTheme(entry.set, termsFor(entry, value), true)

/** Shows a value again that was there before. What refuses it has already said so, and never changed. */
export const giveBack = (entry: Setting, value: unknown) =>
  askTheme(entry.set, termsFor(entry, value)).catch(() => undefined)

export const optionItems = (entry: OptionEntry): ToolbarItem[] =>
  themeOptions(entry.options).map(({ value, title, image }) => ({
    key: String(value),
    title,
    image,
    action: () => {
      noteChoice(String(value))
      return set(entry, value)
    },
  }))

/** The fields that a graph can show. Those that it shows are ticked. */
export async function graphFields(): Promise<ToolbarListSection[]> {
  const { list } = await askTheme<{ list: string[] }>('getGraphExpressions', { LayerName: layerName() })
  return themeFields({ layer: layerName() }, false, ({ expression }) => ({
    isSelected: list.includes(expression),
  }))
}

/** What the toolbar has for an entry that it shows in its box. */
const contents: {
  [View in Exclude<ThemeEntry['view'], 'number' | 'items'>]: (
    entry: Extract<ThemeEntry, { view: View }>,
  ) => Promise<ToolbarVisibleParams> | ToolbarVisibleParams
} = {
  async fields(entry) {
    const present = await askTheme(entry.get, { ...entry.more, LayerName: layerName() })
    const data = await themeFields({ layer: layerName() }, entry.takesTexts ?? false, ({ expression }) => ({
      isSelected: expression === present,
      action: () => set(entry, expression),
    }))
    return { containerType: 'list', data }
  },
  graphFields: async () => ({ containerType: 'selectableList', data: await graphFields() }),
  async schemes(entry) {
    const take = (scheme: ChosenScheme) =>
      typeof scheme === 'string' ? set(entry, scheme) : set({ ...entry, key: 'Colors' }, scheme)
    const giveEach = entry.hasItems ? () => showItems(entry.tool) : undefined
    return { containerType: 'list', data: await schemeList(entry, take, giveEach) }
  },
  options: (entry) => ({ containerType: 'table', data: optionItems(entry) }),
  colors: () => ({ containerType: 'colorTable', data: colors }),
  symbols: () => ({ containerType: 'symbol', data: [] }),
}

/** Opens what changes one thing about the current layer. All shows on the map at once. */
export async function show(entry: ThemeEntry): Promise<unknown> {
  const selectKey = entry.title
  if (entry.view === 'items') return showItems(entry.tool)
  if (entry.view === 'number')
    return GLOBAL.toolBox?.setState({
      isFullScreen: true,
      isTouchProgress: true,
      showMenuDialog: false,
      selectKey,
    })
  const content = contents[entry.view] as (entry: ThemeEntry) => Promise<ToolbarVisibleParams>
  return GLOBAL.toolBox?.setVisible(true, entry.tool, {
    ...(await content(entry)),
    buttons: buttons(),
    isFullScreen: false,
    selectKey,
  })
}

/** The page on which classes are changed one by one. The map is there for it. */
export function showItems(type: string): void {
  GLOBAL.toolBox?.close()
  NavigationService.navigate('CustomModePage', { type })
}

/** The ticked fields of a graph. */
export const setGraphFields = (entry: GraphFieldEntry, selectList: SelectList) =>
  set(entry, Object.values(selectList).flat())

const { CANCEL, MENU, MENU_FLEX, TOOLBAR_COMMIT, THEME_GRAPH_TYPE } = ToolbarBtnType

export const getThemeThreeMenu = (): ToolbarButton[] => [CANCEL, MENU, TOOLBAR_COMMIT]
export const getThemeFourMenu = (): ToolbarButton[] => [CANCEL, MENU, MENU_FLEX, TOOLBAR_COMMIT]
/** Of graphs, whose form can be changed. */
export const getThemeFiveMenu = (): ToolbarButton[] => [
  ...[CANCEL, MENU, MENU_FLEX],
  {
    type: THEME_GRAPH_TYPE,
    title: words().Application.GRAPH_FORM,
    image: getThemeAssets().themeType.theme_graph_type,
    action: switchForms,
  },
  TOOLBAR_COMMIT,
]
const buttons = () =>
  kindOf(currentLayer()) === 'THEME_GRAPH_STYLE' ? getThemeFiveMenu() : getThemeFourMenu()

export const forms = 'MAP_THEME_PARAM_GRAPH_TYPE'

export const formItems = (): ToolbarItem[] =>
  Object.entries<NewTheme>(graphForms).map(([key, { title, icon }]) => ({
    key,
    title: words().Map_Main_Menu[title],
    image: getThemeAssets().themeType[icon],
    action: () => haveThemed('setThemeGraphType', { LayerName: layerName(), ThemeGraphType: key }),
  }))

/** Shows the forms of a graph in one row, or folds it. */
export function switchForms(): unknown {
  const { toolBox } = GLOBAL
  if (toolBox?.state.type === forms && !toolBox.state.showMenuDialog) return toolBox.showBox()
  return toolBox?.setVisible(true, forms, {
    containerType: 'horizontalTable',
    data: formItems(),
    buttons: buttons(),
    isFullScreen: false,
    selectKey: toolBox.state.selectKey,
  })
}

/** Opens the menu of a thematic layer over the map. */
export const openMenu = (layer: LayerRecord) =>
  GLOBAL.toolBox?.setVisible(
    true,
    kindOf(layer) === 'THEME_GRAPH_STYLE' ? 'MAP_THEME_PARAM_GRAPH' : 'MAP_THEME_PARAM',
    { containerType: 'list', height: 0, data: [], buttons: buttons(), showMenuDialog: true },
  )
