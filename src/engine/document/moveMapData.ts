import type { DatasetMove } from '../session/lastingRef'
import { layersShowing } from './layersShowing'
import { changeLayer } from './layerTree'
import type { MapDocument, MapLayer } from './types'

/** Layers go on showing a dataset under its new name, or all of a datasource out of its new file. */
export function moveMapData(
  document: MapDocument,
  { from: { path, dataset }, to }: DatasetMove,
): MapDocument {
  const { path: server, dataset: name } = to
  if (dataset !== undefined && name !== undefined)
    return layersShowing(document, { path, dataset }).reduce(
      (next, layer) => changeLayer(next, layer.path, (each) => renamed(each, name)),
      document,
    )
  if (server === undefined || !document.datasources.some((link) => link.server === path)) return document
  const datasources = document.datasources.map((link) => (link.server === path ? { ...link, server } : link))
  return { ...document, datasources }
}

/** A title that the user gave stays. */
function renamed(layer: MapLayer, dataset: string): MapLayer {
  if (layer.kind !== 'vector') return layer
  const usual = `${layer.dataset}@${layer.alias}`
  return { ...layer, dataset, caption: layer.caption === usual ? `${dataset}@${layer.alias}` : layer.caption }
}
