import { separation } from '../../geometry/nearest'
import type { Position } from '../../geometry/types'
import type { OverlayItem } from '../../view/types'

/** Layout units ahead and to the right of the place where somebody is. */
const shape = [
  [20, 0],
  [-14, 13],
  [-6, 0],
  [-14, -13],
  [20, 0],
]

/**
 * Points from a place on the map in the direction that leads from `a` to `b`. `pixel` is how much of the map one layout
 * unit shows. Somebody in a lift goes nowhere on the map: a disc.
 */
export function arrow([x, y]: Position, [a, b]: [Position, Position], pixel: number): OverlayItem {
  const ink = { color: '#1558B0', opacity: 1 }
  const far = separation(a, b)
  if (!(far > 0))
    return {
      geometry: { type: 'Point', coordinates: [x, y] },
      style: { marker: { ...ink, symbol: 0, size: 7, angle: 0 } },
    }
  const [east, north] = [(b[0] - a[0]) / far, (b[1] - a[1]) / far]
  const ring = shape.map(([ahead, right]) => [
    x + pixel * (ahead * east + right * north),
    y + pixel * (ahead * north - right * east),
  ])
  return {
    geometry: { type: 'Polygon', coordinates: [ring] },
    style: {
      fill: { ...ink, symbol: 0, back: null },
      line: { symbol: 0, width: 0.7, color: '#FFFFFF', opacity: 1 },
    },
  }
}
