/*
 * Carries renamed fields and moved datasets over into the layers of a scene. Both edits go through
 * changeLayers, which picks the layers whose data the move concerns and hands each to a callback.
 */
import type { DatasetRef } from '../data/types'
import type { SceneDocument, SceneLayer } from '../scene/types'
import { type DatasetMove, isMoved } from '../session/lastingRef'
import { withProperties } from './layerTree'

/** Houses go on standing as high as a field says that has another name now. */
export function renameSceneField(
  document: SceneDocument,
  ref: DatasetRef,
  from: string,
  to: string,
): SceneDocument {
  // Only text names a field; a height given as a number, or none at all, passes unchanged. Letter
  // case is ignored.
  const now = <T>(value: T) =>
    typeof value === 'string' && value.toLowerCase() === from.toLowerCase() ? to : value
  return changeLayers(document, { from: ref }, (layer) =>
    layer.kind === 'regions'
      ? withProperties(layer, { height: now(layer.height), roofHeight: now(layer.roofHeight) })
      : layer,
  )
}

/** Layers go on showing a dataset under its new name. */
export const moveSceneData = (document: SceneDocument, move: DatasetMove): SceneDocument =>
  changeLayers(document, move, (layer, data) => ({ ...layer, source: { data: { ...data, ...move.to } } }))

function changeLayers(
  document: SceneDocument,
  move: Pick<DatasetMove, 'from'>,
  change: (layer: SceneLayer, data: DatasetRef) => SceneLayer,
): SceneDocument {
  // Layers that come from a plain file or a URL have no dataset and stay as they are.
  const layers = document.layers.map((layer) =>
    'data' in layer.source && isMoved(move, layer.source.data) ? change(layer, layer.source.data) : layer,
  )
  // Keeps the document's identity when no layer was replaced.
  return layers.some((layer, place) => layer !== document.layers[place]) ? { ...document, layers } : document
}
