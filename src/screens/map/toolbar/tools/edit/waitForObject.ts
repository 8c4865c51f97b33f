import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** The next object that is touched will be edited. */
export async function waitForObject(): Promise<void> {
  await OMap.clearSelection()
  await OMap.setAction(Action.SELECT)
  await ToolbarDispatcher.getParams().setToolbarVisible?.(true, ConstToolType.MAP_EDIT_DEFAULT, {
    isFullScreen: false,
  })
}
