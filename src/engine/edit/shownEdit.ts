/*
 * Turns features into overlay items, each a geometry laid into map coordinates with a style and,
 * for a text, its words. Both exported ways in end in `itemOf`, which places the geometry; they
 * differ in the style they hand it. Pending changes are shown in the object's own style, marked
 * objects in a look fitted to that style.
 */
import type { Feature } from '../data/types'
import type { Style } from '../document/style'
import { gripOf } from '../plot/grip'
import { frameSign } from '../symbols/signs'
import type { OverlayItem } from '../view/types'
import type { EditLayer } from './EditLayer'
import type { Look } from './looks'
import type { Change } from './PendingEdit'

/** What changed objects look like once they are written. */
export function pendingItems(changes: readonly Pick<Change, 'layer' | 'after'>[]): OverlayItem[] {
  return changes.flatMap(({ layer, after }) => (after ? itemOf(layer, after, ownStyle(layer, after)) : []))
}

/** An object in a look that makes it stand out. A text keeps its words and font and takes the colour. */
export function markedItems(layer: EditLayer, feature: Feature, look: Look): OverlayItem[] {
  // The mark is 2 larger than the plot's own marker, so size 10 is marked at 12.
  if (feature.style?.plot?.marker) {
    const { size } = ownStyle(layer, feature).marker!
    return itemOf(layer, feature, { marker: { ...look.marker, size: size + 2 } })
  }
  if (feature.text === undefined)
    return itemOf(layer, feature, { ...look, marker: aroundIt(layer, feature, look) })
  return itemOf(layer, feature, {
    text: { ...layer.layer.style.text, ...feature.style?.text, color: look.line.color },
  })
}

/** A frame leaves room for the object's own symbol. */
function aroundIt(layer: EditLayer, feature: Feature, { marker }: Look): Look['marker'] {
  if (marker.symbol !== frameSign) return marker
  const own = ownStyle(layer, feature).marker?.size ?? 0
  // An own size of 20 gives 1.4 * 20 + 2 = 30, unless the look's marker is larger still.
  return { ...marker, size: Math.max(marker.size, 1.4 * own + 2) }
}

export function itemOf(layer: EditLayer, feature: Feature, style: Partial<Style>): OverlayItem[] {
  const grip = gripOf(feature)
  if (!grip) return []
  const { text, style: { plot } = {} } = feature
  return [
    {
      geometry: layer.toMap(grip),
      style: plot ? { ...style, plot } : style,
      ...(text === undefined ? {} : { text }),
    },
  ]
}

export function ownStyle({ layer: { style } }: EditLayer, { style: own, text }: Feature): Partial<Style> {
  // Later spreads win: the object's own style overrides the layer's, property by property.
  const words = { text: { ...style.text, ...own?.text } }
  if (text !== undefined) return words
  return {
    marker: { ...style.marker, ...own?.marker },
    line: { ...style.line, ...own?.line },
    fill: { ...style.fill, ...own?.fill },
  }
}
