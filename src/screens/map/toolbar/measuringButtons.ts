/*
 * Builds the row of buttons that goes with a measurement: cancel as a bare type, then undo, redo
 * and clear, each wired to a step that the caller hands in.
 */
import { getToolAssets } from '@/assets'
import { ToolbarBtnType } from '@/constants/ToolbarBtnType'
import { words } from '@/language'
import type { ToolbarButton, ToolCode } from './FunctionModule'

interface Steps {
  undo(type: ToolCode): unknown
  redo(type: ToolCode): unknown
  clear(type: ToolCode): unknown
}

/** Below a measurement, on a map as in a scene. */
export const measuringButtons = ({ undo, redo, clear }: Steps): ToolbarButton[] => [
  ToolbarBtnType.CANCEL,
  { type: ToolbarBtnType.UNDO, action: undo },
  { type: ToolbarBtnType.REDO, action: redo },
  {
    type: ToolbarBtnType.MEASURE_CLEAR,
    title: words().Analyst_Labels.CLEAR,
    image: getToolAssets().buttons.clear,
    action: clear,
  },
]
