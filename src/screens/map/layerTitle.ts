import { isCollection, isPlotDataset, type LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { shownName } from '@/utils/shownName'
import { datasetTitle } from './datasetTitle'
import { marksTitle } from './marksTitle'

/** How a layer is called for its user. Where nobody has given it a name, what it shows says more than where that lies. */
export function layerTitle(layer: Partial<LayerRecord>): string {
  const { name = '', caption = name, datasetName = '', datasourceAlias = '', themeFields } = layer
  if (caption !== name) return shownName(caption)
  const title = datasetTitle(datasetName, datasourceAlias)
  if (themeFields) {
    const fields = layer.isHeatmap ? [words().Map_Main_Menu.THEME_HEATMAP] : themeFields
    return [title, ...fields].join(', ')
  }
  if (LayerUtils.getLayerType(layer) === 'TAGGINGLAYER') {
    return marksTitle(name.slice(name.lastIndexOf('@') + 1), title) ?? title
  }
  return isPlotDataset(datasetName) || isCollection(datasourceAlias) ? title : caption
}
