import { OMap, OMediaCollector } from '@/bridge/EngineBridge'
import { ConstPath } from '@/constants/ConstPath'
import {
  type CurrentMap,
  clearAttributeHistory,
  closeMap,
  getSymbolTemplates,
  type MapRecord,
  openMap,
  setCurrentSymbols,
  setTemplate,
  store,
} from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { dressMap } from '../../../dressMap'
import { tellMissingData } from '../../../openMapData'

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

const hideMedia = () =>
  OMediaCollector.removeMedias!().catch((error: unknown) => console.warn(`The photos stay: ${error}`))
