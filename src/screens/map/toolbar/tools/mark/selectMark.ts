import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { setSelection, store } from '@/store'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** The next mark that is touched will be edited. */
export async function waitForMark(): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  await OMap.clearSelection()
  await store.dispatch(setSelection())
  // Whoever has chosen another layer for marks means its objects.
  const { takesMarks } = store.getState().layers.currentLayer
  await OMap.setAction(Action.SELECT, takesMarks ? undefined : 'mark')
  showFullMap?.(true)
  await setToolbarVisible?.(true, ConstToolType.MAP_MARKS_TAGGING_SELECT, { isFullScreen: false })
}

export async function selectMark(): Promise<void> {
  await waitForMark()
  Toast.show(words().Application.TAP_MARK)
}
