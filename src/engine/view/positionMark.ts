import geodesic from 'geographiclib-geodesic'
import type { Fix } from '@/platform/position'
import type { Position } from '../geometry/types'
import { ringSign } from '../symbols/signs'
import type { OverlayItem } from './types'

/** The group of overlay items that shows it. */
export const ownPosition = 'own position'

const corners = 72

/**
 * A dot where the device is, in a circle that holds it: as many metres on the ground as the receiver says, whatever the
 * map's projection makes of them. An `old` position is grey: the device may be elsewhere by now. While somebody works on
 * objects where they stand, the dot is a ring that hides none.
 */
export function positionMark(
  { longitude, latitude, accuracy }: Fix,
  onMap: (position: Position) => Position,
  { isOld = false, isRing = false } = {},
): OverlayItem[] {
  const color = isOld ? '#6B7280' : '#1A73E8'
  const ring = Array.from({ length: corners + 1 }, (_, n) => {
    const { lon2, lat2 } = geodesic.Geodesic.WGS84.Direct(latitude, longitude, (n % corners) * 5, accuracy)
    return onMap([lon2!, lat2!])
  })
  const sign = (size: number, ink: string, symbol = 0): OverlayItem => ({
    geometry: { type: 'Point', coordinates: onMap([longitude, latitude]) },
    style: { marker: { symbol, size, color: ink, angle: 0, opacity: 1 } },
  })
  const around: OverlayItem = {
    geometry: { type: 'Polygon', coordinates: [ring] },
    style: {
      fill: { symbol: 0, color, back: null, opacity: 0.14 },
      line: { symbol: 0, width: 0.3, color, opacity: 0.7 },
    },
  }
  const marks = isRing ? [sign(11, color, ringSign)] : [sign(6.5, '#FFFFFF'), sign(4.8, color)]
  return accuracy > 0 ? [around, ...marks] : marks
}
