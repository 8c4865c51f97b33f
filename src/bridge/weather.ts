import { loadOnce } from './loadOnce'

/** The effects over the camera's picture. One for the service and for the view that shows them. */
export const weather = loadOnce(async () => new (await import('@/engine/ar/weather/Weather')).Weather())
