import type { Style } from '../document/style'
import type { PlotLibrary, PlotSymbol } from './library/PlotLibrary'
import type { PlotLook } from './PlotLook'

export type PlotStyle = Pick<Style, 'marker' | 'line'> & { plot: PlotLook }

/** How a symbol looks until somebody styles it: legible at arm's length, in its own colour. */
export function plotStyle({ name }: Pick<PlotLibrary, 'name'>, symbol: PlotSymbol): PlotStyle {
  const { code, color, points } = symbol
  const own =
    symbol.kind === 1
      ? { marker: { id: code, name: '', box: symbol.box, paths: symbol.paths } }
      : { shape: symbol.shape }
  return {
    marker: { symbol: 0, size: 9, color, angle: 0, opacity: 1 },
    line: { symbol: 0, width: 0.7, color, opacity: 1 },
    plot: { library: name, code, points, ...own },
  }
}
