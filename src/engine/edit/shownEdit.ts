import type { Feature } from '../data/types'
import type { Style } from '../document/style'
import type { OverlayItem } from '../view/types'
import type { EditLayer } from './EditLayer'
import { editedLook } from './looks'
import type { Touched } from './objectAt'
import type { Change } from './PendingEdit'

/** What changed objects look like once they are written. */
export function pendingItems(changes: readonly Pick<Change, 'layer' | 'after'>[]): OverlayItem[] {
  return changes.flatMap(({ layer, after }) => (after ? itemOf(layer, after, ownStyle(layer, after)) : []))
}

/** The edited object stands out; a text keeps its words and gets a dot where it stands. */
export function subjectItems({ layer, feature }: Touched, handles: boolean): OverlayItem[] {
  return itemOf(layer, { ...feature, text: undefined }, editedLook).map((item) => ({ ...item, handles }))
}

export function itemOf(layer: EditLayer, { geometry, text }: Feature, style: Partial<Style>): OverlayItem[] {
  if (!geometry) return []
  return [{ geometry: layer.toMap(geometry), style, ...(text === undefined ? {} : { text }) }]
}

function ownStyle({ layer: { style } }: EditLayer, { style: own, text }: Feature): Partial<Style> {
  const words = { text: { ...style.text, ...own?.text } }
  if (text !== undefined) return words
  return {
    marker: { ...style.marker, ...own?.marker },
    line: { ...style.line, ...own?.line },
    fill: { ...style.fill, ...own?.fill },
  }
}
