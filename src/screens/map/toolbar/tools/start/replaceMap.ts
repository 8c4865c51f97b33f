import { type CurrentMap, endMap, type MapRecord, readMap, store } from '@/store'
import { showSavedMap } from './showSavedMap'

/** Opens a saved map in place of the open one, which only goes when that can be read. Rejects when it can't. */
export async function replaceMap(next: MapRecord): Promise<CurrentMap> {
  await readMap(next)
  await store.dispatch(endMap())
  const map = await showSavedMap(next)
  if (!map) throw new Error(`${next.name} can't be shown`)
  return map
}
