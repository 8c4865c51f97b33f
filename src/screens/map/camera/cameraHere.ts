import { words } from '@/language'
import { whyNoCamera } from '@/platform/camera'
import { Toast } from '@/utils/toast'

/** Whether there is a camera to look through. When there is none, or it is forbidden, the user learns which. */
export async function cameraHere(): Promise<boolean> {
  const fault = await whyNoCamera()
  const { ONLY_MAP, CAMERA_DENIED } = words().Application
  if (fault) Toast.show(fault === 'denied' ? CAMERA_DENIED : ONLY_MAP, { duration: 5000 })
  return !fault
}
