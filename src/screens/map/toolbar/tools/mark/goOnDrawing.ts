import type { LayerRecord } from '@/bridge/EngineBridge'
import { ConstToolType } from '@/constants/ConstToolType'
import { setCurrentLayer, store } from '@/store'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { sayWhereMarksGo, showCurrentLayer } from './layerForMarks'

/** Opens the tool for a drawing that was cut off and is on the map again. */
export async function goOnDrawing(layer: LayerRecord): Promise<void> {
  const { marksShown, showFullMap, setToolbarVisible, toolNamed } = ToolbarDispatcher.getParams()
  // Until then the current layer may still change.
  await marksShown?.()
  await store.dispatch(setCurrentLayer(layer))
  await showCurrentLayer()
  ;(await toolNamed?.('markModule'))?.setModuleData()
  sayWhereMarksGo(ConstToolType.MAP_MARKS_DRAW)
  showFullMap?.(true)
  await setToolbarVisible?.(true, ConstToolType.MAP_MARKS_DRAW, { isFullScreen: false })
}
