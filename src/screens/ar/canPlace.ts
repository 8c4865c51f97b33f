import { arAbility } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { Toast } from '@/utils/toast'

/** Whether things can be measured and placed in the camera's picture. Otherwise the user learns what this device lacks. */
export async function canPlace(): Promise<boolean> {
  const { kind, fault = '' } = await arAbility()
  if (kind) return true
  const { Prompt, Application } = words()
  const reasons: Record<string, string> = {
    camera_missing: Application.ONLY_MAP,
    camera_denied: Application.CAMERA_DENIED,
    motion_missing: Application.NO_MOTION_SENSORS,
  }
  Toast.show(reasons[fault] ?? Prompt.DONOT_SUPPORT_ARCORE, { duration: 5000 })
  return false
}
