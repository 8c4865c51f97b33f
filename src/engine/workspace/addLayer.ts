import type { DatasetInfo } from '../data/types'
import { belowCompanions, isMarks, withLayerAt } from '../document/layerOrder'
import { allLayers } from '../document/layerTree'
import { mapSystem } from '../document/mapSystem'
import { newLayer, newTileLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { OnlineMap } from '../document/tileSources'
import type { DataLayer, DatasourceLink, MapDocument } from '../document/types'
import { isPlaced, wgs84 } from '../geometry/crs'
import { isLocalPlane, localPlane } from '../geometry/localPlane'
import { looksLikeDegrees } from '../geometry/looksLikeDegrees'
import type { CoordinateSystem } from '../geometry/types'
import type { MapSession } from '../session'
import { documentOf, lookAt } from '../session/place'

/** `with`: on top, but a picture below these layers, which came in with it. */
export type LayerPlace = 'top' | 'bottom' | { with: readonly string[] }

/** Shows a dataset in the open map, or begins a map with it. */
export function addDatasetLayer(
  session: MapSession,
  link: DatasourceLink,
  dataset: DatasetInfo,
  place: LayerPlace = 'top',
  finish: (layer: DataLayer) => DataLayer = (layer) => layer,
  options: Parameters<MapSession['change']>[1] = {},
): DataLayer {
  const isFirst = !session.document || hasNoData(session.document)
  beginMap(session, dataset)
  const layer = finish(newLayer(documentOf(session), link.alias, dataset))
  session.change((document) => withLayer(document, layer, link, place), options)
  if (isFirst && dataset.bounds) lookAt(session, dataset.bounds, dataset.crs)
  return layer
}

/** Shows an online map. The first one under an empty map is no work that would have to be saved. */
export function addTileLayer(
  session: MapSession,
  { link, dataset, source }: OnlineMap,
  place: LayerPlace,
): DataLayer {
  if (!session.document) session.replace(newMap())
  const document = documentOf(session)
  const isFirst = isEmpty(document)
  const layer = newTileLayer(document, link.alias, dataset, source)
  const silent = !session.mapPath && document.layers.every((each) => each.kind === 'tiles' || isMarks(each))
  session.change((each) => withLayer(each, layer, link, place), { silent })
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

/** Whether the map still waits for data: online maps and the user's marks are none. */
export const hasNoData = ({ layers }: MapDocument): boolean =>
  allLayers(layers).every(({ layer }) => layer.kind === 'tiles' || isMarks(layer))

/** Whether nothing is on the map but the user's marks, which are shown on every map. */
const isEmpty = ({ layers }: MapDocument) => layers.every(isMarks)

/**
 * Nothing speaks for another system than that of the first data, unless an online map lies below. Where marks are shown
 * already, only a plan needs one of its own: others come to the marks. An empty map that is open keeps its name and settings.
 */
function beginMap(session: MapSession, dataset: DatasetInfo): void {
  const crs = systemFor(dataset)
  if (!session.document) session.replace({ ...newMap(), crs })
  const document = documentOf(session)
  const isPlan = dataset.bounds && !isPlaced(dataset.crs) && document.crs.code === newMap().crs.code
  if (!isEmpty(document) || (document.layers.length > 0 && !isPlan)) return
  // Marks lie on the earth, and nobody knows where a plan does.
  const begin = (each: MapDocument) => ({ ...each, crs, layers: isLocalPlane(crs) ? [] : each.layers })
  session.change((each) => (isEmpty(each) ? begin(each) : each), { silent: true })
}

function placeIn({ layers }: MapDocument, layer: DataLayer, place: LayerPlace): number {
  if (typeof place === 'object') return belowCompanions(layers, layer, place.with)
  return place === 'top' ? 0 : layers.length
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
    layers: withLayerAt(document.layers, layer, placeIn(document, layer, place)),
  }
}
