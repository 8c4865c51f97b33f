/*
 * Lets the user select objects on the map by tapping or by drawing a rectangle, and leads to their
 * attributes. The table of actions decides both which codes count as selecting tools and what the
 * fingers do in them. The selection is held twice, in the store and in the engine, and leaving or
 * cancelling empties both.
 */
import { Action, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { setSelection, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** What fingers do on the map for each way to select. */
const actions = {
  MAP_TOOL_POINT_SELECT: Action.SELECT,
  MAP_TOOL_TAGGING_POINT_SELECT: Action.SELECT,
  MAP_TOOL_SELECT_BY_RECTANGLE: Action.SELECT_BY_RECTANGLE,
  MAP_TOOL_TAGGING_SELECT_BY_RECTANGLE: Action.SELECT_BY_RECTANGLE,
} as const

type SelectingTool = keyof typeof actions
export const isSelecting = (type: ToolCode): type is SelectingTool => type in actions

/** Lets the fingers select. Whoever comes back to the tool from another page calls it again. */
export const select = (type: ToolCode) => isSelecting(type) && OMap.setAction(actions[type])

export async function startSelecting(type: SelectingTool): Promise<void> {
  const { setToolbarVisible, showFullMap } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  // The finger action is set only after the toolbar is open.
  await setToolbarVisible?.(true, type, { containerType: 'table', isFullScreen: false })
  await select(type)
  // A tap needs no hint; a rectangle does.
  if (actions[type] === Action.SELECT_BY_RECTANGLE) Toast.show(words().Application.DRAW_RECTANGLE)
}

async function forgetSelection(): Promise<void> {
  await store.dispatch(setSelection([]))
  await OMap.clearSelection()
}

/**
 * The tool stays open: once the selection is gone, the fingers get their action again.
 */
export async function cancelSelect(): Promise<void> {
  await forgetSelection()
  await select(ToolbarDispatcher.getParams().type ?? '')
}

export async function endSelecting(): Promise<false> {
  await forgetSelection()
  return false
}

/** Opens the attributes of what is selected. */
export async function showAttribute(preType: ToolCode): Promise<void> {
  // A layer can be listed with no ids left. Such entries don't count as a selection.
  const selected = store.getState().layers.selection.filter(({ ids }) => ids.length > 0)
  if (selected.length === 0) return Toast.show(words().Prompt.NON_SELECTED_OBJ)
  // When nothing is noted here, the parameter is left out altogether rather than passed as
  // undefined.
  const selectionAttribute = GLOBAL.SelectedSelectionAttribute
  NavigationService.navigate('LayerSelectionAttribute', {
    preType,
    ...(selectionAttribute && { selectionAttribute }),
  })
}
