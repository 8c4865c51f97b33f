/*
 * Gathers the tools of one toolbar menu and passes control to the module that runs the chosen one.
 * The tool code decides everything: contentOf uses it to pick the entries and buttons to show, and
 * toolAction uses it to pick what happens on closing and committing. The main table starts the
 * tools; once a tool has opened the toolbar under its own code, the same predicates recognise it
 * in both places. A new tool therefore needs its branch in contentOf as well as in close.
 */
import { getThemeAssets, getToolAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import {
  FunctionModule,
  type ToolbarContent,
  type ToolbarItem,
  type ToolCode,
  type ToolHooks,
} from '../../FunctionModule'
import { measuringButtons } from '../../measuringButtons'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { captureImage, makeTour, takesPhotos, whyNoPhotos } from './capturing'
import { cutRectangle, endCutting, isCutting, startCutting } from './cutting'
import { endIndoorRoads, indoorRoadItems, isIndoorRoads } from './indoorRoads'
import { clearMeasure, endMeasuring, isMeasuring, redo, startMeasuring, undo } from './measuring'
import {
  endPictureColors,
  isPictureColors,
  matchPictureStyle,
  pickerData,
  pictureButtons,
  pictureColorHooks,
  pictureMenu,
} from './pictureColors'
import { cancelSelect, endSelecting, isSelecting, select, showAttribute, startSelecting } from './selecting'

/** Measures on the map, selects its objects, shows all of it and tries out other colours. */
export const toolModule = () =>
  new FunctionModule({
    type: ConstToolType.MAP_TOOLS,
    image: getThemeAssets().functionBar.icon_tool_tools,
    getData: contentOf,
    getMenuData: (type) => (type === ConstToolType.MAP_TOOL_STYLE_TRANSFER ? pictureMenu() : []),
    actions: toolAction,
    // Waits for marksShown before opening, because mainTable asks takesPhotos just once, while it
    // builds the entries. Opened earlier, the camera entry could be disabled on the strength of a
    // layer that is about to change.
    async action() {
      // Only then it is known whether the current layer takes photos.
      await ToolbarDispatcher.getParams().marksShown?.()
      return this.open()
    },
  })

/**
 * The first branch that fits wins, and a code that none of them knows ends with an empty row of
 * buttons instead of an error.
 */
function contentOf(type: ToolCode): ToolbarContent {
  if (type === ConstToolType.MAP_TOOLS) return { data: mainTable() }
  if (isMeasuring(type)) return { buttons: measuringButtons({ undo, redo, clear: clearMeasure }) }
  if (isSelecting(type)) return selectionContent()
  if (type === ConstToolType.MAP_TOOL_STYLE_TRANSFER_PICKER)
    return { data: pickerData(), buttons: pictureButtons() }
  if (isIndoorRoads(type)) return { data: indoorRoadItems(type), buttons: [ToolbarBtnType.CANCEL] }
  // Drawing the rectangle does not finish the tool, so it needs a commit button, which leads to
  // cutRectangle by way of toolAction.
  if (isCutting(type)) return { buttons: [ToolbarBtnType.CANCEL, ToolbarBtnType.TOOLBAR_COMMIT] }
  return { buttons: isPictureColors(type) ? pictureButtons() : [] }
}

/**
 * Built anew on each call, so that titles and the state of the camera entry fit the moment. Indoor
 * roads have no entry here, although contentOf and close know their codes.
 */
function mainTable(): ToolbarItem[] {
  const texts = words().Map_Main_Menu
  const icons = getToolAssets().tools
  return [
    {
      key: 'distanceComput',
      title: texts.TOOLS_DISTANCE_MEASUREMENT,
      image: icons.length,
      action: () => startMeasuring('MAP_TOOL_MEASURE_LENGTH'),
    },
    {
      key: 'coverComput',
      title: texts.TOOLS_AREA_MEASUREMENT,
      image: icons.area,
      action: () => startMeasuring('MAP_TOOL_MEASURE_AREA'),
    },
    {
      key: 'azimuthComput',
      title: texts.TOOLS_AZIMUTH_MEASUREMENT,
      image: icons.azimuth,
      action: () => startMeasuring('MAP_TOOL_MEASURE_ANGLE'),
    },
    {
      key: 'pointSelect',
      title: texts.TOOLS_SELECT,
      image: icons.select,
      action: () => startSelecting('MAP_TOOL_TAGGING_POINT_SELECT'),
    },
    {
      key: 'selectByRectangle',
      title: texts.TOOLS_RECTANGLE_SELECT,
      image: icons.selectRectangle,
      action: () => startSelecting('MAP_TOOL_TAGGING_SELECT_BY_RECTANGLE'),
    },
    { key: 'viewEntire', title: texts.FULL_SCREEN, image: icons.wholeMap, action: viewEntire },
    {
      key: 'rectangularCut',
      title: texts.TOOLS_RECTANGLE_CLIP,
      image: icons.rectangleCut,
      action: startCutting,
    },
    {
      key: 'captureImage',
      title: texts.CAMERA,
      image: icons.camera,
      disable: takesPhotos() ? undefined : whyNoPhotos(),
      action: captureImage,
    },
    { key: 'tour', title: texts.TOUR, image: icons.tour, action: makeTour },
    {
      key: 'matchPictureStyle',
      title: texts.STYLE_TRANSFER,
      image: icons.colours,
      action: matchPictureStyle,
    },
  ]
}

/**
 * There are two ways to cancel here: the entry in the table runs cancelSelect, while the CANCEL
 * button is one of the toolbar's own types and brings no action along.
 */
function selectionContent(): ToolbarContent {
  const { CANCEL } = words().Prompt
  const image = getToolAssets().tools.cancelSelect
  return {
    data: [{ key: 'CANCEL_SELECT', title: CANCEL, image, action: cancelSelect }],
    buttons: [
      ToolbarBtnType.CANCEL,
      {
        type: ToolbarBtnType.SHOW_ATTRIBUTE,
        title: words().Map_Label.ATTRIBUTE,
        image: getToolAssets().buttons.attribute,
        action: showAttribute,
      },
    ],
  }
}

async function viewEntire(): Promise<void> {
  // The map goes to what can be seen, so first without the menu.
  await GLOBAL.toolBox?.setVisible(false)
  // Has to be finished before the floor is asked for, as the answer depends on what is in view.
  // Where there is no floor, changeFloorID gets an empty string.
  await OMap.viewEntire()
  // Another building may be in view now, or none.
  ToolbarDispatcher.getParams().changeFloorID?.((await OMap.getCurrentFloorID()) || '')
}

/**
 * The hooks for picture colours are spread first, so select, close and commit below take
 * precedence over hooks of the same name among them.
 */
const toolAction = {
  ...pictureColorHooks,
  select,
  // Hands on whatever the tool's own ending returns, which is false for measuring and cutting but
  // may be 'asks' for indoor roads. That answer must not be dropped here. A code without a tool
  // gives false.
  close(type) {
    if (isMeasuring(type)) return endMeasuring()
    if (isSelecting(type)) return endSelecting()
    if (isCutting(type)) return endCutting()
    if (isIndoorRoads(type)) return endIndoorRoads()
    return isPictureColors(type) && endPictureColors(false)
  },
  // For a cut this merely opens the next screen or repeats the hint, and the rectangle stays. For
  // picture colours it ends the tool, with true where close passes false.
  commit: (type) => (isCutting(type) ? cutRectangle() : isPictureColors(type) && endPictureColors(true)),
} satisfies ToolHooks
