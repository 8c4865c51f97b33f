/*
 * Runs the editing of objects that are on the map already, as a loop: wait for a touch, change the
 * object, then save or drop the change and wait again. The touched object is kept in the
 * dispatcher's data, where commit finds it. The bar shown tells the states apart: the default one
 * while waiting, one per geometry type while editing.
 */
import { getThemeAssets } from '@/assets'
import { GeometryType, OMap, type SelectedObject } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { FunctionModule, type ToolHooks } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { uncoverEdited } from '../../uncoverEdited'
import { editData } from './editData'
import { isSettled } from './isSettled'
import { saveEdit } from './saveEdit'
import { tellMedia } from './tellMedia'
import { waitForObject } from './waitForObject'

const { MAP_EDIT_DEFAULT, MAP_EDIT_POINT, MAP_EDIT_LINE, MAP_EDIT_REGION, MAP_EDIT_TEXT, MAP_EDIT_PLOT } =
  ConstToolType

/** Changes objects that are on the map already. */
export const editModule = () =>
  new FunctionModule({
    type: MAP_EDIT_DEFAULT,
    image: getThemeAssets().functionBar.icon_tool_edit,
    getData: editData,
    actions: editAction,
    async action() {
      ToolbarDispatcher.getParams().showFullMap?.(true)
      await waitForObject()
      Toast.show(words().Prompt.PLEASE_SELECT_OBJECT)
    },
  })

interface Notes {
  /** What was touched last. */
  event: SelectedObject
}

const bars: Record<SelectedObject['geometryType'], string> = {
  [GeometryType.GEOPOINT]: MAP_EDIT_POINT,
  [GeometryType.GEOLINE]: MAP_EDIT_LINE,
  [GeometryType.GEOREGION]: MAP_EDIT_REGION,
  [GeometryType.GEOTEXT]: MAP_EDIT_TEXT,
  [GeometryType.GEOGRAPHICOBJECT]: MAP_EDIT_PLOT,
}

async function leaveObject(): Promise<void> {
  // The edit is dropped before waitForObject clears the selection and sets the action for
  // selecting.
  await OMap.cancel()
  await waitForObject()
}

const editAction: ToolHooks = {
  async geometrySelected(event) {
    ToolbarDispatcher.addData<Notes>({ event })
    await OMap.appointEditGeometry(event.id, event.layerInfo.path)
    await ToolbarDispatcher.getParams().setToolbarVisible?.(true, bars[event.geometryType], {
      isFullScreen: false,
    })
    await uncoverEdited()
  },
  async commit(type) {
    if (type === MAP_EDIT_DEFAULT) return false
    // A failed save leaves the bar and the edit as they are, so that the user can try again;
    // saveEdit or its question has already spoken to them.
    if (!(await saveEdit())) return
    const { event } = ToolbarDispatcher.getData<Notes>()
    // Not awaited, so the next object can be touched meanwhile. tellMedia catches its own errors,
    // so nothing is left unhandled.
    if (event) void tellMedia(event)
    await waitForObject()
  },
  async toolbarBack() {
    // leaveObject runs either here at once or, handed to the question, after the user's answer.
    if (await isSettled(saveEdit, leaveObject)) await leaveObject()
  },
  async close() {
    if (!(await isSettled(saveEdit))) return 'asks'
    await OMap.clearSelection()
    return false
  },
}
