/*
 * Defines the toolbar module that makes and changes thematic maps, and the hooks the toolbar
 * calls. Content is picked by tool code; most hooks turn the selected key into a menu entry with
 * entryOf and act on that entry's view, so number entries go to the slider while colours and graph
 * fields are set from lists. The slider hooks share keptNumber in ToolbarDispatcher:
 * getTouchProgressInfo writes it, and setTouchProgressInfo needs it when a value is refused.
 * layerListAction enters the same menus from the list of layers.
 */
import { getThemeAssets } from '@/assets'
import { type LayerRecord, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { screen } from '@/utils/screen'
import { Toast } from '@/utils/toast'
import { layerTitle } from '../../../layerTitle'
import { FunctionModule, type ToolbarContent, type ToolCode, type ToolHooks } from '../../FunctionModule'
import type { ToolbarRow } from '../../list/section'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { datasetList } from '../addData/showDatasets'
import { switchMenu } from '../style/switchMenu'
import {
  entryOf,
  forms,
  giveBack,
  menu,
  noteChoice,
  openMenu,
  set,
  setGraphFields,
  show,
  tryOut,
} from './changeTheme'
import { showAgain } from './createTheme'
import { themeData } from './themeData'
import { themeEditors } from './themeEditors'
import { askTheme, currentLayer } from './themeEngine'
import { kindOf } from './themeKinds'
import type { NumberEntry } from './themeMenus'

const { MAP_THEME_CREATE, MAP_THEME_START_CREATE, MAP_THEME_ADD_DATASET, MAP_THEME_PARAM_CREATE_EXPRESSION } =
  ConstToolType

/** The names of the kinds are long: they stand in few columns, which scroll where there are too many. */
function sizeForNames(orientation: string) {
  const height = screen.getScreenHeight(orientation)
  // A picture above two lines.
  const rowHeight = 40 + letters(34)
  // Eight rows at most, and no more than 84 percent of the screen. If letters(34) gives 34, a row
  // is 74: a screen of 800 gets a box of 592 with 8 rows, a screen of 600 a box of 504 with 6
  // rows.
  const box = Math.min(8 * rowHeight, 0.84 * height)
  if (!orientation.startsWith('LANDSCAPE'))
    return { column: 3, row: Math.floor(box / rowHeight), height: box }
  // In landscape the returned height is counted from the columns, not the rows: four times
  // letters(136) on a screen above 600, three times otherwise.
  const [column, row] = height > 600 ? [4, 6] : [3, 4]
  return { column, row, height: column * letters(136) }
}

/** Makes thematic maps out of datasets and layers, and changes them. */
export const themeModule = () =>
  new FunctionModule({
    type: MAP_THEME_CREATE,
    image: getThemeAssets().functionBar.icon_tool_thematic,
    ...themeToolbarData,
    getToolbarSize: (container, orientation, { data = [] }) =>
      container === 'table' && data.length > 20 ? sizeForNames(orientation) : undefined,
    actions: themeAction,
    action() {
      return this.open(undefined, { containerType: 'table' })
    },
  })

export const themeToolbarData = {
  getData(type: ToolCode): ToolbarContent {
    if (type === MAP_THEME_START_CREATE) return themeData.getThemeMapStartCreate(type)
    if (type === 'MAP_THEME_PARAM' || type === 'MAP_THEME_PARAM_GRAPH')
      return themeData.getThemeMapParam(type)
    // Any code not matched above counts as a step of creating a map.
    return themeData.getThemeMapCreate(type)
  },
  getMenuData: menu,
  /** What a datasource file holds, to be ticked. */
  getDatasets: async (type: ToolCode, datasource: ToolbarRow): Promise<ToolbarContent> =>
    type === MAP_THEME_ADD_DATASET ? datasetList(datasource) : { data: [], buttons: [] },
}

/**
 * Gives the entry only if it is a number, so that the slider hooks can leave at once for every
 * other key.
 */
const sliderOf = (selectKey: string) => {
  const entry = entryOf(selectKey)
  return entry?.view === 'number' ? entry : undefined
}

/**
 * LayerName stands after the spread, so the current layer wins over a name in more.
 */
const presentNumber = ({ get, more }: NumberEntry) =>
  askTheme<number>(get, { ...more, LayerName: currentLayer().name })

export const themeAction = {
  ...themeEditors,
  // Ticked fields are stored first, and reach the map only if the open entry is graphFields and
  // belongs to the calling tool. Without a selectList the row's own action runs, and the list is
  // refreshed only when that gives exactly true and the row has an expression.
  async listAction(type, { item, selectList, refreshList }) {
    if (selectList) {
      ToolbarDispatcher.addData({ selectList })
      const entry = entryOf(GLOBAL.toolBox?.state.selectKey ?? '')
      if (entry?.view === 'graphFields' && entry.tool === type) await setGraphFields(entry, selectList)
      return
    }
    if ((await item.action?.()) === true && item.expression) refreshList(item.expression)
  },
  colorAction({ key }) {
    noteChoice(key)
    const entry = entryOf(GLOBAL.toolBox?.state.selectKey ?? '')
    return entry?.view === 'colors' && set(entry, key)
  },
  toolbarBack: showAgain,
  /** The back key goes where the arrow goes. */
  close: (type) => type === MAP_THEME_PARAM_CREATE_EXPRESSION && showAgain(),
  menu: (_, selectKey, toolbar) => switchMenu(sliderOf(selectKey) !== undefined, toolbar),
  // For a number entry this is a switch: the slider opens if it was away and goes if it was there.
  // Other entries turn the slider off and show the box instead.
  showMenuBox(type, selectKey, { showBox, setData }) {
    const entry = entryOf(selectKey)
    if (type === forms && entry) return show(entry)
    const isTouchProgress = entry?.view === 'number' && !GLOBAL.toolBox?.state.isTouchProgress
    setData({ isTouchProgress, isFullScreen: isTouchProgress, showMenuDialog: false })
    if (entry?.view !== 'number') showBox()
  },
  async getTouchProgressInfo(selectKey) {
    const slider = sliderOf(selectKey)
    if (!slider) return undefined
    const { title, range, unit } = slider
    const value = await presentNumber(slider)
    ToolbarDispatcher.addData({ keptNumber: value })
    return { value, range, unit, title: words().Map_Main_Menu[title] }
  },
  tryTouchProgressInfo(value, selectKey) {
    const slider = sliderOf(selectKey)
    return slider && tryOut(slider, value)
  },
  // Returns the number the slider has to stand on. With 5 kept and 9 refused, the map is given 5
  // again and 5 is returned.
  async setTouchProgressInfo(value, selectKey) {
    const slider = sliderOf(selectKey)
    if (!slider) return
    const { keptNumber } = ToolbarDispatcher.getData<{ keptNumber: number }>()
    if (!(await set(slider, value))) {
      // The map shows what the finger has passed on its way.
      await giveBack(slider, keptNumber)
      return keptNumber
    }
    // The engine may settle on another number than the one sent, so it is asked again. If 9
    // classes were wanted and 6 came out, the user is told, and 6 becomes the number to go back
    // to.
    const taken = await presentNumber(slider)
    if (slider.title === 'RANGE_COUNT' && taken < value) Toast.show(words().Application.THEME_FEWER_CLASSES)
    ToolbarDispatcher.addData({ keptNumber: taken })
    return taken
  },
  /** A thematic layer was tapped in the list of layers, or is to be styled. It is the current one. */
  async layerListAction(layer: LayerRecord) {
    if (!kindOf(layer)) return Toast.show(words().Prompt.CURRENT_LAYER_DOSE_NOT_SUPPORT_MODIFICATION)
    themeModule().setModuleData('MAP_THEME_PARAM')
    // The map is written down before openMenu, so that the kept XML holds its state from before
    // any change.
    ToolbarDispatcher.addData({ mapXml: await OMap.mapToXml() })
    GLOBAL.toolBox?.showFullMap()
    NavigationService.navigate('MapView')
    await openMenu(layer)
    Toast.show(`${words().Prompt.THE_CURRENT_LAYER}  ${isolated(layerTitle(layer))}`)
  },
} satisfies ToolHooks & { layerListAction: unknown }
