/*
 * Makes the newest layer current, editable if asked, and redraws the map; the layers are fetched
 * again at the end because the first answer predates these changes.
 */
import { OMap } from '@/bridge/EngineBridge'
import { newestLayer } from '@/screens/layers/newestLayer'
import { getLayers, setCurrentLayer, store } from '@/store'

export async function makeNewestCurrent(isEditable: boolean): Promise<void> {
  const layer = newestLayer(await store.dispatch(getLayers()))
  if (!layer) return
  await store.dispatch(setCurrentLayer(layer))
  if (isEditable) await OMap.setLayerEditable(layer.path, true)
  await OMap.refreshMap()
  await store.dispatch(getLayers())
}
