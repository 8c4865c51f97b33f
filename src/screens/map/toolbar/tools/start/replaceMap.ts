import { endMap, getSymbolTemplates, type MapRecord, openMap, readMap, setTemplate, store } from '@/store'
import { templateOf } from '@/utils/mapSidecar'
import { dressMap } from '../../../dressMap'
import { tellMissingData } from '../../../openMapData'

/**
 * Shows a saved map, with what belongs to it, in place of the open one. That one goes only when the next can be read; it
 * rejects when it can't.
 */
export async function replaceMap(next: MapRecord): Promise<void> {
  await readMap(next)
  await store.dispatch(endMap())
  const map = await store.dispatch(openMap(next))
  if (!map) throw new Error(`${next.name} can't be shown`)
  const path = templateOf(map)
  await store.dispatch(path ? getSymbolTemplates({ path, name: map.name }) : setTemplate())
  await dressMap().catch((error: unknown) => console.warn(`The map isn't complete: ${error}`))
  await tellMissingData()
}
