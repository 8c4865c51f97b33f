import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { getLayers, setCurrentLayer, store } from '@/store'
import { showOwnMarks } from '../../../dressMap'
import { layerTitle } from '../../../layerTitle'
import { presentWork } from '../../../strip/presentWork'
import type { ToolCode } from '../../FunctionModule'
import { userName } from '../start/account'

/** Marks go to the user's own, whatever was looked at or collected before, unless another layer was chosen for them. */
export async function chooseLayerForMarks(): Promise<void> {
  const { currentLayer } = store.getState().layers
  if (!currentLayer.takesMarks && LayerUtils.getLayerType(currentLayer) !== 'TAGGINGLAYER') {
    // A map that has become a plan takes no marks of the earth.
    const layer = (await OMap.getCurrentTaggingLayer(userName())) ?? (await showOwnMarks(userName()))
    if (layer) await store.dispatch(setCurrentLayer(layer))
  }
  await showCurrentLayer()
}

/** Whoever draws into a layer that was hidden sees what is there, and what comes. */
export async function showCurrentLayer(): Promise<void> {
  const { path } = store.getState().layers.currentLayer
  if (!path) return
  await OMap.showLayer(path)
  await store.dispatch(getLayers())
}

/** In the strip above the map, for as long as this bar is open. */
export function sayWhereMarksGo(bar: ToolCode, way?: string): void {
  const { currentLayer } = store.getState().layers
  const { type, path } = currentLayer
  const subject = words().Map_Main_Menu.PLOTS
  presentWork.say(type ? { bar, kind: type, subject, layer: layerTitle(currentLayer), path, way } : undefined)
}
