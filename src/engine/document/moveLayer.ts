import { changeSiblings } from './layerTree'
import type { MapDocument, MapLayer } from './types'

export type Move = 'up' | 'down' | 'top' | 'bottom'

/**
 * Moves a layer within its list. The user's marks lie above everything else and online base maps below it, so a
 * single step never carries another layer across these two borders from inside. To the top or the bottom it passes all but
 * `kept` layers there.
 */
export function moveLayer(document: MapDocument, path: string, move: Move, kept = 0): MapDocument {
  return changeSiblings(document, path, (siblings, from) => {
    const last = siblings.length - 1
    const to = { up: from - 1, down: from + 1, top: kept, bottom: last - kept }[move]
    if (to < 0 || to > last || to === from || crossesBorder(siblings, from, move)) return siblings
    return siblings.toSpliced(from, 1).toSpliced(to, 0, siblings[from])
  })
}

function crossesBorder(siblings: readonly MapLayer[], from: number, move: Move): boolean {
  if (move === 'up') return isMarks(siblings[from - 1]) && !isMarks(siblings[from])
  if (move === 'down') return from + 1 >= firstBaseMap(siblings) && siblings[from].kind !== 'tiles'
  return false
}

/** Whether other layers have come to lie above these marks. */
export function isBuried({ layers }: MapDocument, path: string): boolean {
  const place = layers.findIndex(({ name }) => name === path)
  return place > 0 && isMarks(layers[place]) && !layers.slice(0, place).every(isMarks)
}

export function isMarks(layer: MapLayer): boolean {
  return layer.name.includes('@Label_')
}

/** Place of the uppermost of the online maps that lie under all data; the length of the list without any. */
export function firstBaseMap(layers: readonly MapLayer[]): number {
  return layers.findLastIndex((layer) => layer.kind !== 'tiles') + 1
}
