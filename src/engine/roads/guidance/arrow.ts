import type { Position } from '../../geometry/types'
import type { OverlayItem } from '../../view/types'

const color = '#1558B0'

/** Points from a place on the map in the direction that leads from `a` to `b`. A lift leads nowhere on the map: a disc. */
export function arrow([x, y]: Position, [a, b]: [Position, Position]): OverlayItem {
  const [east, north] = [b[0] - a[0], b[1] - a[1]]
  if (east === 0 && north === 0)
    return {
      geometry: { type: 'Point', coordinates: [x, y] },
      style: { marker: { color, symbol: 0, size: 7, angle: 0, opacity: 1 } },
    }
  return {
    geometry: {
      type: 'LineString',
      coordinates: [
        [x, y],
        [x + east, y + north],
      ],
    },
    style: { line: { color, symbol: 0, width: 0, opacity: 0 } },
    arrow: true,
  }
}
