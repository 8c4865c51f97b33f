import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'

/**
 * Sets between which scales a layer shows: the greatest N of 1:N, and the least; 0 is no limit. False when it could never
 * show. The user hears how it went.
 */
export async function setScaleLimits(path: string, min: number, max: number): Promise<boolean> {
  const isPossible = !(min && max && min <= max)
  if (isPossible) {
    await OMap.setMinVisibleScale(path, min)
    await OMap.setMaxVisibleScale(path, max)
  }
  Toast.show(isPossible ? words().Prompt.SETTING_SUCCESS : words().Map_Layer.LAYER_SCALE_RANGE_WRONG)
  return isPossible
}
