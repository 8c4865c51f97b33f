import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import { allLayers } from '../document/layerTree'
import type { VectorLayer } from '../document/types'
import type { Geometry } from '../geometry/types'
import type { MapSession } from '../session'

/**
 * The layer that takes what was drawn: the one named by `target`, which may also be the name of its dataset, or
 * else the uppermost editable one of a fitting kind.
 */
export function drawingLayer(
  { document }: MapSession,
  target: string,
  type: Geometry['type'],
): { layer: VectorLayer; path: string } {
  if (!document) throw new Error('No map is open')
  const layers = allLayers(document.layers).flatMap(({ layer, path }) =>
    layer.kind === 'vector' ? [{ layer, path }] : [],
  )
  const named = layers.filter(({ layer, path }) => [path, layer.name, layer.dataset].includes(target))
  const wanted = named.length > 0 ? named : layers.filter(({ layer }) => layer.editable && takes(layer, type))
  const found = wanted.find(({ layer }) => layer.editable) ?? wanted[0]
  if (!found && target) throw new DataError('NotFound', `"${target}" is no longer there to be drawn on`)
  if (!found) throw new Error('No layer is open for drawing')
  if (!takes(found.layer, type)) throw new Error(`"${found.layer.caption}" doesn't take a ${type}`)
  return found
}

const families: Record<string, RegExp> = {
  [DatasetType.POINT]: /Point$/,
  [DatasetType.LINE]: /LineString$/,
  [DatasetType.Network]: /LineString$/,
  [DatasetType.REGION]: /Polygon$/,
  [DatasetType.CAD]: /./,
}

function takes(layer: VectorLayer, type: Geometry['type']): boolean {
  return families[layer.type]?.test(type) ?? false
}
