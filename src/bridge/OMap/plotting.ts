import { forward } from '../operations'
import { plotAnimation } from './plotAnimation'

/** Plot symbols and their animations. */
export const plotting = {
  ...plotAnimation,
  ...forward('OPlot', {
    initPlotSymbolLibrary: [undefined, false, undefined, false],
    setPlotSymbol: [],
    showPlotLayer: [],
    importPlotLibData: [],
    removePlotSymbolLibraryArr: [],
    getPlotSymbolLibNameById: [],
    getPlotNames: [],
    addCadLayer: [],
  }),
}
