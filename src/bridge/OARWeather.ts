import { forward } from './operations'

/** Weather over the camera's picture. An effect is named by the path of its film; without one it is drawn. */
export const OARWeather = forward('OARWeather', { setWeather: [], showWeather: [true], onDestroy: [] })
