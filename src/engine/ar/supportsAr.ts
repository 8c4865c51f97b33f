import { whyNoCamera } from '@/platform/camera'
import { hasMotionSensors } from '@/platform/motion'
import type { ArState } from './types'

/** How this device can show things in its camera's picture, or what it lacks, as far as it tells beforehand. */
export async function supportsAr(): Promise<ArState> {
  if (await navigator.xr?.isSessionSupported('immersive-ar').catch(() => false)) return { kind: 'tracked' }
  const fault = await whyNoCamera()
  if (fault) return { fault: `camera_${fault}` }
  return (await hasMotionSensors()) ? { kind: 'sensors' } : { fault: 'motion_missing' }
}
