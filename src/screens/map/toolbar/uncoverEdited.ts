import { OMap } from '@/bridge/EngineBridge'
import { orientation } from '@/platform/orientation'
import { GLOBAL } from '@/utils/GLOBAL'
import { edgeSize } from './ToolbarBottomButtons'

/** The tools of an edit take half of a phone. What is edited moves to the half that is left. */
export async function uncoverEdited(): Promise<void> {
  const { toolBox } = GLOBAL
  if (!toolBox) return
  const covered = toolBox.state.boxHeight + edgeSize()
  const across = orientation.currentSide().startsWith('LANDSCAPE')
  await OMap.uncoverEdited(across ? covered : 0, across ? 0 : covered)
}
