import { allLayers } from '../document/layerTree'
import { mapSystem } from '../document/mapSystem'
import type { MapDocument } from '../document/types'
import { isPlaced, projectionIn } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { CoordinateSystem } from '../geometry/types'
import type { DeviceSession } from '../session'

/**
 * The system for a map on a plane of its own, once somebody has said in which system the data lie that it was made for.
 * They have the same numbers there, so the map looks at the same place.
 */
export async function systemSince(
  session: DeviceSession,
  { crs, layers }: Pick<MapDocument, 'crs' | 'layers'>,
): Promise<CoordinateSystem | null> {
  if (!isLocalPlane(crs)) return null
  const { x0 = 0, y0 = 0 } = projectionIn(crs.definition)
  for (const { layer } of allLayers(layers)) {
    const path = layer.kind === 'group' ? undefined : session.path(layer.alias)
    if (!path || layer.kind === 'group' || layer.kind === 'tiles') continue
    const info = await session.data.dataset({ path, dataset: layer.dataset }).catch(() => null)
    if (!info?.bounds || !isPlaced(info.crs)) continue
    const { left, right, bottom, top } = info.bounds
    // The plane's middle was rounded.
    if (x0 > left - 1 && x0 < right + 1 && y0 > bottom - 1 && y0 < top + 1) return mapSystem(info.crs)
  }
  return null
}
