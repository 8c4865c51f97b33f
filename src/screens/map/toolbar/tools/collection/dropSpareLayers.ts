import { OCollector, OMap } from '@/bridge/EngineBridge'
import { getLayers, saveMap, setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { nameOfOpenMap } from '../../../nameOfOpenMap'

/**
 * Whoever has only looked at a symbol finds no layer of it afterwards: a layer stays on the map with its first object. The
 * ways of a building go even then, where the map doesn't show them otherwise.
 */
export async function dropSpareLayers(): Promise<void> {
  const dropped = await OCollector.dropSpareLayers()
  if (!dropped?.length) return
  const { layers, map } = store.getState()
  if (dropped.includes(layers.currentLayer.path ?? '')) await store.dispatch(setCurrentLayer())
  await store.dispatch(getLayers())
  // The map was saved with them. Changes that the user hasn't decided on wait.
  if (map.currentMap.path && !(await OMap.mapIsModified()))
    await store.dispatch(saveMap({ mapName: await nameOfOpenMap(), nModule: GLOBAL.Type }))
}
