import geodesic from 'geographiclib-geodesic'
import type { Position } from './types'

/** Degrees from north, clockwise, 0 to 360, in which `to` is seen from `from`: longitudes and latitudes. */
export function azimuth(from: Position, to: Position): number {
  const way = geodesic.Geodesic.WGS84.Inverse(from[1], from[0], to[1], to[0], geodesic.Geodesic.AZIMUTH)
  return (way.azi1! + 360) % 360
}
