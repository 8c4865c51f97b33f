import { OMap } from '@/bridge/EngineBridge'
import { placeDigits } from './numberText'

/** How many decimals of a coordinate somebody reads on the open map. */
export async function digitsOnMap(): Promise<number> {
  const [{ left, right }, scale] = await Promise.all([OMap.getMapViewBounds(), OMap.getMapScale()])
  // A screen has some ten centimetres: so much ground within so few units is measured in degrees.
  return Number(scale) / (right - left) > 10_000 ? placeDigits.degrees : placeDigits.metres
}
