import { isNamedByUser, type LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { noBaseMap } from '@/screens/layers/manager/sections'
import { onlineLayerTitle } from '@/screens/mine/baseMaps/onlineLayerTitle'
import { datasourceTitle } from '@/screens/navigation/data/datasourceTitle'
import { store } from '@/store'
import { withoutMarks } from '@/utils/isolated'
import { shownName } from '@/utils/shownName'
import { datasetTitle } from './datasetTitle'
import { marksTitle } from './marksTitle'

type Layer = Partial<LayerRecord>

/**
 * How a layer is called for its user. Where nobody has given it a name, it is called after what it shows. Where that lies is
 * only said when it tells the layer from others of the map.
 */
export function layerTitle(layer: Layer): string {
  const { name = '', datasetName, datasourceAlias = '', groupName } = layer
  if (isNamed(layer)) return shownName(layer.caption ?? name)
  if (!datasetName) return name === noBaseMap.name ? words().Application.NO_BASE_MAP : name
  const [, start = '', number = '', end = ''] = /^(.*?)(?:#(\d+))?(@[^@]*)?$/.exec(name) ?? []
  const online = onlineLayerTitle(start + end)
  if (online) return online
  const title = contentTitle(layer)
  const { layers } = store.getState().layers
  const isNamesake = (other: Layer) =>
    other.caption === title ||
    (other.datasetName === datasetName && !isNamed(other) && contentTitle(other) === title)
  // What else lies in groups isn't known here.
  if (!groupName && !layers.some((other) => other.name !== name && isNamesake(other))) return title
  const place = withoutMarks(datasourceTitle(datasourceAlias))
  return `${title} (${[place, number].filter(Boolean).join(' ')})`
}

const isNamed = ({ name = '', caption = name, datasetName = '', datasourceAlias = '' }: Layer) =>
  isNamedByUser({ name, caption, dataset: datasetName, alias: datasourceAlias })

function contentTitle(layer: Layer): string {
  const { datasetName = '', datasourceAlias = '', themeFields } = layer
  const title = datasetTitle(datasetName, datasourceAlias)
  if (themeFields) {
    const fields = layer.isHeatmap ? [words().Map_Main_Menu.THEME_HEATMAP] : themeFields
    return [title, ...fields].join(', ')
  }
  return (LayerUtils.getLayerType(layer) === 'TAGGINGLAYER' && marksTitle(datasourceAlias, title)) || title
}
