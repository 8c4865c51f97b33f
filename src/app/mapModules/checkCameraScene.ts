import { OAIDetectView, OMap } from '@/bridge/EngineBridge'
import { getLanguage } from '@/language'
import { orientation } from '@/platform/orientation'
import { Toast } from '@/utils/toast'

/** Whether this device can show maps in the camera picture. When it can't, the user is told why. */
export async function checkCameraScene(language: string): Promise<boolean> {
  const { MAP_AR_DONT_SUPPORT_DEVICE, MAP_AR_CAMERA_EXCEPTION } = getLanguage(language).Map_Main_Menu
  const checks = [
    ['checkIfAvailable', MAP_AR_DONT_SUPPORT_DEVICE],
    ['checkIfSensorsAvailable', MAP_AR_DONT_SUPPORT_DEVICE],
    ['checkIfCameraAvailable', MAP_AR_CAMERA_EXCEPTION],
  ] as const
  for (const [check, text] of checks) {
    const isFine = await OAIDetectView[check]!<boolean>().catch(() => false)
    if (isFine) continue
    Toast.show(text)
    return false
  }
  void OMap.setDynamicviewsetVisible(false)
  void orientation.lock('PORTRAIT')
  return true
}
