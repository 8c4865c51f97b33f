import { parentFolder } from '@/platform/files/path'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { allLayers, withoutLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'

type Data = Remote<DataService>

/**
 * The same map without layers for marks that nobody has made. Each account that opens a map gets one, so they would pile up
 * in a map that goes round.
 */
export async function withoutEmptyMarks(data: Data, document: MapDocument): Promise<MapDocument> {
  const empty: string[] = []
  for (const { layer, path } of allLayers(document.layers)) {
    if (layer.kind === 'group' || !layer.name.includes('@Label_')) continue
    const link = document.datasources.find(({ alias }) => alias === layer.alias)
    const isEmpty = link && (await hasNothing(data, link.server, layer.dataset).catch(() => false))
    if (isEmpty) empty.push(path)
  }
  return withoutLayers(document, empty)
}

async function hasNothing(data: Data, path: string, dataset: string): Promise<boolean> {
  const { datasets } = await data.openDatasource(path, true)
  try {
    const marks = datasets.find(({ name }) => name === dataset)
    // No map misses marks that its account has deleted.
    return marks ? marks.count === 0 : parentFolder(path).endsWith('/Data/Label')
  } finally {
    await data.closeDatasource(path)
  }
}
