import type { Feature } from '../data/types'
import { perMillimetre } from '../symbols/paths'
import type { EditLayer } from './EditLayer'

/** How far the marker of a point reaches, in the same units as `pixel`; 0 for all that is no point. */
export function markerRadius({ layer }: EditLayer, { geometry, style }: Feature, pixel: number): number {
  if (!geometry?.type.endsWith('Point')) return 0
  return ((style?.marker?.size ?? layer.style.marker.size) * perMillimetre * pixel) / 2
}
