import { isClosed, linesOf } from '../geometry/lines'
import { type Region, regionOf } from '../geometry/region'
import { simplify } from '../geometry/simplify'
import type { Geometry, Line } from '../geometry/types'
import type { PlotLook } from './PlotLook'
import { drawShape } from './shapes'
import { reach } from './track'

/**
 * A plot symbol as data keep it: a point, or lines. The first line runs through the control points, the others are the
 * outline, so that the symbol is found wherever it is seen, also by programs that know nothing of it. All in the plane of
 * the map.
 */
export function plotGeometry({ shape }: Pick<PlotLook, 'shape'>, points: Line): Geometry {
  if (!shape) return { type: 'Point', coordinates: points[points.length - 1] }
  const { soft = [], line = [], solid = [], over = [] } = drawShape(shape, points)
  const faces = over.map(({ face }) => face)
  // Whoever needs every curve draws it anew.
  const fine = reach(points) / 600
  const outline = new Map(
    [...soft, ...line, ...solid, ...faces].map((part) => [String(part), simplify(part, fine)]),
  )
  return { type: 'MultiLineString', coordinates: [points, ...outline.values()] }
}

/** The points that somebody tapped, out of such a geometry. */
export const controlPoints = (geometry: Geometry): Line => linesOf(geometry)[0]

/** What fingers take hold of: a point, or the line through the control points. */
export function controlLine(geometry: Geometry): Geometry {
  return geometry.type === 'Point' ? geometry : { type: 'LineString', coordinates: controlPoints(geometry) }
}

/** The faces of a symbol, or null when it has none. */
export function plotFaces(geometry: Geometry): Region | null {
  const outline = linesOf(geometry).slice(1)
  return regionOf(outline.filter(isClosed).map((ring) => [ring]))
}
