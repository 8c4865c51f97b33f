import type { Line } from '../geometry/types'
import { drawGrown } from './drawGrown'
import { drawShape, type ShapeName } from './shapes'
import type { Drawn } from './types'

const forms = new Map<string, Drawn>()
const most = 300

/**
 * A symbol as seen from its first point, for points in layout units. While it only moves, or the map under it, its form
 * stays as it was worked out.
 */
export function formOf(shape: ShapeName, points: Line, grown = 1): Drawn {
  const [[left, bottom]] = points
  const seen = points.map(([x, y]) => [x - left, y - bottom])
  // What grows has another form in every picture.
  if (grown < 1) return drawGrown(shape, seen, grown)
  const key = [shape, ...seen.flat().map((units) => Math.round(64 * units))].join()
  const known = forms.get(key)
  if (known) return known
  const form = drawShape(shape, seen)
  if (forms.size >= most) forms.clear()
  forms.set(key, form)
  return form
}
