import type { DatasetInfo } from '../data/types'
import { allLayers } from '../document/layerTree'
import { mapSystem } from '../document/mapSystem'
import { newLayer, newTileLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { OnlineMap } from '../document/tileSources'
import type { DataLayer, DatasourceLink, MapDocument } from '../document/types'
import { isPlaced, wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import { looksLikeDegrees } from '../geometry/looksLikeDegrees'
import type { CoordinateSystem } from '../geometry/types'
import type { MapSession } from '../session'
import { lookAt } from '../session/place'

export type LayerPlace = 'top' | 'bottom'

/** Shows a dataset in the open map, or begins a map with it. */
export function addDatasetLayer(
  session: MapSession,
  link: DatasourceLink,
  dataset: DatasetInfo,
  place: LayerPlace = 'top',
  finish: (layer: DataLayer) => DataLayer = (layer) => layer,
  options: Parameters<MapSession['change']>[1] = {},
): DataLayer {
  const first = !allLayers(session.document?.layers ?? []).some(({ layer }) => layer.kind !== 'tiles')
  // Without an online map below, nothing speaks for another system than that of the data.
  const start = {
    ...newMap(),
    crs: session.document?.layers.length ? session.document.crs : systemFor(dataset),
  }
  if (!session.document?.layers.length) beginMap(session, start)
  const layer = finish(newLayer(session.document ?? start, link.alias, dataset))
  session.change((document) => withLayer(document, layer, link, place), options)
  if (first && dataset.bounds) lookAt(session, dataset.bounds, dataset.crs)
  return layer
}

/** Shows an online map. The first one under an empty map is no work that would have to be saved. */
export function addTileLayer(
  session: MapSession,
  { link, dataset, source }: OnlineMap,
  place: LayerPlace,
): DataLayer {
  if (!session.document) session.replace(newMap())
  const isFirst = !session.document?.layers.length
  const layer = newTileLayer(session.document ?? newMap(), link.alias, dataset, source)
  const silent = !session.mapPath && session.document?.layers.every(({ kind }) => kind === 'tiles')
  session.change((document) => withLayer(document, layer, link, place), { silent })
  if (isFirst && source?.bounds) lookAt(session, source.bounds, wgs84)
  return layer
}

/**
 * A plan may not say in which system it is. What looks like degrees is taken for that; any other plan lies on a plane
 * of its own, so that lengths and areas in it are true.
 */
function systemFor({ crs, bounds }: DatasetInfo): CoordinateSystem {
  if (isPlaced(crs)) return mapSystem(crs)
  if (!bounds) return wgs84
  if (looksLikeDegrees(bounds)) return wgs84
  const { left, bottom, right, top } = bounds
  return localPlane([(left + right) / 2, (bottom + top) / 2].map(Math.round))
}

/** An empty map that is open already keeps its name and settings. */
function beginMap(session: MapSession, start: MapDocument): void {
  if (!session.document) session.replace(start)
  else session.change((document) => ({ ...document, crs: start.crs }), { silent: true })
}

export function withLayer(
  document: MapDocument,
  layer: DataLayer,
  link: DatasourceLink,
  place: LayerPlace,
): MapDocument {
  return {
    ...document,
    datasources: [...document.datasources.filter(({ alias }) => alias !== link.alias), link],
    layers: place === 'top' ? [layer, ...document.layers] : [...document.layers, layer],
  }
}
