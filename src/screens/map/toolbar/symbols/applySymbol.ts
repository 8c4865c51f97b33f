import {
  DatasetType,
  OCartography,
  OMap,
  OThemeCartography,
  type SelectedObject,
} from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { store } from '@/store'
import type { ToolCode } from '../FunctionModule'
import { ToolbarDispatcher } from '../ToolbarDispatcher'

const { MAP_THEME_PARAM_DOT_DENSITY_SYMBOLS: DOTS, MAP_THEME_PARAM_GRADUATED_SYMBOLS: GRADUATED } =
  ConstToolType

/** Marks have a style of their own, whatever the layer is. */
const markTypes: Record<ToolCode, number> = {
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_POINT]: DatasetType.POINT,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_LINE]: DatasetType.LINE,
  [ConstToolType.MAP_MARKS_TAGGING_STYLE_REGION]: DatasetType.REGION,
}

const kinds: Record<number | string, 'point' | 'line' | 'fill'> = {
  [DatasetType.POINT]: 'point',
  [DatasetType.LINE]: 'line',
  [DatasetType.REGION]: 'fill',
}

/** The library from which a tool chooses; nothing when what it styles has no symbols. */
export function kindFor(tool: ToolCode, layerType: number | string = '') {
  if (tool === DOTS || tool === GRADUATED) return 'point'
  return kinds[markTypes[tool] ?? layerType]
}

/** Gives a symbol to the thematic layer, the selected mark or the current layer: to what the open tool styles. */
export async function applySymbol(tool: ToolCode, id: number): Promise<unknown> {
  const { name = '', type = '' } = store.getState().layers.currentLayer
  const change = { LayerName: name, SymbolID: id }
  if (tool === DOTS) return OThemeCartography.modifyDotDensityThemeMap(change)
  if (tool === GRADUATED) return OThemeCartography.modifyGraduatedSymbolThemeMap(change)
  if (tool in markTypes) {
    const { event } = ToolbarDispatcher.getData<{ event: SelectedObject }>()
    if (event) await OMap.setTaggingSymbolID(id, event.layerInfo.path, event.id)
    return
  }
  if (type === DatasetType.POINT) await OCartography.setMakerSymbolID(id, name)
  if (type === DatasetType.LINE) await OCartography.setLineSymbolID(id, name)
  if (type === DatasetType.REGION) await OCartography.setFillSymbolID(id, name)
}
