import { allLayers } from '../document/layerTree'
import { mapSystem } from '../document/mapSystem'
import type { MapDocument } from '../document/types'
import { projectionIn } from '../geometry/crs'
import { isLocalPlane, isOnEarth } from '../geometry/localPlane'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { DeviceSession, Session } from '../session'
import { lookAt, lookFrom } from '../session/place'

interface Since {
  crs: CoordinateSystem
  /** Where the data have gone to, when they have moved. */
  area?: Bounds
}

/**
 * The system for a map on a plane of its own, once somebody has said where on the earth the data lie that it was made
 * for: they have the same numbers there, or all of them were moved.
 */
export async function systemSince(
  session: DeviceSession,
  { crs, layers }: Pick<MapDocument, 'crs' | 'layers'>,
): Promise<Since | null> {
  if (!isLocalPlane(crs)) return null
  const { x0 = 0, y0 = 0 } = projectionIn(crs.definition)
  let moved: Since | null = null
  let isLeft = false
  for (const { layer, path: layerPath } of allLayers(layers)) {
    const path = layer.kind === 'group' ? undefined : session.path(layer.alias)
    if (!path || layer.kind === 'group' || layer.kind === 'tiles' || layerPath.includes('@Label_')) continue
    const info = await session.data.dataset({ path, dataset: layer.dataset }).catch(() => null)
    if (!info?.bounds) continue
    if (!isOnEarth(info.crs)) {
      isLeft = true
      continue
    }
    const { left, right, bottom, top } = info.bounds
    const system = mapSystem(info.crs)
    // The plane's middle was rounded.
    if (x0 > left - 1 && x0 < right + 1 && y0 > bottom - 1 && y0 < top + 1) return { crs: system }
    moved ??= { crs: system, area: info.bounds }
  }
  return isLeft ? null : moved
}

/** The open map goes along when its data have been placed on the earth. */
export async function followData(session: Session): Promise<void> {
  const since = session.document && (await systemSince(session, session.document))
  if (!since || !session.document || !isLocalPlane(session.document.crs)) return
  const { crs, area } = since
  lookFrom(session, {})
  session.change((document) => (isLocalPlane(document.crs) ? { ...document, crs } : document), {
    silent: true,
  })
  if (area) lookAt(session, area, crs)
}
