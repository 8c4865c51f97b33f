import { OMap } from '@/bridge/EngineBridge'
import { store } from '@/store'

/** What the open map is saved as. A dot belongs to the name; only the ending of a file doesn't. */
export async function nameOfOpenMap(): Promise<string> {
  const { map, layers, collection } = store.getState()
  const { name } = map.currentMap
  if (name) return name.replace(/\.xml$/i, '')
  const known = await OMap.getMapInfo()
  return known?.name || (layers.layers.length > 0 && collection.datasourceName) || ''
}
