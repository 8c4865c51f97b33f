import { isCollection, isPlotDataset, type LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { store } from '@/store'
import { datasetTitle } from './datasetTitle'

/** How a layer is called for its user. Where nobody has given it a name, what it shows says more than where that lies. */
export function layerTitle(layer: Partial<LayerRecord>): string {
  const { name = '', caption = name, datasetName = '', datasourceAlias = '', themeFields } = layer
  if (caption !== name) return caption
  const title = datasetTitle(datasetName, datasourceAlias)
  if (themeFields) {
    const fields = layer.isHeatmap ? [words().Map_Main_Menu.THEME_HEATMAP] : themeFields
    return [title, ...fields].join(', ')
  }
  if (LayerUtils.getLayerType(layer) === 'TAGGINGLAYER') return marksTitle(title, name)
  return isPlotDataset(datasetName) || isCollection(datasourceAlias) ? title : caption
}

/** Marks that came with somebody's map stand beside the user's own. */
function marksTitle(title: string, layerName: string): string {
  const [, owner, number] = /@Label_(.*)#(?:_(\d+))?$/.exec(layerName) ?? []
  const user = store.getState().user.currentUser.userName || 'Customer'
  const received = [owner === user ? undefined : owner, number].filter(Boolean).join(' ')
  return received ? `${title} (${received})` : title
}
