import { movedBounds } from '../data/viewBlock'
import { isGeographic, transformer } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { CoordinateSystem } from '../geometry/types'
import { resolutionAt, scaleAt } from '../view/projection'
import { mapSystem } from './mapSystem'
import type { MapDocument, MapViewState } from './types'

/** The same map in another coordinate system, looking at the same place and cut to the same area. */
export function changeSystem(document: MapDocument, to: CoordinateSystem, view: MapViewState): MapDocument {
  const { transformation } = document.crs
  const crs = { ...mapSystem(to), ...(transformation && { transformation }) }
  // What lies on a plane of its own has the same numbers on any other plane.
  const keepsNumbers = isLocalPlane(document.crs) && !isGeographic(crs)
  const way = keepsNumbers ? null : transformer(document.crs, crs)
  if (!way) return document.crs.name === crs.name ? document : { ...document, crs }
  const [x, y] = view.center
  const step = resolutionAt(view.scale, document.crs)
  const center = way([x, y])
  const aside = way([x + step, y])
  // Where a place lies beyond what the new system can show, its own middle is shown.
  const fits = [...center, ...aside].every(Number.isFinite)
  const scale = fits ? scaleAt(Math.hypot(aside[0] - center[0], aside[1] - center[1]), crs) : view.scale
  const { clip } = document.settings
  return {
    ...document,
    crs,
    view: { ...view, center: fits ? center : [0, 0], scale },
    settings: { ...document.settings, clip: clip && movedBounds(clip, way) },
  }
}
