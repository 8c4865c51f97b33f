import { movedBounds } from '../data/viewBlock'
import type { CoordinateSystem } from '../geometry/types'
import { mapSystem } from './mapSystem'
import type { MapDocument } from './types'
import { viewIn, wayBetweenMaps } from './viewIn'

/** The same map in another coordinate system, looking at the same place and cut to the same area. */
export function changeSystem(document: MapDocument, to: CoordinateSystem): MapDocument {
  const { view, settings, crs: from } = document
  const crs = { ...mapSystem(to), ...(from.transformation && { transformation: from.transformation }) }
  const way = wayBetweenMaps(from, crs)
  if (!way) return from.name === crs.name ? document : { ...document, crs }
  // Where a place lies beyond what the new system can show, its own middle is shown.
  const seen = viewIn(view, from, crs) ?? { center: [0, 0] }
  const clip = settings.clip && movedBounds(settings.clip, way)
  return { ...document, crs, view: { ...view, ...seen }, settings: { ...settings, clip } }
}
