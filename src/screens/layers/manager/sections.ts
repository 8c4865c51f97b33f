import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { LayerUtils } from '../LayerUtils'

/** A row of the layer manager. */
export interface LayerRow extends LayerRecord {
  /** The other layers of a base map that shows as one row. */
  subLayers?: LayerRecord[]
}

export interface LayerSections {
  /** The user's own marks, the oldest first. */
  marks: LayerRow[]
  layers: LayerRow[]
  baseMap: LayerRow[]
}

/** Stands where a map has no base map. No operation of the engine may get it: its path is empty. */
export const noBaseMap: LayerRow = {
  name: 'baseMap',
  caption: 'baseMap',
  path: '',
  type: DatasetType.IMAGE,
  themeType: 0,
  isHeatmap: false,
  isVisible: false,
  isEditable: false,
  isSelectable: false,
  isSnapable: false,
  datasetName: '',
  datasourceAlias: '',
}

export const isMarks = ({ name }: Pick<LayerRecord, 'name'>) => name.includes('@Label_')

/** The layers of a map, the top one first, as the layer manager lists them. */
export function sectionsOf(layers: readonly LayerRecord[]): LayerSections {
  const hasBaseMap = layers.slice(-1).some(LayerUtils.isBaseLayer)
  const [first, ...subLayers] = hasBaseMap ? layers.filter(LayerUtils.isBaseLayer) : []
  const last = layers.slice(-2)
  return {
    marks: layers.filter(isMarks).reverse(),
    // A base layer higher up is a layer like any other.
    layers: layers.filter(
      (layer) => !isMarks(layer) && !(LayerUtils.isBaseLayer(layer) && (hasBaseMap || last.includes(layer))),
    ),
    baseMap: [first ? { ...first, subLayers } : noBaseMap],
  }
}
