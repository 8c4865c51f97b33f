/*
 * Leads from drawing a mark back to the list of marks, with showList run at once if nothing is
 * unsaved, or else handed to the question to follow the answer.
 */
import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { isSettled } from '../edit/isSettled'
import { sayWhereMarksGo } from './layerForMarks'
import { saveDrawing } from './saveDrawing'

/** Leaves a drawing for the list of what can be drawn. */
export async function backToList(): Promise<void> {
  if (await isSettled(saveDrawing, showList)) await showList()
}

async function showList(): Promise<void> {
  // Panning replaces the drawing action before the list appears.
  await OMap.setAction(Action.PAN)
  sayWhereMarksGo(ConstToolType.MAP_MARKS)
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_MARKS)
}
