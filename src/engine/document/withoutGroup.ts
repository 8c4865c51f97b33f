import { marksFirst } from './layerOrder'
import { changeSiblings, findLayer } from './layerTree'
import type { LayerGroup, MapDocument, MapLayer } from './types'

/** The same map with the layers of a group in its place. They are seen as they were inside it. */
export function withoutGroup(document: MapDocument, path: string): MapDocument {
  const { layer: group, path: own } = findLayer(document, path)
  if (group.kind !== 'group') throw new Error(`"${path}" is no group`)
  const layers = group.layers.map((layer) => ({ ...layer, ...seenIn(group, layer) }))
  return changeSiblings(document, own, (siblings, place) =>
    marksFirst(siblings.toSpliced(place, 1, ...layers)),
  )
}

const seenIn = (group: LayerGroup, layer: MapLayer) => ({
  visible: group.visible && layer.visible,
  opacity: group.opacity * layer.opacity,
  // Of two limits the narrower one holds; 0 is none.
  minScale: Math.min(group.minScale || layer.minScale, layer.minScale || group.minScale),
  maxScale: Math.max(group.maxScale, layer.maxScale),
})
