import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { setSelection, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

/** The next mark that is touched will be edited. */
export async function waitForMark(): Promise<void> {
  const { showFullMap, setToolbarVisible } = ToolbarDispatcher.getParams()
  await OMap.clearSelection()
  await store.dispatch(setSelection())
  await OMap.setAction(Action.SELECT)
  showFullMap?.(true)
  await setToolbarVisible?.(true, ConstToolType.MAP_MARKS_TAGGING_SELECT, { isFullScreen: false })
}

export async function selectMark(): Promise<void> {
  await waitForMark()
  Toast.show(
    GLOBAL.language === 'CN'
      ? '点击要编辑的标注，文字可点击任意处'
      : 'Tap a mark to edit it, a text anywhere on it',
  )
}
