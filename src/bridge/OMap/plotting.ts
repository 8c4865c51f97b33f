import { later } from '../operations'
import { plotAnimation } from './plotAnimation'

/** Plot symbols and their animations. */
export const plotting = {
  ...plotAnimation,
  ...later('OPlot', [
    'initPlotSymbolLibrary',
    'setPlotSymbol',
    'importPlotLibData',
    'removePlotSymbolLibraryArr',
    'getPlotSymbolLibNameById',
    'addCadLayer',
  ]),
}
