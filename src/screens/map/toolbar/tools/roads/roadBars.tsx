/*
 * Builds the content of the toolbar for each code of the road tool. The list of datasets is a view
 * of its own; the other codes get large items above a common row of buttons. The items call
 * `roadAction`, whose `showRoads` puts the bar up again when something has changed. A bar is thus
 * a picture of one moment and doesn't update itself.
 */
import { getPublicAssets, getToolAssets } from '@/assets'
import { OCollector, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import type { ToolbarButton, ToolbarContent, ToolbarItem, ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { LineDatasetSwitchView } from './LineDatasetSwitchView'
import { buttonOf, imageOf, isRoadMethod, roadMethods, titleOf } from './methods'
import { roadAction } from './roadAction'

const { MAP_INCREMENT_GPS_POINT, MAP_INCREMENT_GPS_TRACK, MAP_INCREMENT_CHANGE_METHOD } = ConstToolType

/** What the toolbar shows for each code of the tool. */
export async function roadBars(type: ToolCode): Promise<ToolbarContent> {
  if (type === ConstToolType.MAP_INCREMENT_CHANGE_NETWORK) {
    // Asked anew each time the content is built, so the view starts with the datasets as they are
    // now.
    const datasets = await OMap.getLineDataset()
    return { data: [], buttons: [], customView: () => <LineDatasetSwitchView datasets={datasets} /> }
  }
  const items = type === MAP_INCREMENT_CHANGE_METHOD ? methodItems() : itemsFor(type)
  // A code that is no method of collecting gets no items, but still the row of buttons.
  return { data: items.map((item) => ({ ...item, size: 'large' })), buttons: buttons(type) }
}

const methodItems = (): ToolbarItem[] =>
  roadMethods.map((method) => ({
    key: method,
    title: titleOf(method),
    image: imageOf(method),
    // Each item carries its own method, as the bar shown at that time has the list's code and
    // can't tell.
    action: () => roadAction.methodSelected(method),
  }))

function itemsFor(type: ToolCode): ToolbarItem[] {
  // This also narrows the type for the comparisons below.
  if (!isRoadMethod(type)) return []
  const texts = words().Map_Main_Menu
  const icons = getToolAssets().collection
  const { increment_add_point } = getPublicAssets().navigation
  const { undo, redo, addPoint, start, stop, cancel, submit } = roadAction
  const steps: ToolbarItem[] = [
    { key: 'UNDO', title: texts.COLLECTION_UNDO, image: icons.undo, action: undo },
    { key: 'REDO', title: texts.COLLECTION_REDO, image: icons.redo, action: redo },
  ]
  const add = {
    key: 'ADD',
    title: texts.MAP_INCREMENT_ADD_POINT,
    image: increment_add_point,
    action: addPoint,
  }
  const { IS_RECORDING, NOT_RECORDING } = words().Application
  // Read once per build. After starting or stopping, the bar has to be built again, or the wrong
  // one of the two buttons stays disabled.
  const isRecording = OCollector.getTrackTime() !== undefined
  const track: ToolbarItem[] = [
    {
      key: 'START',
      title: texts.MAP_INCREMENT_START,
      image: isRecording ? icons.recording : icons.start,
      disable: isRecording ? IS_RECORDING : undefined,
      // `start` also waits for the search for a position, which may take long. `void` keeps that
      // promise from the toolbar.
      action: () => void start(),
    },
    {
      key: 'STOP',
      title: texts.MAP_INCREMENT_STOP,
      image: icons.stop,
      disable: isRecording ? undefined : NOT_RECORDING,
      action: stop,
    },
  ]
  // The track has no steps to undo, only start and stop. With cancel and submit added, track bars
  // and bars by hand have four items, the one for single points five.
  const first =
    type === MAP_INCREMENT_GPS_TRACK ? track : type === MAP_INCREMENT_GPS_POINT ? [...steps, add] : steps
  return [
    ...first,
    { key: 'CANCEL', title: texts.MAP_INCREMENT_CANCEL, image: icons.cancel, action: cancel },
    { key: 'SUBMIT', title: texts.MAP_INCREMENT_COMMIT, image: icons.submit, action: submit },
  ]
}

function buttons(type: ToolCode): ToolbarButton[] {
  const { increment_switch_network, btn_increment_topo_edit } = getPublicAssets().navigation
  // The list of methods shows the one that it was opened from.
  const method = isRoadMethod(type) ? type : ToolbarDispatcher.getParams().type
  // If neither the new code nor the bar that was up is a method, the method button falls back to
  // the picture of the track.
  return [
    ToolbarBtnType.CANCEL,
    {
      type: 'datasets',
      title: words().Prompt.SWITCH_LINE,
      image: increment_switch_network,
      action: roadAction.changeNetwork,
    },
    {
      type: MAP_INCREMENT_CHANGE_METHOD,
      title: words().Map_Main_Menu.THEME_METHOD,
      image: buttonOf(isRoadMethod(method) ? method : MAP_INCREMENT_GPS_TRACK),
      action: roadAction.changeMethod,
    },
    { type: ToolbarBtnType.FLEX, image: getToolAssets().buttons.fold },
    {
      type: 'clean',
      title: words().Map_Main_Menu.OBJ_EDIT,
      image: btn_increment_topo_edit,
      action: roadAction.topoEdit,
    },
  ]
}
