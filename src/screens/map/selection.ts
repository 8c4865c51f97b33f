import {
  Action,
  OMap,
  type SelectedLayer,
  type SelectedObject,
  type SelectionHandlers,
} from '@/bridge/EngineBridge'
import { setSelection, store } from '@/store'
import { StyleUtils } from '@/utils/StyleUtils'

/** What the tool at work may want to know of the selection. */
export interface SelectingTool {
  type?: string
  actions?: SelectionHandlers
}

/** Tools that mark the selected objects themselves. */
const ownMarks = ['MAP_TOOL_TAGGING_POINT_SELECT', 'MAP_TOOL_TAGGING_SELECT_BY_RECTANGLE']
const oneRectangle = 'MAP_TOOL_SELECT_BY_RECTANGLE'

export function selectionHandlers(currentTool: () => SelectingTool | undefined): SelectionHandlers {
  return {
    async geometrySelected(event: SelectedObject) {
      const { layerInfo, geometryType, id } = event
      await store.dispatch(setSelection([{ layerInfo, geometryType, ids: [id] }]))
      const tool = currentTool()
      if (tool?.actions?.geometrySelected) return tool.actions.geometrySelected(event)
      if (!ownMarks.includes(tool?.type ?? '')) await highlight(layerInfo)
    },
    async geometryMultiSelected(event) {
      const tool = currentTool()
      if (tool?.actions?.geometryMultiSelected) return tool.actions.geometryMultiSelected(event)
      for (const { layerInfo } of event.geometries) await highlight(layerInfo)
      await store.dispatch(setSelection(event.geometries))
      if (tool?.type === oneRectangle) await OMap.setAction(Action.PAN)
    },
  }
}

/** Shows what is selected. An editable layer would show the handles of its edit in place of that. */
async function highlight({ path, editable }: SelectedLayer): Promise<void> {
  if (editable) await OMap.setLayerEditable(path, false)
  StyleUtils.setSelectionStyle(path)
}
