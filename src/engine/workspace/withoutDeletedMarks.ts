import { isInside } from '@/platform/files/path'
import { allLayers, withoutLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import type { DeviceSession } from '../session'

/**
 * The same map without layers for marks that were deleted. Marks belong to the account: each map shows those that are there,
 * and misses no others.
 */
export async function withoutDeletedMarks(
  session: DeviceSession,
  document: MapDocument,
): Promise<MapDocument> {
  const deleted: string[] = []
  for (const { layer, path } of allLayers(document.layers)) {
    const file = layer.kind === 'vector' && session.path(layer.alias)
    if (!file || !isInside(file, `${session.account}/Data/Label`)) continue
    const { datasets } = await session.data.datasource(file)
    if (!datasets.some(({ name }) => name === layer.dataset)) deleted.push(path)
  }
  return withoutLayers(document, deleted)
}
