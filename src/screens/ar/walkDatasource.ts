import { OCollectSceneFormView } from '@/bridge/EngineBridge'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('device')
const COLLECT_SCENE_HISTORY_DATASOURCE_ALIAS_KEY = 'walkDatasource'

/** The alias of the datasource that takes recorded walks: the one used last, else a new one named after the time. */
export async function walkDatasource(): Promise<string> {
  const last = await records.get<string>(COLLECT_SCENE_HISTORY_DATASOURCE_ALIAS_KEY)
  if (last) return last
  const alias = await OCollectSceneFormView.getSystemTime()
  await chooseWalkDatasource(alias)
  return alias
}

/** Further walks go there. */
export const chooseWalkDatasource = (alias: string): Promise<void> =>
  records.set(COLLECT_SCENE_HISTORY_DATASOURCE_ALIAS_KEY, alias)
