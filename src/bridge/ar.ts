import type { ArState } from '@/engine/ar/types'
import { loadOnce } from './loadOnce'

/** The session in the camera's picture. One for the services and for the views that show it. */
export const arStage = loadOnce(async () => new (await import('@/engine/ar/ArStage')).ArStage())

/** How this device can show things in its camera's picture, or what it lacks. */
export async function arAbility(): Promise<ArState> {
  return (await import('@/engine/ar/supportsAr')).supportsAr()
}
