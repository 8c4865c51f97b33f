import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

const code = 'MAP_TOOL_RECTANGLE_CUT'
export const isCutting = (type: ToolCode): boolean => type === code

/** Lets a finger draw the rectangle that the map is to be cut along. */
export async function startCutting(): Promise<void> {
  const { setToolbarVisible, showFullMap } = ToolbarDispatcher.getParams()
  showFullMap?.(true)
  GLOBAL.MapSurfaceView?.show(true)
  await setToolbarVisible?.(true, code, { isFullScreen: false })
  Toast.show(words().Application.DRAW_RECTANGLE)
}

/** Asks what is to become of each layer. The rectangle stays until the cut is done. */
export function cutRectangle(): void {
  const points = GLOBAL.MapSurfaceView?.getResult() ?? []
  const [start, , end] = points
  const isDrawn = start && end && start.x !== end.x && start.y !== end.y
  if (isDrawn) NavigationService.navigate('MapCut', { points })
  else Toast.show(words().Application.DRAW_RECTANGLE)
}

export function endCutting(): false {
  GLOBAL.MapSurfaceView?.show(false)
  return false
}
