import { isPlaced, transformer, wgs84 } from '../../geometry/crs'
import { mapPositions } from '../../geometry/mapPositions'
import type { CoordinateSystem, Geometry, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { areNumbers } from '../unplacedObjects'

/** The way of a dataset to longitude and latitude, for formats that know nothing else; null when it has these. */
export function toWorld({
  name,
  crs,
}: {
  name: string
  crs: CoordinateSystem
}): ((position: Position) => Position) | null {
  if (isPlaced(crs)) return transformer(crs, wgs84)
  throw new DataError(
    'Unplaced',
    `Nobody knows where ${name} lies, and this format needs longitude and latitude`,
  )
}

/** A shape in longitude and latitude; none where a position has no place in these. */
export function inWorld(geometry: Geometry | null, way: ReturnType<typeof toWorld>): Geometry | null {
  if (!geometry || !way) return geometry
  const moved = mapPositions(geometry, way)
  return areNumbers(moved.coordinates) ? moved : null
}
