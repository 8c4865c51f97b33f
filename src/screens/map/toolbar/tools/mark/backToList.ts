import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** Leaves a drawing for the list of what can be drawn. */
export async function backToList(): Promise<void> {
  await OMap.setAction(Action.PAN)
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_MARKS)
}
