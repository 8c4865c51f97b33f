import geodesic from 'geographiclib-geodesic'
import { piecesOf, type Region } from './region'
import type { Line } from './types'

/** Square metres that a region of longitudes and latitudes covers, on the ellipsoid. */
export function regionArea(region: Region): number {
  return piecesOf(region)
    .map(([outer, ...holes]) => ringSize(outer) - holes.reduce((sum, hole) => sum + ringSize(hole), 0))
    .reduce((sum, area) => sum + area, 0)
}

function ringSize(ring: Line): number {
  const polygon = geodesic.Geodesic.WGS84.Polygon(false)
  for (const [longitude, latitude] of ring.slice(0, -1)) polygon.AddPoint(latitude, longitude)
  return Math.abs(polygon.Compute(false, true).area!)
}
