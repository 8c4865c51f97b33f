import { getPublicAssets, type Picture } from '@/assets'
import { getToolAssets } from '@/assets/getToolAssets'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import type { LanguagePack } from '@/language'
import { type ToolName, toolTable } from '@/screens/map/toolbar/toolTable'
import type { LayerSections } from './sections'

type Title = keyof LanguagePack['Map_Layer']

/** What can be done with a layer, in the user's words. Some of it is done by a tool of the map. */
const entries = {
  fullExtent: { title: 'LAYERS_FULL_VIEW_LAYER' },
  setCurrent: { title: 'LAYERS_SET_AS_CURRENT_LAYER' },
  visibleScale: { title: 'LAYERS_SET_VISIBLE_SCALE', tool: 'layerVisibleScaleModule' },
  style: { title: 'LAYERS_LAYER_STYLE', tool: 'styleModule' },
  createTheme: { title: 'LAYERS_CREATE_THEMATIC_MAP', tool: 'themeModule' },
  modifyTheme: { title: 'LAYERS_MODIFY_THEMATIC_MAP', tool: 'themeModule' },
  collect: { title: 'LAYERS_COLLECT', tool: 'collectionModule' },
  rename: { title: 'LAYERS_RENAME' },
  remove: { title: 'LAYERS_REMOVE' },
  switchBaseMap: { title: 'BASEMAP_SWITH' },
} satisfies Record<string, { title: Title; tool?: ToolName }>

export type LayerCommand = keyof typeof entries

export interface MenuEntry {
  command: LayerCommand
  title: Title
}

const toPlace = ['fullExtent', 'setCurrent', 'visibleScale'] as const
const ofLayer = ['rename', 'remove'] as const

const menus = {
  group: ['fullExtent', 'rename', 'remove'],
  marks: toPlace,
  baseMap: ['switchBaseMap', 'remove'],
  MAP_STYLE: [...toPlace, 'style', ...ofLayer],
  MAP_THEME_STYLE: [...toPlace, 'createTheme', 'style', ...ofLayer],
  MAP_THEME_STYLES: [...toPlace, 'modifyTheme', ...ofLayer],
  PLOTTING: [...toPlace, 'rename'],
  MAP_NAVIGATION: [...toPlace, ...ofLayer],
  COLLECTION: [...toPlace, 'collect', ...ofLayer],
} satisfies Record<string, readonly LayerCommand[]>

const ofModule: Partial<Record<string, keyof typeof menus>> = {
  [ChunkType.MAP_EDIT]: 'MAP_STYLE',
  [ChunkType.MAP_ANALYST]: 'MAP_STYLE',
  [ChunkType.MAP_NAVIGATION]: 'MAP_NAVIGATION',
}

export const isThematic = ({ themeType, isHeatmap }: LayerRecord) => themeType > 0 || isHeatmap
export const isGroup = ({ type }: LayerRecord) => type === 'layerGroup'
export const isPicture = ({ type }: LayerRecord) => type === DatasetType.IMAGE || type === DatasetType.MBImage

function menuFor(layer: LayerRecord, section: keyof LayerSections, module?: string): keyof typeof menus {
  if (section !== 'layers') return section
  if (isGroup(layer)) return 'group'
  if (module === ChunkType.MAP_THEME) return isThematic(layer) ? 'MAP_THEME_STYLES' : 'MAP_THEME_STYLE'
  if (module === ChunkType.MAP_PLOTTING && layer.name.startsWith('PlotEdit_')) return 'PLOTTING'
  return ofModule[module ?? ''] ?? 'COLLECTION'
}

const uncollected: unknown[] = [DatasetType.CAD, DatasetType.IMAGE, DatasetType.MBImage, DatasetType.TEXT]

/** What the menu of a layer offers in a kind of map module. What needs a tool that isn't built is left out. */
export function menuOf(layer: LayerRecord, section: keyof LayerSections, module?: string): MenuEntry[] {
  const isOffered: Partial<Record<LayerCommand, boolean>> = {
    style: module !== ChunkType.MAP_EDIT,
    collect: !isThematic(layer) && !uncollected.includes(layer.type) && module !== ChunkType.MAP_PLOTTING,
  }
  return menus[menuFor(layer, section, module)]
    .filter((command) => isOffered[command] ?? true)
    .map((command) => ({ command, ...(entries[command] as { title: Title; tool?: ToolName }) }))
    .filter(({ tool }) => !tool || toolTable[tool].load)
    .map(({ command, title }) => ({ command, title }))
}

export interface LayerState {
  key: 'isVisible' | 'isSelectable' | 'isEditable' | 'isSnapable'
  operation: 'setLayerVisible' | 'setLayerSelectable' | 'setLayerEditable' | 'setLayerSnapable'
  on: Title
  off: Title
}

const states: readonly LayerState[] = [
  { key: 'isVisible', operation: 'setLayerVisible', on: 'VISIBLE', off: 'NOT_VISIBLE' },
  { key: 'isSelectable', operation: 'setLayerSelectable', on: 'OPTIONAL', off: 'NOT_OPTIONAL' },
  { key: 'isEditable', operation: 'setLayerEditable', on: 'EDITABLE', off: 'NOT_EDITABLE' },
  { key: 'isSnapable', operation: 'setLayerSnapable', on: 'SNAPABLE', off: 'NOT_SNAPABLE' },
]

/** The switches above the menu. Whoever collects has two more. */
export function statesOf(
  layer: LayerRecord,
  section: keyof LayerSections,
  module?: string,
): readonly LayerState[] {
  if (section !== 'layers') return []
  return states.slice(0, menuFor(layer, section, module) === 'COLLECTION' ? 4 : 2)
}

/** Labels have no shape that a finger could select. */
const labels = 7

export const canSwitch = (layer: LayerRecord, { key }: LayerState) =>
  key !== 'isSelectable' || !(isGroup(layer) || isPicture(layer) || layer.themeType === labels)

export function commandImages(): Record<LayerCommand, Picture> {
  const { mapTools } = getPublicAssets()
  return {
    ...getToolAssets().layer,
    setCurrent: mapTools.tools_set_current_layer,
    visibleScale: mapTools.tools_visible_scale_range,
    createTheme: mapTools.tools_new_thematic_map,
    modifyTheme: mapTools.tools_modify_thematic_map,
    rename: mapTools.tools_layer_rename,
  }
}
