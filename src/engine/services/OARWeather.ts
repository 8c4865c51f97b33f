import type { Weather } from '../ar/weather/Weather'

/** Snow, leaves and clouds over the camera's picture. */
export const createOARWeather = (weather: Weather) => ({
  setWeather: (path: string) => weather.set(path),
  showWeather: async (isVisible: boolean) => weather.show(isVisible),
  onDestroy: async () => weather.end(),
})
