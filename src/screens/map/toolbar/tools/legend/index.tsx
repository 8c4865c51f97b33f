/*
 * Opens the legend over the map and connects the toolbar's colour table, sliders, corner picker
 * and visibility button to its look. The look lives in the store, and each control writes there
 * through changeLegend and reads back through legendLook. The entries of legendMenu decide which
 * control a menu item opens. If the legend was hidden at the start, the looks before and after
 * showing it are noted, and close compares them to find out whether anything was changed.
 */
import { getPublicAssets, getThemeAssets } from '@/assets'
import { ConstToolType } from '@/constants/ConstToolType'
import { colors } from '@/constants/colors'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { initialLegend, type Legend } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import {
  FunctionModule,
  type ToolbarButton,
  type ToolbarMenuItem,
  type ToolHooks,
} from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { switchMenu } from '../style/switchMenu'
import { CornerPicker } from './CornerPicker'
import { changeLegend, legendLook } from './legendLook'
import { type LegendNumber, legendMenu } from './legendMenu'

interface Notes {
  /** The legend was hidden: how it looked then, and as the tool has shown it. */
  look?: { hidden: Legend; shown: Legend }
}

/**
 * Shows the legend over the map and changes its look. Every change is kept at once, also when the tool is cancelled. Whoever
 * has only looked has the map back as it was.
 */
export const legendModule = () =>
  new FunctionModule({
    type: ConstToolType.LEGEND,
    image: getThemeAssets().setting.icon_legend,
    getData: (type) =>
      type === ConstToolType.LEGEND_POSITION
        ? { data: [], buttons: buttons(), customView: () => <CornerPicker cancel={leaveCorners} /> }
        : { data: colors, buttons: buttons() },
    getMenuData: menu,
    actions: legendAction,
    async action() {
      const hidden = legendLook()
      // A hidden legend is shown with the initial look, not with its own: a width of 100 set
      // earlier gives way to the initial width. Closing without a change brings the old look back.
      if (!hidden.isShow) changeLegend({ ...initialLegend, isShow: true })
      // The shown look is read back from the store because close compares the object itself, not
      // its values. It must be read after changeLegend and before the user can change anything.
      const look = hidden.isShow ? undefined : { hidden, shown: legendLook() }
      await this.open(undefined, { containerType: 'colorTable', isFullScreen: false })
      ToolbarDispatcher.addData<Notes>({ look })
      NavigationService.navigate('MapView')
    },
  })

function buttons(): ToolbarButton[] {
  const { VISIBLE, NOT_VISIBLE } = words().Map_Layer
  const { tools_legend_on, tools_legend_off } = getPublicAssets().mapTools
  // Type and picture tell the present state, while the title names what a tap will do: a legend
  // that is shown has the "on" picture and the title for hiding it.
  const toggle = legendLook().isShow
    ? { type: ToolbarBtnType.VISIBLE, title: NOT_VISIBLE, image: tools_legend_on }
    : { type: ToolbarBtnType.NOT_VISIBLE, title: VISIBLE, image: tools_legend_off }
  return [
    ToolbarBtnType.CANCEL,
    { ...toggle, action: showOrHide },
    ToolbarBtnType.MENU,
    ToolbarBtnType.MENU_FLEX,
    ToolbarBtnType.TOOLBAR_COMMIT,
  ]
}

function showOrHide(): void {
  changeLegend({ isShow: !legendLook().isShow })
  // The buttons are built from the stored look, so they have to be rebuilt after the change, not
  // before.
  GLOBAL.toolBox?.setState({ buttons: buttons() })
}

function menu(): ToolbarMenuItem[] {
  return legendMenu.map((entry) => ({
    key: words().Map_Main_Menu[entry.title],
    selectKey: entry.title,
    action() {
      const selectKey = entry.title
      // Entries with a number need no other bar: the menu closes and the slider takes over for the
      // key. The width, for instance, runs from 20 to 100 %.
      if ('number' in entry)
        return GLOBAL.toolBox?.setState({
          isFullScreen: true,
          isTouchProgress: true,
          showMenuDialog: false,
          selectKey,
        })
      // The entry that names the legend tool itself gets the colour table; the other one gets the
      // picker, for which getData supplies the corners.
      const containerType = entry.tool === ConstToolType.LEGEND ? 'colorTable' : 'picker'
      return GLOBAL.toolBox?.setVisible(true, entry.tool, { containerType, isFullScreen: false, selectKey })
    },
  }))
}

/** Back to the menu, over the folded table of colours. */
function leaveCorners(): void {
  // State is merged, so the corner picker would stay if customView weren't cleared by name.
  GLOBAL.toolBox?.setState({
    type: ConstToolType.LEGEND,
    containerType: 'colorTable',
    data: colors,
    customView: undefined,
    height: ToolbarDispatcher.getToolbarSize('colorTable').height,
    boxHeight: 0,
    isFullScreen: true,
    showMenuDialog: true,
  })
}

/**
 * Finds 'LEGEND_WIDTH' with its number widthPercent, but gives undefined for the colour and the
 * position, which have no slider.
 */
const sliderOf = (selectKey: string) =>
  legendMenu.find((entry): entry is LegendNumber => entry.title === selectKey && 'number' in entry)

function setNumber(value: number, selectKey: string): void {
  const slider = sliderOf(selectKey)
  // The entry names the field to write: 3 for 'LEGEND_COLUMN' becomes { column: 3 }. This serves
  // trying and setting alike, so values are stored while the finger still moves. The range is not
  // checked here.
  if (slider) changeLegend({ [slider.number]: value })
}

const legendAction: ToolHooks = {
  close() {
    const { look } = ToolbarDispatcher.getData<Notes>()
    // changeLegend builds a new object each time, so the same object means that nothing was
    // touched. Choosing a colour and then the former one again counts as a change, and the legend
    // stays.
    if (look && legendLook() === look.shown) changeLegend(look.hidden)
    return false
  },
  menu: (_, selectKey, toolbar) => switchMenu(sliderOf(selectKey) !== undefined, toolbar),
  // The word "white" is answered in hex notation; hex values pass unchanged.
  getChosen: () => legendLook().backgroundColor.replace('white', '#FFFFFF'),
  colorAction: ({ key }) => changeLegend({ backgroundColor: key }),
  getTouchProgressInfo(selectKey) {
    const slider = sliderOf(selectKey)
    if (!slider) return undefined
    const { title, number, range, unit } = slider
    return { value: legendLook()[number], range, unit, title: words().Map_Main_Menu[title] }
  },
  tryTouchProgressInfo: setNumber,
  setTouchProgressInfo: setNumber,
}
