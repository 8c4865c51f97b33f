/*
 * Runs the tool for marks, which both draws new ones and edits those on the map. Starting it
 * settles the layer for the marks and shows the list; touching a mark notes it in markNotes and
 * opens the bar for its geometry type. The colour, font and number controls work on that noted
 * mark. Whether saving means a drawing or an edit is decided from the type of the bar.
 */
import { getThemeAssets } from '@/assets'
import { GeometryType, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { setToolbarStatus, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { StyleUtils } from '../../../StyleUtils'
import { FunctionModule, type ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { uncoverEdited } from '../../uncoverEdited'
import { isSettled } from '../edit/isSettled'
import { saveEdit } from '../edit/saveEdit'
import { tellMedia } from '../edit/tellMedia'
import { chooseLayerForMarks, sayWhereMarksGo } from './layerForMarks'
import { markData } from './markData'
import { markNotes } from './markNotes'
import { isNumber, readNumber, writeNumber } from './markNumbers'
import { saveDrawing } from './saveDrawing'
import { waitForMark } from './selectMark'
import { setMarkColor } from './setMarkColor'
import { styleMenu } from './taggingStyleTables'

const { MAP_MARKS, MAP_MARKS_DRAW } = ConstToolType

/** Draws marks, and changes those that are there. */
export const markModule = () =>
  new FunctionModule({
    type: MAP_MARKS,
    image: getThemeAssets().functionBar.icon_tool_mark,
    getData: markData,
    getMenuData: (type) => styleMenu(String(type)),
    actions: markAction,
    async action() {
      const { showFullMap, setToolbarVisible, marksShown } = ToolbarDispatcher.getParams()
      showFullMap?.(true)
      await marksShown?.()
      // The layer is chosen before the user is told where marks go, and only once the marks are
      // shown.
      await chooseLayerForMarks()
      sayWhereMarksGo(MAP_MARKS)
      await store.dispatch(setToolbarStatus({ canUndo: false, canRedo: false }))
      await setToolbarVisible?.(true, MAP_MARKS)
    },
  })

const editBars: Record<number, string> = {
  [GeometryType.GEOPOINT]: ConstToolType.MAP_MARKS_TAGGING_EDIT_POINT,
  [GeometryType.GEOLINE]: ConstToolType.MAP_MARKS_TAGGING_EDIT_LINE,
  [GeometryType.GEOREGION]: ConstToolType.MAP_MARKS_TAGGING_EDIT_REGION,
  [GeometryType.GEOTEXT]: ConstToolType.MAP_MARKS_TAGGING_EDIT_TEXT,
}

const saveFor = (type: unknown) => (type === MAP_MARKS_DRAW ? saveDrawing : saveEdit)

async function leaveMark(): Promise<void> {
  await OMap.cancel()
  await waitForMark()
}

const markAction: ToolHooks = {
  async geometrySelected(event) {
    const { type, setToolbarVisible } = ToolbarDispatcher.getParams()
    const bar = editBars[event.geometryType]
    // Touches are ignored while drawing, and so are geometry types without a bar of their own,
    // such as plotted symbols.
    if (!bar || String(type).startsWith(MAP_MARKS_DRAW)) return
    const { path } = event.layerInfo
    // Only tagging and CAD layers count as having styles. A line in a layer of another type gets
    // the line bar with "_NOSTYLE" added.
    const hasStyle = /^(TAGGING|CAD)LAYER$/.test(LayerUtils.getLayerType(event.layerInfo))
    // Noted before the first await, so that the bar opened below already finds its mark.
    markNotes.mark = event
    if (hasStyle) StyleUtils.setSingleSelectionStyle(path)
    await OMap.appointEditGeometry(event.id, path)
    await setToolbarVisible?.(true, hasStyle ? bar : `${bar}_NOSTYLE`, { isFullScreen: false })
    await uncoverEdited()
  },
  async commit(type) {
    const isSaved = await saveFor(type)()
    // After a drawing is saved its bar stays open for the next one. A failed save stays too, with
    // the edit still on the map.
    if (type === MAP_MARKS_DRAW || !isSaved) return
    const { mark } = markNotes
    if (mark) void tellMedia(mark)
    await waitForMark()
  },
  async toolbarBack() {
    // leaveMark is also given to the question, so it runs here only if there was nothing to ask.
    if (await isSettled(saveEdit, leaveMark)) await leaveMark()
  },
  async close(type) {
    // While the question is open the selection is kept, since the edit may still be saved.
    if (!(await isSettled(saveFor(type)))) return 'asks'
    await OMap.clearSelection()
    return false
  },
  menu(_, selectKey, { showBox, setData }) {
    // The menu button toggles. For a number, an open menu gives way to the slider and the next tap
    // brings the menu back, full screen both times. For other keys, closing the menu uncovers the
    // box and ends full screen. A toolbar that isn't there counts as a closed menu.
    const isShown = GLOBAL.toolBox?.state.showMenuDialog ?? false
    if (isNumber(selectKey))
      return setData({ isFullScreen: true, showMenuDialog: !isShown, isTouchProgress: isShown })
    showBox()
    setData({ isFullScreen: !isShown, showMenuDialog: !isShown, isTouchProgress: false })
  },
  // This and the two below do nothing as long as no mark has been noted.
  colorAction: ({ type, key }) => markNotes.mark && setMarkColor(String(type), key, markNotes.mark),
  getTouchProgressInfo: (bar) => markNotes.mark && readNumber(bar, markNotes.mark),
  setTouchProgressInfo: (value, bar) => markNotes.mark && writeNumber(bar, value, markNotes.mark),
}
