import type { Feature } from '../data/types'
import type { Geometry } from '../geometry/types'
import { controlLine, controlPoints, plotGeometry } from './plotGeometry'

/** What fingers take hold of: of a plot symbol its control points, of all else the shape itself. */
export const gripOf = ({ geometry, style }: Feature): Geometry | null =>
  geometry && style?.plot ? controlLine(geometry) : geometry

/** The ways between the system that an object is kept in and the plane of the map. */
interface Ways {
  toMap(geometry: Geometry): Geometry
  fromMap(geometry: Geometry): Geometry
}

/** The object once fingers have left its grip so: a plot symbol takes a new form. */
export function withGrip(feature: Feature, grip: Geometry, { toMap, fromMap }: Ways): Feature {
  const { plot } = feature.style ?? {}
  const geometry = plot ? fromMap(plotGeometry(plot, controlPoints(toMap(grip)))) : grip
  return { ...feature, geometry }
}
