import type { Geometry, Position } from '@/engine/geometry/types'

const perDegree = 111_200
const narrower = Math.cos((50 * Math.PI) / 180)

/** Degrees and metres; true enough for one town. */
export const metres = {
  from: ([x, y]: Position): Position => [x * perDegree * narrower, y * perDegree],
  to: ([x, y]: Position): Position => [x / perDegree / narrower, y / perDegree],
}

/** A line, or the outer edge of a region. */
export function positionsOf(geometry: Geometry | null): Position[] {
  if (geometry?.type === 'LineString') return geometry.coordinates
  if (geometry?.type === 'Polygon') return geometry.coordinates[0]!
  throw new Error(`No ${geometry?.type} was expected`)
}
