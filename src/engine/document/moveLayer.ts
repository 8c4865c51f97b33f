import { lowestPlace, placeAmong } from './layerOrder'
import { changeSiblings } from './layerTree'
import type { MapDocument } from './types'

export type Move = 'up' | 'down' | 'top' | 'bottom'

/**
 * Moves a layer within its list, as far as the order of the map allows. `past` names the last layer that it passes: whoever
 * lists the layers may leave some out, and knows which online maps are the base map.
 */
export function moveLayer(document: MapDocument, path: string, move: Move, past?: string): MapDocument {
  return changeSiblings(document, path, (siblings, from) => {
    const layer = siblings[from]
    const others = siblings.toSpliced(from, 1)
    const end = others.length
    const passed = siblings.findIndex(({ name }) => name === past)
    const wanted = passed < 0 ? { up: from - 1, down: from + 1, top: 0, bottom: end }[move] : passed
    const lowest = passed < 0 ? Math.max(from, lowestPlace(others, layer)) : end
    const isInGroup = siblings !== document.layers
    const to = isInGroup ? Math.min(Math.max(wanted, 0), end) : placeAmong(others, layer, wanted, lowest)
    return to === from ? siblings : others.toSpliced(to, 0, layer)
  })
}
