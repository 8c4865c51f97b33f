/** Where the open map is looked at. While it is on the screen, fingers decide that, not the document. */
import { movedBounds } from '../data/viewBlock'
import type { MapViewState } from '../document/types'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { resolutionAt, scaleAt } from '../view/projection'

/** Size of a map that isn't on a screen, in layout units. */
const assumed = { width: 360, height: 640 }

export function mapPlace(session: Session): MapViewState {
  const document = openMap(session)
  const { view } = session
  if (!view) return document.view
  return { ...document.view, center: view.center(), scale: view.scale(), angle: mapAngle(session) }
}

/** Degrees clockwise. A turn by fingers is read off the picture, in which east may point anywhere. */
export function mapAngle(session: Session): number {
  const { angle } = openMap(session).view
  const { view } = session
  if (!view) return angle
  const [x, y] = view.center()
  const from = view.toScreen([x, y])
  const east = view.toScreen([x + 100 * view.pixel(), y])
  const seen = (Math.atan2(east.y - from.y, east.x - from.x) * 180) / Math.PI
  const off = Math.abs(seen - angle) % 360
  return Math.min(off, 360 - off) < 0.001 ? angle : Math.round(seen * 1000) / 1000
}

export function mapBounds(session: Session): Bounds {
  if (session.view) return session.view.bounds()
  const { view, crs } = openMap(session)
  const half = resolutionAt(view.scale, crs) / 2
  const [x, y] = view.center
  const [across, up] = [assumed.width * half, assumed.height * half]
  return { left: x - across, right: x + across, bottom: y - up, top: y + up }
}

/** Looks at an area given in some system. Looking is no change of the map. */
export function lookAt(session: Session, area: Bounds, system: CoordinateSystem): void {
  const { crs } = openMap(session)
  const bounds = movedBounds(area, transformer(system, crs))
  if (!Object.values(bounds).every(Number.isFinite)) return
  const center = [(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2]
  const pixel = Math.max(
    (bounds.right - bounds.left) / assumed.width,
    (bounds.top - bounds.bottom) / assumed.height,
  )
  // A single point has no size: 1:5,000 shows its surroundings.
  const scale = pixel > 0 ? scaleAt(pixel, crs) : 5000
  session.change((document) => ({ ...document, view: { ...document.view, center, scale } }), { silent: true })
  if (pixel > 0) session.view?.fit(bounds)
}

export function openMap(session: Session) {
  if (!session.document) throw new Error('No map is open')
  return session.document
}
