import { cameraHere } from '@/screens/map/camera/cameraHere'
import { GLOBAL } from '@/utils/GLOBAL'

/** Decides whether the map begins in the camera's picture. Without a camera it opens all the same, as a map. */
export async function checkCameraScene(): Promise<boolean> {
  GLOBAL.showAIDetect = await cameraHere()
  return true
}
