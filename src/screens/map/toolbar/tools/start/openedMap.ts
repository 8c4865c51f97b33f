import { OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { ConstPath } from '@/constants/ConstPath'
import {
  type CurrentMap,
  clearAttributeHistory,
  closeMap,
  getLayers,
  getSymbolPlots,
  getSymbolTemplates,
  type MapRecord,
  openMap,
  setCurrentSymbols,
  setTemplate,
  store,
} from '@/store'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { tellMissingData } from '../../../openMapData'
import { startMarks } from '../../../startMarks'
import { folders, userName } from './account'

/** Closes the open map and all that was known of it. */
export async function leaveOpenMap(): Promise<void> {
  await OMap.removeLegendListener()
  await store.dispatch(closeMap())
  await hideMedia()
  GLOBAL.clearMapData?.()
  await store.dispatch(clearAttributeHistory())
  await store.dispatch(setCurrentSymbols())
}

/** Shows a saved map with what belongs to it. False: it can't be opened, and no map is open. */
export async function showSavedMap(record: MapRecord): Promise<CurrentMap | false> {
  const map = await store.dispatch(openMap(record))
  if (!map) return false
  await store.dispatch(map.Template ? getSymbolTemplates(templateOf(map)) : setTemplate())
  await dressMap(true)
  await tellMissingData()
  return map
}

const templateOf = ({ name, Template }: CurrentMap) => ({
  path: `${ConstPath.UserPath}${Template}`,
  name: name ?? '',
})

/** What lies over and beside every map: the user's marks, the legend, the scale, plot symbols. */
export async function dressMap(isSaved: boolean, newName?: string): Promise<void> {
  await startMarks(isSaved)
  await store.dispatch(getLayers({ type: -1, currentLayerIndex: 0 }))
  GLOBAL.legend?.getLegendData()
  GLOBAL.scaleView?.getInitialData()
  await showMedia()
  if (GLOBAL.Type !== ChunkType.MAP_PLOTTING) return
  const path = `${folders.account}${ConstPath.RelativePath.Plotting}PlotLibData`
  if (await FileTools.fileIsExist(path))
    await store.dispatch(getSymbolPlots({ path, isFirst: true, newName }))
}

/** Photos that can't be shown keep nobody from their map. */
async function showMedia(): Promise<void> {
  try {
    for (const { name, isVisible } of await OMap.getTaggingLayers(userName()))
      if (isVisible) await OMediaCollector.showMedia!(name)
  } catch (error) {
    console.warn(`The map's photos can't be shown: ${error}`)
  }
}

const hideMedia = () =>
  OMediaCollector.removeMedias!().catch((error: unknown) => console.warn(`The photos stay: ${error}`))
