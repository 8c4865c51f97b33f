/*
 * Defines the toolbar tool that changes the look of a layer. Its action first lets other tools
 * take the layer, then opens a panel chosen by the type of the layer's data, or leads to the list
 * of layers when there is none. After that, the title of a menu entry, passed around as
 * `selectKey`, joins the menu, the slider and the engine's operations. The hooks read the current
 * layer from the store at each call, so they follow it when it changes.
 */
import { getThemeAssets } from '@/assets'
import { DatasetType, type LayerRecord, OCartography, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolbarMenuItem, type ToolHooks } from '../../FunctionModule'
import type { ToolbarVisibleParams } from '../../ToolBarShell'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { colorTables } from './colorTables'
import { fontTable } from './fontTable'
import { openOther } from './openOther'
import { type SliderEntry, styleMenus } from './styleTables'
import { switchMenu } from './switchMenu'

type Layer = Partial<LayerRecord>

/** Changes how the current layer looks. Every change shows on the map at once. */
export const styleModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_STYLE,
    image: getThemeAssets().functionBar.icon_tool_style,
    // A type that is neither the font table nor a colour tool, such as GRID_STYLE, gets an empty
    // list.
    getData: (type) => ({
      data: type === ConstToolType.TEXTFONT ? fontTable() : (colorTables[type]?.data ?? []),
      buttons: [
        ToolbarBtnType.CANCEL,
        ToolbarBtnType.MENU,
        ToolbarBtnType.MENU_FLEX,
        ToolbarBtnType.TOOLBAR_COMMIT,
      ],
    }),
    getMenuData: menu,
    actions: styleAction,
    async action() {
      // Until then the current layer may still change, below an open panel.
      await ToolbarDispatcher.getParams().marksShown?.()
      const layer = currentLayer()
      // Comes before the check below, which refuses thematic layers and pictures even when another
      // tool can restyle them.
      if (await openOther(layer)) return
      if (canBeStyled(layer)) return restyle(layer)
      NavigationService.navigate('LayerManager')
      Toast.show(words().Prompt.THE_CURRENT_LAYER_CANNOT_BE_STYLED)
    },
  })

const currentLayer = (): Layer => store.getState().layers.currentLayer

/** A folded panel, with nothing in it but the menu over the map. */
const folded = { containerType: 'list', height: 0 } as const
const ofGrid = { type: ConstToolType.GRID_STYLE, ...folded, isFullScreen: false }

/**
 * These keys also decide which layers can be styled at all. A type added here needs its entries in
 * `styleMenus` too, or its menu is empty.
 */
const firstPanels: Partial<Record<string | number, { type: string } & ToolbarVisibleParams>> = {
  [DatasetType.POINT]: { type: ConstToolType.MAP_STYLE, containerType: 'symbol', isFullScreen: false },
  [DatasetType.LINE]: { type: ConstToolType.MAP_STYLE, containerType: 'symbol', isFullScreen: false },
  [DatasetType.REGION]: { type: ConstToolType.MAP_STYLE, containerType: 'symbol', isFullScreen: false },
  [DatasetType.TEXT]: {
    type: ConstToolType.MAP_STYLE,
    ...folded,
    isFullScreen: true,
    showMenuDialog: true,
  },
  [DatasetType.GRID]: ofGrid,
  [DatasetType.DEM]: ofGrid,
}

/** Where the style of a layer says its symbol. */
const symbolParts: Partial<Record<string | number, 'marker' | 'line' | 'fill'>> = {
  [DatasetType.POINT]: 'marker',
  [DatasetType.LINE]: 'line',
  [DatasetType.REGION]: 'fill',
}

/**
 * A layer that doesn't say its `themeType` counts as thematic and is refused. With GRID and 0 the
 * answer is true; with GRID alone the default of 1 makes it false.
 */
const canBeStyled = ({ type = '', themeType = 1, isHeatmap }: Layer) =>
  themeType <= 0 && !isHeatmap && firstPanels[type] !== undefined

async function restyle({ type = '' }: Layer): Promise<void> {
  styleModule().setModuleData()
  // There is an entry because both callers have asked `canBeStyled` about this layer before.
  const { type: tool, ...options } = firstPanels[type]!
  GLOBAL.toolBox?.showFullMap()
  await GLOBAL.toolBox?.setVisible(true, tool, options)
}

function menu(): ToolbarMenuItem[] {
  return (styleMenus[currentLayer().type ?? ''] ?? []).map((entry) => ({
    key: words().Map_Main_Menu[entry.title],
    selectKey: entry.title,
    action() {
      const selectKey = entry.title
      if ('tool' in entry)
        return GLOBAL.toolBox?.setVisible(true, entry.tool, {
          containerType: entry.container,
          isFullScreen: false,
          selectKey,
        })
      // A slider needs no new panel. The flags put it in place of the menu, and `selectKey` tells
      // the hooks below which number it moves.
      GLOBAL.toolBox?.setState({
        isFullScreen: true,
        isTouchProgress: true,
        showMenuDialog: false,
        selectKey,
      })
    },
  }))
}

function sliderOf(selectKey: string): SliderEntry | undefined {
  // Titles are unique only within one menu: STYLE_TRANSPARENCY means MarkerAlpha for points,
  // FillOpaqueRate for regions and GridOpaqueRate for grids. So the search starts from the type of
  // the current layer. An entry that opens a panel gives undefined.
  const entry = styleMenus[currentLayer().type ?? '']?.find(({ title }) => title === selectKey)
  return entry && 'number' in entry ? entry : undefined
}

function setNumber(value: number, selectKey: string, isTrial: boolean) {
  const slider = sliderOf(selectKey)
  // Puts the operation's name together: MarkerSize calls `setMarkerSize`. Each name in
  // `StyleNumber` therefore needs a matching "get…" and "set…" in the engine. Without a slider
  // nothing is called.
  return slider && OCartography[`set${slider.number}`](value, currentLayer().name ?? '', isTrial)
}

const styleAction = {
  menu: (_, selectKey, toolbar) => switchMenu(sliderOf(selectKey) !== undefined, toolbar),
  colorAction: ({ type, key, layerName }) => colorTables[type]?.set(key, layerName),
  async getChosen(tool) {
    const { name = '', type = '' } = currentLayer()
    const { style } = await OCartography.getLayerStyle(name)
    const part = symbolParts[type]
    if (!style || !part) return undefined
    // The symbol panel runs under MAP_STYLE, which has no colour table, so it gets the symbol. For
    // a line, LINECOLOR_SET gives `line.color` and MAP_STYLE gives `line.symbol`.
    return tool in colorTables ? colorTables[tool]?.of(style) : style[part].symbol
  },
  async getTouchProgressInfo(selectKey) {
    const slider = sliderOf(selectKey)
    if (!slider) return undefined
    const { title, number, range, unit } = slider
    const value = await OCartography[`get${number}`](currentLayer().name ?? '')
    return { value, range, unit, title: words().Map_Main_Menu[title] }
  },
  // Differs from the final setting below only in the trial flag that goes to the engine.
  tryTouchProgressInfo: (value, selectKey) => setNumber(value, selectKey, true),
  setTouchProgressInfo: (value, selectKey) => setNumber(value, selectKey, false),
  /** A layer was tapped in the list of layers. */
  async layerListAction(layer: LayerRecord) {
    if (!canBeStyled(layer)) return Toast.show(words().Prompt.THE_CURRENT_LAYER_CANNOT_BE_STYLED)
    void OMap.setLayerEditable(layer.path, true)
    GLOBAL.toolBox?.showFullMap()
    NavigationService.navigate('MapView')
    await restyle(layer)
  },
} satisfies ToolHooks & { layerListAction: unknown }
