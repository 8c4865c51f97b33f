import geodesic from 'geographiclib-geodesic'
import type { Line } from './types'

/** Metres along a line of longitudes and latitudes, on the ellipsoid. */
export function lineLength(line: Line): number {
  let length = 0
  for (let i = 1; i < line.length; i++) {
    const [[ax, ay], [bx, by]] = [line[i - 1], line[i]]
    length += geodesic.Geodesic.WGS84.Inverse(ay, ax, by, bx, geodesic.Geodesic.DISTANCE).s12!
  }
  return length
}
