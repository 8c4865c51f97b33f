import { findSymbol, isCollection, isPlotDataset, placeAmongNamesakes } from '@/bridge/EngineBridge'
import { marksDataset } from '@/constants/marksDataset'
import { words } from '@/language'
import { shownName } from '@/utils/shownName'
import { symbolTitle } from './toolbar/symbols/symbolTitle'

/** What people call a dataset, also where the application has given it a name that tells them nothing. */
export function datasetTitle(name: string, alias = ''): string {
  const { PLOTS, PLOT_SYMBOLS } = words().Map_Layer
  if (name === marksDataset) return PLOTS
  if (isPlotDataset(name)) return PLOT_SYMBOLS
  // What is collected is named after its symbol: "marker_16", and "marker_16_1" for another kind of shape.
  const parts = isCollection(alias) && /^(marker|line|fill)_(\d+)(?:_(\d+))?$/.exec(name)
  if (!parts) return shownName(name)
  const [kind, id, number] = parts.slice(1) as ['marker' | 'line' | 'fill', string, string?]
  const symbol = findSymbol(kind, Number(id))
  if (!symbol) return name
  const place = placeAmongNamesakes(kind, symbol)
  const title = place > 1 ? `${symbolTitle(symbol)} ${place}` : symbolTitle(symbol)
  return number ? `${title} (${number})` : title
}
