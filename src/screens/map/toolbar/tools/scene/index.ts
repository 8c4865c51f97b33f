/*
 * Joins the scene tools into one toolbar module. The type of the toolbar says which tool is
 * running: contentOf picks the buttons and entries for it, and the close hook picks the matching
 * clean-up. Measuring and clipping keep their own state elsewhere, while selecting and circling
 * live here. After the clean-up, close gives touches back to the scene. A tool that is added needs
 * a branch in both contentOf and close.
 */
import { getPublicAssets, getThemeAssets, getToolAssets } from '@/assets'
import { OScene } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import type { ToolbarType } from '@/constants/ToolbarType'
import { words } from '@/language'
import { platform } from '@/platform/platform'
import { setAttributes, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import {
  FunctionModule,
  type ToolbarContent,
  type ToolbarItem,
  type ToolCode,
  type ToolHooks,
} from '../../FunctionModule'
import { measuringButtons } from '../../measuringButtons'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { clipContent, clipMenu, endClipping, isClipping, showOrHideMenu, startClipping } from './clipping'
import { clearMeasure, endMeasuring, isMeasuring, redo, startMeasuring, undo } from './measuring'
import { giveTouchesBack } from './sceneTouch'

const { MAP3D_TOOL, MAP3D_SYMBOL_SELECT, MAP3D_CIRCLEFLY } = ConstToolType

/** Measures in the scene, selects its objects, leads from place to place, cuts it open and flies round a point. */
export const tool3DModule = () =>
  new FunctionModule({
    type: MAP3D_TOOL,
    image: getThemeAssets().functionBar.icon_tool_tools,
    getData: contentOf,
    getMenuData: clipMenu,
    actions: toolAction,
    // A long press arrives here with the circle type; any other call opens the main table.
    action(type) {
      return type === MAP3D_CIRCLEFLY ? circle(this) : this.open()
    },
    getToolbarSize(container, orientation) {
      const height = heights[container]
      // A panel is 220 high upright and 320 in landscape. Containers without an entry in heights
      // get undefined.
      return height ? { height: orientation.startsWith('LANDSCAPE') ? 320 : height } : undefined
    },
  })

/** Of the strip and the panel for the box: as much as possible of the scene stays in sight. */
const heights: Partial<Record<ToolbarType, number>> = { horizontalTable: 96, colorTable: 220 }

function contentOf(type: ToolCode): ToolbarContent {
  if (type === MAP3D_TOOL) return { data: mainTable() }
  if (isMeasuring(type)) return { buttons: measuringButtons({ undo, redo, clear: clearMeasure }) }
  if (isClipping(type)) return clipContent(type)
  if (type === MAP3D_SYMBOL_SELECT) {
    const { cancelSelect } = getToolAssets().tools
    return {
      data: [{ key: 'cancel', title: words().Prompt.CANCEL, image: cancelSelect, action: forgetSelection }],
      buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.SHOW_MAP3D_ATTRIBUTE],
    }
  }
  if (type === MAP3D_CIRCLEFLY) {
    const { icon_play } = getPublicAssets().common
    const title = words().Map_Main_Menu.FLY_AROUND_POINT
    return {
      data: [{ key: 'startFly', title, image: icon_play, action: () => OScene.startCircleFly() }],
      buttons: [ToolbarBtnType.CANCEL, { type: ToolbarBtnType.FLEX, image: getToolAssets().buttons.fold }],
    }
  }
  // A type that belongs to none of the tools gets an empty toolbar.
  return {}
}

function mainTable(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const { tools, scene } = getToolAssets()
  const boxClip = {
    key: 'boxClip',
    title: texts.TOOLS_BOX_CLIP,
    image: scene.boxClip,
    action: startClipping,
  }
  // The table is built at each call, so titles and the platform are read afresh.
  return [
    {
      key: 'distanceMeasure',
      title: texts.TOOLS_DISTANCE_MEASUREMENT,
      image: tools.length,
      action: () => startMeasuring('MAP3D_TOOL_DISTANCEMEASURE'),
    },
    {
      key: 'suerfaceMeasure',
      title: texts.TOOLS_AREA_MEASUREMENT,
      image: tools.area,
      action: () => startMeasuring('MAP3D_TOOL_SUERFACEMEASURE'),
    },
    { key: 'action3d', title: texts.TOOLS_SELECT, image: tools.select, action: startSelecting },
    { key: 'pointAnalyst', title: texts.TOOLS_PATH_ANALYSIS, image: scene.path, action: findPath },
    ...(platform.os === 'ios' ? [] : [boxClip]),
  ]
}

async function startSelecting(): Promise<void> {
  // The remembered action and the one set in the scene must agree; giveTouchesBack later sets both
  // back to PAN3D.
  GLOBAL.action3d = 'PANSELECT3D'
  await OScene.setAction('PANSELECT3D')
  const { setToolbarVisible } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(true, MAP3D_SYMBOL_SELECT, { containerType: 'table', isFullScreen: false })
}

/**
 * Clears both sides: the highlighted objects in the scene and their attributes in the store. It
 * serves the cancel entry as well as closing the tool.
 */
async function forgetSelection(): Promise<void> {
  await OScene.clearSelection()
  await store.dispatch(setAttributes([]))
}

async function findPath(): Promise<void> {
  // The toolbar is hidden before the app navigates to the other screen.
  await ToolbarDispatcher.getParams().setToolbarVisible?.(false)
  NavigationService.navigate('PointAnalyst', { type: 'pointAnalyst' })
}

/** A long press has asked for a flight round its place. */
async function circle(tool: FunctionModule): Promise<void> {
  const present = GLOBAL.toolBox?.state.type ?? ''
  // A box that was cut out with care is worth more than a flight.
  if (isClipping(present)) return void (await OScene.clearCirclePoint())
  // A flight that is already running is only stopped. endCircle would also clear the circle point,
  // and with it the place just pressed. Any other tool is ended in full.
  if (present === MAP3D_CIRCLEFLY) await OScene.stopCircleFly()
  else await GLOBAL.toolBox?.end()
  // Set only after the previous tool has ended, because the close hook sets this to PAN3D and
  // would overwrite an earlier value.
  GLOBAL.action3d = 'PAN3D_FIX'
  await tool.open(MAP3D_CIRCLEFLY, { containerType: 'table', isFullScreen: false })
}

/**
 * Stops the flight before its centre is taken away.
 */
async function endCircle(): Promise<void> {
  await OScene.stopCircleFly()
  await OScene.clearCirclePoint()
}

const toolAction: ToolHooks = {
  menu: (_, selectKey) => showOrHideMenu(selectKey),
  async close(type) {
    // Each branch undoes what its tool has left in the scene. The main table matches none of them
    // and needs no clean-up of its own.
    if (isMeasuring(type)) await endMeasuring()
    else if (isClipping(type)) await endClipping()
    else if (type === MAP3D_SYMBOL_SELECT) await forgetSelection()
    else if (type === MAP3D_CIRCLEFLY) await endCircle()
    // Comes last, so that the scene's touches change hands only when the tool is done with them.
    await giveTouchesBack()
    return false
  },
}
