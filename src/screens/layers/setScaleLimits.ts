import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { succeeds } from '@/utils/whyFailed'

/**
 * Sets between which scales a layer shows: the greatest N of 1:N, and the least; 0 is no limit. False when nothing was
 * set, such as limits between which it could never show. The user hears how it went.
 */
export async function setScaleLimits(path: string, min: number, max: number): Promise<boolean> {
  const { Prompt, Map_Layer } = words()
  if (min && max && min <= max) {
    Toast.show(Map_Layer.LAYER_SCALE_RANGE_WRONG)
    return false
  }
  const set = async () => {
    await OMap.setMinVisibleScale(path, min)
    await OMap.setMaxVisibleScale(path, max)
    return true
  }
  if (!(await succeeds(set(), Prompt.SETTING_FAILED))) return false
  Toast.show(Prompt.SETTING_SUCCESS)
  return true
}
