import type { MapDocument, VectorLayer } from '../document/types'
import { flatLayers, seenAt } from '../view/flatLayers'

/** Layers whose objects can be selected at this scale, from the top to the bottom. */
export function touchableLayers(document: MapDocument, scale: number): VectorLayer[] {
  return flatLayers(document.layers)
    .toReversed()
    .filter((each) => each.opacity > 0 && seenAt(each, scale))
    .map(({ layer }) => layer)
    .filter((layer) => layer.kind === 'vector' && layer.selectable) as VectorLayer[]
}
