import type { DataLayer, VectorLayer } from '../document/types'
import { sampleOf } from '../view/legend'
import type { GridTheme, ObjectTheme, Theme } from './types'

/**
 * What a theme says nothing of steps back behind it: grey, and borders so fine that the smallest region still shows its
 * colour, which nothing shines through: it is the legend's. Lines are broad enough to tell their colours apart.
 */
export function backdrop({ style, type }: Pick<VectorLayer, 'style' | 'type'>): VectorLayer['style'] {
  return {
    ...style,
    marker: { ...style.marker, size: 3.2, color: '#9AA3AB' },
    line: { ...style.line, width: sampleOf(type) === 'line' ? 0.6 : 0.12, color: '#6E7880' },
    fill: { ...style.fill, color: '#D5D9DC', opacity: 1 },
  }
}

/** A layer with its theme, which suits its kind of data. */
export function themedLayer(layer: DataLayer, theme: Theme): DataLayer {
  if (layer.kind === 'raster') return { ...layer, theme: theme as GridTheme }
  return layer.kind === 'vector' ? { ...layer, style: backdrop(layer), theme: theme as ObjectTheme } : layer
}
