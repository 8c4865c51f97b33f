import { OMap } from '@/bridge/EngineBridge'
import { saveMap, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { nameOfOpenMap } from '../../../nameOfOpenMap'

/**
 * Collected objects are on the device at once. The map must show them again when the application has died, so it is
 * saved as soon as `begin` has given it a new layer. Only changes of a saved map that the user hasn't decided on wait.
 */
export async function keepOnMap(begin: () => Promise<void>): Promise<void> {
  const isUndecided = Boolean(store.getState().map.currentMap.path) && (await OMap.mapIsModified())
  await begin()
  if (!isUndecided && (await OMap.mapIsModified()))
    await store.dispatch(saveMap({ mapName: await nameOfOpenMap(), nModule: GLOBAL.Type }))
}
