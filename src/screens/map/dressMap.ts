import { OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import { marksDataset } from '@/constants/marksDataset'
import { getLayers, getSymbolPlots, setCurrentLayer, store } from '@/store'
import { ownPlotFolder } from '@/store/plotLibrary'
import { accountFolder } from '@/utils/accountFolder'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { mapWays } from './mapModule'
import { userName } from './toolbar/tools/start/account'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The layer that takes the user's marks. */
    TaggingDatasetName?: string
    /** The plot libraries of the open map are loaded. */
    isInitSymbolPlotsEnd?: boolean
  }
}

const currentLayer = () => store.getState().layers.currentLayer
let marks: Promise<void> = Promise.resolve()
/** Once the user's marks lie on the open map, or can't. */
export const marksShown = (): Promise<void> => marks.catch(() => undefined)

/**
 * Brings what lies over and beside every map: the user's marks and photos, the legend, the scale, plot symbols. `newName`
 * names the plot symbols of a map that begins.
 */
export function dressMap(newName?: string): Promise<void> {
  dressing = dress(newName)
  return dressing
}

let dressing: Promise<void> = Promise.resolve()
/** Once all of that is there, or can't be. */
export const mapDressed = (): Promise<void> => dressing.catch(() => undefined)

async function dress(newName?: string): Promise<void> {
  marks = showMarks()
  await marks
  GLOBAL.legend?.getLegendData()
  GLOBAL.scaleView?.getInitialData()
  await showMedia()
  if (!mapWays().hasPlots) return
  await FileTools.initPlotLibraries(userName())
  const path = `${accountFolder(userName())}${ConstPath.RelativePath.Plotting}${ownPlotFolder}`
  if (await FileTools.fileIsExist(path))
    await store.dispatch(getSymbolPlots({ path, isFirst: true, newName }))
  GLOBAL.isInitSymbolPlotsEnd = true
}

async function showMarks(): Promise<void> {
  await store.dispatch(getLayers({ currentLayerIndex: 0 }))
  const user = userName()
  const first = currentLayer()
  const layer = await showOwnMarks(user)
  if (!layer) return
  GLOBAL.TaggingDatasetName = layer.name
  await OMap.setLayerEditable(layer.name, true)
  await store.dispatch(getLayers())
  // Whoever has chosen a layer meanwhile keeps it, even if it is the one from before.
  if (currentLayer() === first) await store.dispatch(setCurrentLayer(layer))
}

/** Brings the user's marks onto the map, and answers the layer that takes new ones. */
export async function showOwnMarks(user: string) {
  if (!(await OMap.openTaggingDataset(user))) return undefined
  if (!(await OMap.hasDefaultTagging(user))) await OMap.newTaggingDataset(marksDataset, user)
  return OMap.getCurrentTaggingLayer(user)
}

/** Photos that can't be shown keep nobody from their map. */
async function showMedia(): Promise<void> {
  OMediaCollector.setCalloutTapListener((info) => NavigationService.navigate('MediaEdit', { info }))
  try {
    for (const { name, isVisible } of await OMap.getTaggingLayers(userName()))
      if (isVisible) await OMediaCollector.showMedia(name)
  } catch (error) {
    console.warn(`The map's photos can't be shown: ${error}`)
  }
}
