/** Where the open map is looked at. While it is on the screen, fingers decide that, not the document. */
import { boundsIn } from '../data/boundsIn'
import { layerSystem } from '../document/layerSystem'
import type { MapDocument, MapViewState } from '../document/types'
import { viewIn } from '../document/viewIn'
import { transformer, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { Bounds, CoordinateSystem, Line } from '../geometry/types'
import type { MapSession } from '../session'
import { leastResolution, resolutionAt, scaleAt } from '../view/projection'

/** Size of a map that isn't on a screen, in layout units. */
const assumed = { width: 360, height: 640 }

export function mapPlace(session: MapSession): MapViewState {
  const { view: kept } = documentOf(session)
  const { view } = session
  if (!view) return kept
  // A turn that was asked for keeps its number: 300° doesn't become −60°.
  const turned = Math.abs(view.angle() - kept.angle) % 360
  const angle = Math.min(turned, 360 - turned) < 1e-6 ? kept.angle : view.angle()
  return { center: view.center(), scale: view.scale(), ...view.goal(), angle, slant: view.slant() }
}

export function mapBounds(session: MapSession): Bounds {
  if (session.view) return session.view.bounds()
  const { view, crs } = documentOf(session)
  const half = resolutionAt(view.scale, crs) / 2
  const [x, y] = view.center
  const [across, up] = [assumed.width * half, assumed.height * half]
  return { left: x - across, right: x + across, bottom: y - up, top: y + up }
}

/** Looks at another place or nearer. That is no change of the map, and a turn by fingers stays as it is. */
export function lookFrom(session: MapSession, place: Partial<Pick<MapViewState, 'center' | 'scale'>>): void {
  const { view: kept, crs } = documentOf(session)
  const { angle, slant, ...now } = { ...mapPlace(session), ...place }
  const isMoved = String(now.center) !== String(kept.center) || now.scale !== kept.scale
  session.change(
    (document) => {
      const { view } = document
      const turned = view.angle !== kept.angle || view.slant !== kept.slant
      // Undo may lead to a map in another system, which knows by itself where nobody has gone away from.
      const seen = document.crs === crs ? now : isMoved ? viewIn(now, crs, document.crs) : null
      return { ...document, view: { ...view, ...(!turned && { angle, slant }), ...seen } }
    },
    { silent: true },
  )
}

/** Looks at an area given in the map's system or in that of a layer. */
export function lookAt(session: MapSession, area: Bounds, system: CoordinateSystem): void {
  const document = documentOf(session)
  const { crs } = document
  const bounds = boundsIn(area, system, layerSystem(document))
  if (!Object.values(bounds).every(Number.isFinite)) return
  const center = [(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2]
  const pixel = Math.max(
    (bounds.right - bounds.left) / assumed.width,
    (bounds.top - bounds.bottom) / assumed.height,
    leastResolution(bounds, crs),
  )
  lookFrom(session, { center, scale: scaleAt(pixel, crs) })
  session.view?.fit(bounds)
}

/** Longitudes and latitudes in the map's numbers. On a plane of its own they stay as they are. */
export function onMap({ crs }: MapDocument, line: Line): Line {
  const way = isLocalPlane(crs) ? null : transformer(wgs84, crs)
  return way ? line.map((position) => way(position)) : line
}

export function documentOf(session: MapSession) {
  if (!session.document) throw new Error('No map is open')
  return session.document
}
