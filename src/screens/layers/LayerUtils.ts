import { DatasetType, FieldType, type LayerRecord } from '@/bridge/EngineBridge'
import { findText, getLanguage } from '@/language'
import type { LayerHistory } from '@/store/attributeHistory'
import {
  addBaseMap,
  getDefaultBaseMapData,
  isBaseLayer,
  openDefaultBaseMap,
  setBaseMap,
} from '@/utils/baseMaps'
import { attributePages } from './attributePages'

const layerTypes: Record<number | string, string> = {
  [DatasetType.CAD]: 'CADLAYER',
  [DatasetType.POINT]: 'POINTLAYER',
  [DatasetType.LINE]: 'LINELAYER',
  [DatasetType.REGION]: 'REGIONLAYER',
  [DatasetType.TEXT]: 'TEXTLAYER',
  [DatasetType.IMAGE]: 'IMAGELAYER',
}

/** The word by which tools know a layer's kind; none for thematic layers and those that no tool works on. */
function getLayerType(layer?: Partial<LayerRecord> | null): string {
  if (!layer || layer.themeType) return ''
  if (layer.type === DatasetType.CAD && layer.name?.includes('@Label_')) return 'TAGGINGLAYER'
  return layerTypes[layer.type ?? ''] ?? ''
}

function getFieldTypeText(type: number, language = 'CN'): string {
  const [name] = Object.entries(FieldType).find(([, code]) => code === type) ?? []
  return (name && findText(getLanguage(language).FieldType, name)) ?? ''
}

type History = LayerHistory | null

const canBeUndo = (layer?: History) => Boolean(layer && layer.currentIndex < layer.history.length - 1)

/** What the layer list, the attribute tables and the tools of the map have in common. */
export const LayerUtils = {
  ...attributePages,
  isBaseLayer,
  setBaseMap,
  getDefaultBaseMapData,
  addBaseMap,
  openDefaultBaseMap,
  getLayerType,
  getFieldTypeText,
  canBeUndo,
  canBeRedo: (layer?: History) => Boolean(layer?.history.length && layer.currentIndex > 0),
  canBeRevert(layer?: History): boolean {
    if (!layer || !canBeUndo(layer)) return false
    const [here, next] = layer.history.slice(layer.currentIndex)
    return !Array.isArray(here) || Array.isArray(next)
  },
}
