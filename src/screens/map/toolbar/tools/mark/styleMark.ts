import { Action, OMap } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

const { MAP_MARKS_TAGGING_EDIT, MAP_MARKS_TAGGING_STYLE, MAP_MARKS_TAGGING_STYLE_TEXT } = ConstToolType

/** From the edit of a mark to its style: first its symbol, or for a text all that can be changed. */
export async function styleMark(): Promise<void> {
  const { type = '', setToolbarVisible } = ToolbarDispatcher.getParams()
  const bar = String(type).replace(MAP_MARKS_TAGGING_EDIT, MAP_MARKS_TAGGING_STYLE)
  const isText = bar === MAP_MARKS_TAGGING_STYLE_TEXT
  await OMap.setAction(Action.PAN)
  // What marks it as selected would hide its colours.
  await OMap.clearSelection()
  await setToolbarVisible?.(
    true,
    bar,
    isText ? { showMenuDialog: true } : { containerType: 'symbol', isFullScreen: false, selectKey: bar },
  )
}
