import { carried } from '@/engine/geometry/carried'
import { transformer } from '@/engine/geometry/crs'
import { millimetre } from '@/engine/geometry/millimetre'
import type { CoordinateSystem, Geometry } from '@/engine/geometry/types'

/** The same shape in the numbers of another system; its lines keep their way. */
export function laidIn(geometry: Geometry, from: CoordinateSystem, to: CoordinateSystem): Geometry {
  const way = transformer(from, to)
  return way ? carried(geometry, way, 10 * millimetre(to)) : geometry
}
