import type { ArStage } from '@/engine/ar/ArStage'
import type { ArState } from '@/engine/ar/types'

let started: Promise<ArStage> | undefined

/** The session in the camera's picture. One for the services and for the views that show it. */
export function arStage(): Promise<ArStage> {
  started ??= import('@/engine/ar/ArStage').then(({ ArStage }) => new ArStage())
  return started
}

/** How this device can show things in its camera's picture, or what it lacks. */
export async function arAbility(): Promise<ArState> {
  return (await import('@/engine/ar/supportsAr')).supportsAr()
}
