import { Action, OMap, type SelectedLayer, type SelectionHandlers } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { setSelection, store } from '@/store'
import { tellFailure } from '@/utils/whyFailed'
import { StyleUtils } from './StyleUtils'
import { ToolbarDispatcher } from './toolbar/ToolbarDispatcher'

/** Tools that mark the selected objects themselves. */
const ownMarks: readonly unknown[] = [
  ConstToolType.MAP_TOOL_TAGGING_POINT_SELECT,
  ConstToolType.MAP_TOOL_TAGGING_SELECT_BY_RECTANGLE,
]

/** What is selected on the map goes to the store and to the current tool. Without one it is made to be seen. */
export const selectionHandlers: SelectionHandlers = {
  async geometrySelected(event) {
    const { layerInfo, geometryType, id } = event
    await store.dispatch(setSelection([{ layerInfo, geometryType, ids: [id] }]))
    const { type, actions } = ToolbarDispatcher.getData()
    if (actions?.geometrySelected)
      try {
        return await actions.geometrySelected(event)
      } catch (error) {
        return tellFailure(words().Prompt.EDIT_FAILED, error)
      }
    if (!ownMarks.includes(type)) await highlight(layerInfo)
  },
  async geometryMultiSelected(event) {
    const { type, actions } = ToolbarDispatcher.getData()
    if (actions?.geometryMultiSelected) return actions.geometryMultiSelected(event)
    for (const { layerInfo } of event.geometries) await highlight(layerInfo)
    await store.dispatch(setSelection(event.geometries))
    if (type === ConstToolType.MAP_TOOL_SELECT_BY_RECTANGLE) await OMap.setAction(Action.PAN)
  },
}

/** An editable layer would show the handles of its edit in place of the selection. */
async function highlight({ path, editable }: SelectedLayer): Promise<void> {
  if (editable) await OMap.setLayerEditable(path, false)
  StyleUtils.setSelectionStyle(path)
}
