import { ConstPath } from '@/constants/ConstPath'
import { type CurrentMap, getSymbolTemplates, type MapRecord, openMap, setTemplate, store } from '@/store'
import { dressMap } from '../../../dressMap'
import { tellMissingData } from '../../../openMapData'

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
