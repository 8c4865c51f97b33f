/*
 * Works out what the overlay draws of a plot object at one moment, from how it stands at rest and
 * the pose of that moment. An object without a shape becomes a moved and resized marker; of the
 * others the control points are moved, and the growth goes along in `plot.moment`. Nothing is kept
 * between calls, so moments can be asked for in any order.
 */
import type { ObjectStyle, Style } from '../../document/style'
import type { Geometry, Line, Position } from '../../geometry/types'
import type { MarkerSymbol } from '../../symbols/types'
import type { OverlayItem } from '../../view/types'
import type { PlotLook } from '../PlotLook'
import { middleOf } from '../track'
import { colorText } from './packedColor'
import type { Pose } from './types'

/** A plot object as it stands on the map when nothing plays. */
export interface Standing {
  /** In the map's system. */
  points: Line
  look: PlotLook
  style: Pick<Style, 'marker' | 'line'>
}

/** A plot object at one moment of a play; none while it isn't seen. */
export function movingItem({ points, look, style }: Standing, pose: Pose): OverlayItem[] {
  // Leaving here also keeps `edged` from dividing by a size that scale or growth has brought to
  // zero.
  if (pose.opacity <= 0 || pose.scale <= 0 || pose.grown <= 0) return []
  const inks = inksAt(style, pose)
  if (!look.shape) {
    const [[x, y]] = points
    const geometry: Geometry = { type: 'Point', coordinates: [x + pose.shift[0], y + pose.shift[1]] }
    const marker = {
      ...inks.marker,
      size: style.marker.size * pose.scale * pose.grown,
      angle: style.marker.angle - pose.turn,
    }
    const drawn = look.marker && edged(look.marker, marker.size, pose)
    return [{ geometry, style: { marker, plot: { ...look, marker: drawn } } }]
  }
  const middle = middleOf(points)
  const moved = points.map((point) => placed(point, middle, pose))
  // Keys that the pose doesn't set are left out. A line of 0.7 posed at 1 gets an edge of 0.3, a
  // thinner pose gets 0.
  const moment = {
    grown: pose.grown,
    ...(pose.lineWidth !== undefined && { edge: Math.max(0, pose.lineWidth - style.line.width) }),
    ...(pose.surroundLineWidth !== undefined && { rimWidth: pose.surroundLineWidth }),
    ...(pose.surroundLineColor !== undefined && { rimColor: colorText(pose.surroundLineColor) }),
  }
  const plot = { ...look, moment }
  return [{ geometry: { type: 'LineString', coordinates: moved }, style: { line: inks.line, plot } }]
}

/**
 * Turns clockwise, with y upwards: at turn 90 and scale 2, a point 1 east of the middle lands 2
 * south of it. The shift comes last, so it is neither turned nor scaled.
 */
function placed([x, y]: Position, [left, bottom]: Position, { turn, scale, shift }: Pose): Position {
  const angle = (turn * Math.PI) / 180
  const [cos, sin] = [scale * Math.cos(angle), scale * Math.sin(angle)]
  const [east, north] = [x - left, y - bottom]
  return [left + east * cos + north * sin + shift[0], bottom - east * sin + north * cos + shift[1]]
}

function inksAt(
  { marker, line }: Standing['style'],
  pose: Pose,
): Pick<Required<ObjectStyle>, 'marker' | 'line'> & Standing['style'] {
  // Black is 0, so only a missing colour may fall through to the next.
  const color = pose.color ?? pose.lineColor
  const ink = color === undefined ? {} : { color: colorText(color) }
  return {
    marker: { ...marker, ...ink, opacity: marker.opacity * pose.opacity },
    line: { ...line, ...ink, width: pose.lineWidth ?? line.width, opacity: line.opacity * pose.opacity },
  }
}

/** A badge has lines, too: the edge of its face, and the rim around it, which it begins with. */
function edged(symbol: MarkerSymbol, size: number, pose: Pose): MarkerSymbol {
  const { lineWidth, surroundLineWidth, surroundLineColor } = pose
  if (lineWidth === undefined && surroundLineWidth === undefined && surroundLineColor === undefined)
    return symbol
  // The size already holds scale and growth, so lines keep their width while the badge grows: a
  // box of 48 gives 4 units at size 12, but 2 at size 24.
  const units = symbol.box / size
  const paths = symbol.paths.map((path, place) => {
    if (place === 0) {
      const fill = surroundLineColor === undefined ? path.fill : colorText(surroundLineColor)
      // A width of 0 spreads to nothing, and the path keeps its own stroke.
      return { ...path, fill, ...(surroundLineWidth && { stroke: fill, width: surroundLineWidth * units }) }
    }
    return path.fill === 'color' && lineWidth ? { ...path, stroke: 'color', width: lineWidth * units } : path
  })
  return { ...symbol, paths }
}
