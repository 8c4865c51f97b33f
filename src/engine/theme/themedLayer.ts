import type { Style } from '../document/style'
import type { DataLayer } from '../document/types'
import type { GridTheme, ObjectTheme, Theme } from './types'

/** What a theme says nothing of steps back behind it: grey, with fine borders between strong colours. */
const quiet = (style: Style): Style => ({
  ...style,
  marker: { ...style.marker, color: '#9AA3AB' },
  line: { ...style.line, width: 0.3, color: '#6E7880' },
  fill: { ...style.fill, color: '#D5D9DC', opacity: 0.85 },
})

/** A layer with its theme, which suits its kind of data. */
export function themedLayer(layer: DataLayer, theme: Theme): DataLayer {
  if (layer.kind === 'raster') return { ...layer, theme: theme as GridTheme }
  return layer.kind === 'vector'
    ? { ...layer, style: quiet(layer.style), theme: theme as ObjectTheme }
    : layer
}
