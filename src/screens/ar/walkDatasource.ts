import { OCollectSceneFormView } from '@/bridge/EngineBridge'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'
import { store } from '@/store'

const records = browserKeyValueStore('device')
/** Earlier versions had one for all accounts. It is theirs who walk first. */
const shared = 'walkDatasource'
const own = () => `${shared} ${store.getState().user.currentUser.userName}`

/** The alias of the datasource that takes an account's recorded walks: the one used last, else a new one named after the time. */
export async function walkDatasource(): Promise<string> {
  const last = await records.get<string>(own())
  if (last) return last
  const alias = (await records.get<string>(shared)) ?? (await OCollectSceneFormView.getSystemTime())
  await chooseWalkDatasource(alias)
  await records.remove(shared)
  return alias
}

/** Further walks go there. */
export const chooseWalkDatasource = (alias: string): Promise<void> => records.set(own(), alias)
