import type { Weather } from '@/engine/ar/weather/Weather'

let started: Promise<Weather> | undefined

/** The effects over the camera's picture. One for the service and for the view that shows them. */
export function weather(): Promise<Weather> {
  started ??= import('@/engine/ar/weather/Weather').then(({ Weather }) => new Weather())
  return started
}
