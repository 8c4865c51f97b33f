/*
 * Flattens a placed layer of any kind into one record, so that readers meet the same keys for
 * groups, tiles and data. What a kind lacks becomes false, 0 or an empty string, while themeFields
 * and groupName are left out altogether.
 */
import { DatasetType } from '../codes/DatasetType'
import { kindOf, themeOf } from '../theme/themeKinds'
import type { PlacedLayer } from './layerTree'

/** A layer as the interface reads it. */
export interface LayerRecord {
  name: string
  /**
   * Names of the enclosing groups and of the layer, joined by slashes, as in "G/A2".
   */
  path: string
  caption: string
  /** A kind of dataset, or "layerGroup". */
  type: number | string
  /**
   * 0 when the layer has no theme.
   */
  themeType: number
  isHeatmap: boolean
  /** What a thematic layer tells of. */
  themeFields?: readonly string[]
  isVisible: boolean
  isEditable: boolean
  isSelectable: boolean
  isSnapable: boolean
  datasetName: string
  datasourceAlias: string
  /** Only of a layer inside a group. */
  groupName?: string
}

export function layerRecord({ layer, path, group }: PlacedLayer): LayerRecord {
  const vector = layer.kind === 'vector' ? layer : undefined
  const theme = themeOf(layer)
  return {
    name: layer.name,
    path,
    caption: layer.caption,
    type: layerType(layer),
    themeType: theme ? kindOf(theme).code : 0,
    isHeatmap: theme?.kind === 'heat',
    ...(theme && { themeFields: kindOf(theme).fields(theme) }),
    isVisible: layer.visible,
    isEditable: vector?.editable ?? false,
    isSelectable: vector?.selectable ?? false,
    isSnapable: vector?.snapable ?? false,
    datasetName: layer.kind === 'group' ? '' : layer.dataset,
    datasourceAlias: layer.kind === 'group' ? '' : layer.alias,
    ...(group && { groupName: group }),
  }
}

/**
 * Tiles are answered for here because newTileLayer gives them no dataset type.
 */
function layerType(layer: PlacedLayer['layer']): number | string {
  if (layer.kind === 'group') return 'layerGroup'
  return layer.kind === 'tiles' ? DatasetType.IMAGE : layer.type
}
