/*
 * Carries out what the user picks in a layer's menu. `runCommand` is the way in and hands each
 * command to the engine, to a page or, through `callTool`, to a map tool. Tools work on the
 * store's current layer, so `makeCurrent` has to finish before one is opened. Commands that change
 * the list end by calling the `refresh` they were given.
 */
import { DatasetType, type LayerRecord, OMap, OVCollectorType } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { layerTitle } from '@/screens/map/layerTitle'
import { mapWays } from '@/screens/map/mapModule'
import { toolNamed } from '@/screens/map/toolbar/toolNamed'
import type { ToolName } from '@/screens/map/toolbar/toolTable'
import { clearAttributeHistory, getLayers, setCurrentLayer, store } from '@/store'
import { proposedName } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { openMapTool } from '../openMapTool'
import { setScaleLimits } from '../setScaleLimits'
import { isPicture, isThematic, type LayerCommand, type ScaleMenu } from './layerMenus'
import type { LayerRow } from './sections'

/** What tools offer to the layer manager besides their hooks. */
interface LayerTool {
  /** Opens the tool for a layer, over the map. */
  layerListAction?(layer: LayerRecord): unknown
  showSetting?(leadsToMap: boolean): unknown
  showCollection?(collector: number | undefined, layerPath: string): unknown
}

/**
 * Loads a tool by name and awaits one of its actions. A tool that isn't found, or lacks the
 * action, is passed over silently.
 */
async function callTool<Name extends keyof LayerTool>(
  tool: ToolName,
  name: Name,
  ...args: Parameters<NonNullable<LayerTool[Name]>>
): Promise<void> {
  const actions = (await toolNamed(tool))?.actions as LayerTool | undefined
  await (actions?.[name] as ((...given: unknown[]) => unknown) | undefined)?.(...args)
}

/** Makes a layer the current one, or none. Edits of another layer's table can't be undone any more. */
export async function makeCurrent(layer?: LayerRecord, takesMarks = false): Promise<void> {
  // A record of its own tells the user's choice from a layer that was current by itself.
  await store.dispatch(setCurrentLayer(layer && { ...layer, takesMarks }))
  // The history belongs to the table of the layer that was current until now.
  await store.dispatch(clearAttributeHistory())
}

/** Opens the tool that restyles a layer. Such tools work on the current one. */
export async function openStyle(layer: LayerRecord): Promise<void> {
  // Skipped for the layer that is current already, since `makeCurrent` would clear its undo
  // history.
  if (store.getState().layers.currentLayer.path !== layer.path) await makeCurrent(layer)
  // Order matters: a thematic layer goes to the theme tool where the module can modify themes.
  // Elsewhere it falls through and ends at the message, unless it is a picture.
  if (isThematic(layer) && mapWays().layerMenu?.includes('modifyTheme'))
    return callTool('themeModule', 'layerListAction', layer)
  if (isPicture(layer)) return callTool('layerSettingImageModule', 'showSetting', true)
  if (!isThematic(layer)) return callTool('styleModule', 'layerListAction', layer)
  Toast.show(words().Prompt.THE_CURRENT_LAYER_CANNOT_BE_STYLED)
}

/**
 * What the collection tool starts with for each type; other types give undefined.
 */
const collectors: Partial<Record<number | string, number>> = {
  [DatasetType.POINT]: OVCollectorType.POINT_HAND,
  [DatasetType.LINE]: OVCollectorType.LINE_HAND_POINT,
  [DatasetType.REGION]: OVCollectorType.REGION_HAND_POINT,
}

async function remove(layer: LayerRow): Promise<void> {
  // The row that stands for a missing base map has an empty path, which the engine must not get.
  if (!layer.path) return Toast.show(words().Prompt.CHANGE_BASE_MAP)
  const { currentLayer } = store.getState().layers
  // A base map shows as one row but may be several layers, and all of them go.
  const gone = [layer, ...(layer.subLayers ?? [])]
  for (const { path } of gone) await OMap.removeLayer(path)
  // Read after the removal, so that `left` tells which datasources are still in use.
  const left = await store.dispatch(getLayers())
  // Set on a base map's row even when it is a single layer, as an empty array is truthy too.
  if (layer.subLayers) {
    GLOBAL.BaseMapSize = 0
    // Its datasource may hold other layers of the map.
    for (const alias of new Set(gone.map(({ datasourceAlias }) => datasourceAlias)))
      if (alias && !left.some(({ datasourceAlias }) => datasourceAlias === alias))
        await OMap.closeDatasource(alias)
  }
  // `currentLayer` was taken before the layers were read anew, so it is still the one from before
  // the removal.
  if (gone.some(({ path }) => path === currentLayer.path)) await store.dispatch(clearAttributeHistory())
}

function rename(layer: LayerRecord, refresh: () => Promise<void>): void {
  const title = layerTitle(layer)
  NavigationService.navigate('InputPage', {
    headerTitle: words().Map_Layer.LAYERS_LAYER_NAME,
    value: title,
    type: 'name',
    // An empty name, or the one `proposedName` makes of the old title, renames nothing, but the
    // rows are still read anew.
    async cb(name: string) {
      NavigationService.goBack('InputPage')
      if (name && name !== proposedName(title)) await OMap.renameLayer(layer.path, name)
      await refresh()
    },
  })
}

async function setVisibleScale(layer: LayerRecord): Promise<void> {
  const preScale = Number(await OMap.getMapScale())
  const notes = { layerData: layer, preScale }
  await openMapTool('MAP_LAYER_VISIBLE_SCALE', notes, { containerType: 'multiPicker', isFullScreen: false })
}

/** The other end of the range stays. */
export async function setScaleLimit({ path }: LayerRecord, menu: ScaleMenu, scale: number): Promise<void> {
  // Both ends are set in one call, so the one not asked about is read first: a new minimum of 5000
  // is passed with the present maximum.
  const [min, max] = [await OMap.getMinVisibleScale(path), await OMap.getMaxVisibleScale(path)]
  await (menu === 'MAP_MIN_SCALE' ? setScaleLimits(path, scale, max) : setScaleLimits(path, min, scale))
}

/**
 * Types of layer from which a theme can be made.
 */
const themed: unknown[] = [
  DatasetType.POINT,
  DatasetType.LINE,
  DatasetType.REGION,
  DatasetType.GRID,
  DatasetType.DEM,
]

async function createTheme(layer: LayerRecord): Promise<void> {
  if (layer.themeType > 0 || !themed.includes(layer.type))
    return Toast.show(words().Prompt.LAYER_CANNOT_CREATE_THEMATIC_MAP)
  await openMapTool('MAP_THEME_CREATE_BY_LAYER', { currentLayer: layer }, { isFullScreen: true })
}

/** Opens the tool that changes a theme; of a layer without one it makes a theme. */
export async function openTheme(layer: LayerRecord): Promise<void> {
  if (!isThematic(layer)) return createTheme(layer)
  await makeCurrent(layer)
  return callTool('themeModule', 'layerListAction', layer)
}

/**
 * Shown and made editable first, then current with `takesMarks`, which marks it as the user's own
 * choice.
 */
async function setCurrent(layer: LayerRecord): Promise<void> {
  await OMap.showLayer(layer.path)
  await OMap.setLayerEditable(layer.path, true)
  await makeCurrent(layer, true)
  Toast.show(`${words().Prompt.THE_CURRENT_LAYER}  ${isolated(layerTitle(layer))}`)
}

/** Runs an entry of a layer's menu. `refresh` reads the layers anew; the base map is switched in the menu itself. */
export async function runCommand(
  command: Exclude<LayerCommand, 'switchBaseMap'>,
  layer: LayerRow,
  refresh: () => Promise<void>,
): Promise<void> {
  switch (command) {
    case 'fullExtent':
      // The map is opened first; a falsy answer from the engine then brings up the message that
      // there is no data.
      NavigationService.navigate('MapView')
      if (!(await OMap.setLayerFullView(layer.path))) Toast.show(words().Application.NO_DATA)
      return
    case 'setCurrent':
      await setCurrent(layer)
      return refresh()
    case 'visibleScale':
      return setVisibleScale(layer)
    case 'rename':
      return rename(layer, refresh)
    case 'share':
      // Loaded when first used, so the sharing code isn't needed to show the menu.
      return (await import('./shareLayer')).shareLayer(layer)
    case 'remove':
      await remove(layer)
      return refresh()
    case 'style':
    case 'modifyTheme':
      return openStyle(layer)
    case 'createTheme':
      return createTheme(layer)
    case 'collect':
      // The layer must be current before collecting begins, and the map comes to the front last.
      await makeCurrent(layer)
      await callTool('collectionModule', 'showCollection', collectors[layer.type], layer.path)
      return NavigationService.navigate('MapView')
  }
}
