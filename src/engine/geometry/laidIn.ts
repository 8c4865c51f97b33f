import { carried } from './carried'
import { transformer } from './crs'
import { millimetre } from './millimetre'
import type { CoordinateSystem, Geometry } from './types'

/** The same shape in the numbers of another system; its lines keep their way. */
export function laidIn(geometry: Geometry, from: CoordinateSystem, to: CoordinateSystem): Geometry {
  const way = transformer(from, to)
  return way ? carried(geometry, way, 10 * millimetre(to)) : geometry
}
