/*
 * Decides what the layer manager offers for a layer: the entries of its menu, the switches above
 * them and the images beside them. The answer depends on the section in which the layer is listed,
 * on its kind and on the map module's `MapWays`. `menuOf` takes the commands from `commandsFor`,
 * gives them titles and drops what the service can't do; `statesOf` and `canSwitch` do the like
 * for the switches. Nothing here runs a command or keeps state.
 */
import { getPublicAssets, type Picture } from '@/assets'
import { getToolAssets } from '@/assets/getToolAssets'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import type { LanguagePack } from '@/language'
import type { MapWays } from '@/screens/map/mapModule'
import { hasTeamService } from '@/utils/teamService'
import type { LayerSections } from './sections'

type Title = keyof LanguagePack['Map_Layer']

/** What can be done with a layer, in the user's words. */
const entries = {
  fullExtent: { title: 'LAYERS_FULL_VIEW_LAYER' },
  setCurrent: { title: 'LAYERS_SET_AS_CURRENT_LAYER' },
  visibleScale: { title: 'LAYERS_SET_VISIBLE_SCALE' },
  style: { title: 'LAYERS_LAYER_STYLE' },
  createTheme: { title: 'LAYERS_CREATE_THEMATIC_MAP' },
  modifyTheme: { title: 'LAYERS_MODIFY_THEMATIC_MAP' },
  collect: { title: 'LAYERS_COLLECT' },
  rename: { title: 'LAYERS_RENAME' },
  share: { title: 'LAYERS_SHARE' },
  remove: { title: 'LAYERS_REMOVE' },
  switchBaseMap: { title: 'BASEMAP_SWITH' },
} satisfies Record<string, { title: Title }>

/**
 * Taken from the keys of `entries`, so a new command is added there and then needs an image in
 * `commandImages` too.
 */
export type LayerCommand = keyof typeof entries

export interface MenuEntry {
  command: LayerCommand
  title: Title
}

/**
 * Heatmaps count as thematic even when `themeType` is 0.
 */
export const isThematic = ({ themeType, isHeatmap }: LayerRecord) => themeType > 0 || isHeatmap
export const isGroup = ({ type }: LayerRecord) => type === 'layerGroup'
export const isPicture = ({ type }: LayerRecord) => type === DatasetType.IMAGE || type === DatasetType.MBImage

const toPlace = ['fullExtent', 'setCurrent', 'visibleScale'] as const
/**
 * Marks and base maps have fixed menus, whatever the map module or the layer's type.
 */
const ofSection = { marks: toPlace, baseMap: ['switchBaseMap', 'remove'] } as const

/** Plot symbols are drawn into these, so that they stay. */
const isForPlots = ({ name }: LayerRecord, { hasPlots }: MapWays) => hasPlots && name.startsWith('PlotEdit_')

function commandsFor(
  layer: LayerRecord,
  section: keyof LayerSections,
  ways: MapWays,
): readonly LayerCommand[] {
  // The checks run from the narrowest case to the general one; a layer for plots gets no `remove`,
  // since symbols are drawn into it.
  if (section !== 'layers') return ofSection[section]
  if (isGroup(layer)) return ['fullExtent', 'rename', 'remove']
  if (isForPlots(layer, ways)) return [...toPlace, 'rename', 'share']
  // A module without a menu of its own offers collecting alone. Otherwise its order is kept,
  // between the common entries.
  const { layerMenu = ['collect'] } = ways
  return [
    ...toPlace,
    ...layerMenu.filter((command) => suits(command, layer, ways)),
    'rename',
    'share',
    'remove',
  ]
}

const collected: unknown[] = [DatasetType.POINT, DatasetType.LINE, DatasetType.REGION]

/**
 * With a module menu of `style`, `createTheme` and `modifyTheme`, a thematic layer keeps just
 * `modifyTheme`, while a plain one keeps the other two.
 */
function suits(command: LayerCommand, layer: LayerRecord, { layerMenu }: MapWays): boolean {
  if (command === 'modifyTheme') return isThematic(layer)
  if (command === 'collect') return !isThematic(layer) && collected.includes(layer.type)
  // Where themes are made, a thematic layer is changed as one.
  return !isThematic(layer) || !layerMenu?.includes('modifyTheme')
}

/** What the menu of a layer offers in a kind of map module. */
export function menuOf(layer: LayerRecord, section: keyof LayerSections, ways: MapWays): MenuEntry[] {
  // Sharing needs the team service, so it is dropped last, for all sections alike.
  return commandsFor(layer, section, ways)
    .map((command) => ({ command, title: entries[command].title }))
    .filter(({ command }) => command !== 'share' || hasTeamService())
}

/** Asks for one end of the range of scales in which a layer shows. */
export type ScaleMenu = 'MAP_MIN_SCALE' | 'MAP_MAX_SCALE'

/** What it offers. */
export const mscaleData = [5000, 10_000, 25_000, 50_000, 100_000, 250_000, 500_000, 1_000_000].map(
  (scale) => ({ title: `1:${scale.toLocaleString('en')}`, scale }),
)

export interface LayerState {
  key: 'isVisible' | 'isSelectable' | 'isEditable' | 'isSnapable'
  operation: 'setLayerVisible' | 'setLayerSelectable' | 'setLayerEditable' | 'setLayerSnapable'
  on: Title
  off: Title
}

/**
 * Order matters: `statesOf` cuts this list after the second entry, leaving visible and selectable.
 */
const states: readonly LayerState[] = [
  { key: 'isVisible', operation: 'setLayerVisible', on: 'VISIBLE', off: 'NOT_VISIBLE' },
  { key: 'isSelectable', operation: 'setLayerSelectable', on: 'OPTIONAL', off: 'NOT_OPTIONAL' },
  { key: 'isEditable', operation: 'setLayerEditable', on: 'EDITABLE', off: 'NOT_EDITABLE' },
  { key: 'isSnapable', operation: 'setLayerSnapable', on: 'SNAPABLE', off: 'NOT_SNAPABLE' },
]

/** The switches above the menu. Layers that are drawn into have two more. */
export function statesOf(
  layer: LayerRecord,
  section: keyof LayerSections,
  ways: MapWays,
): readonly LayerState[] {
  // Marks and the base map have no switches here.
  if (section !== 'layers') return []
  return states.slice(0, ways.hasFixedLayers || isGroup(layer) || isForPlots(layer, ways) ? 2 : 4)
}

/** Labels have no shape that a finger could select. */
const labels = 7

/**
 * Limits just the switch for selecting; the others can be used on every layer that shows them.
 */
export const canSwitch = (layer: LayerRecord, { key }: LayerState) =>
  key !== 'isSelectable' || !(isGroup(layer) || isPicture(layer) || layer.themeType === labels)

/**
 * The spread comes first, so that the five images named after it win over any of the same name.
 */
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
