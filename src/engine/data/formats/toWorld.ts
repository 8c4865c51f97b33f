import { isPlaced, transformer, wgs84 } from '../../geometry/crs'
import type { CoordinateSystem, Position } from '../../geometry/types'
import { DataError } from '../DataError'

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
