import { getLayerIconByType, type Picture } from '@/assets'
import { DatasetType, EngineType } from '@/bridge/EngineBridge'
import { store } from '@/store'
import { OpenData } from '@/utils/baseMaps'
import { layerManagerData } from '@/utils/layerManagerData'

interface BaseMapChoice {
  title: string
  image: Picture
  /** Calls back once the map has changed. */
  action(done: () => void): void
}

/** Their services need more than an address. */
const notOffered: unknown[] = [EngineType.BaiDu, EngineType.GoogleMaps]

/** The base maps of the account, or those that every account begins with. */
export function accountBaseMaps() {
  const { map, user } = store.getState()
  return map.baseMaps[String(user.currentUser.userId ?? '')] ?? map.baseMaps.default ?? []
}

/** What can lie under the map. */
export function baseMapChoices(): BaseMapChoice[] {
  const image = getLayerIconByType(DatasetType.IMAGE)
  const own = accountBaseMaps().filter(({ DSParams }) => !notOffered.includes(DSParams.engineType))
  return [
    ...layerManagerData(),
    ...own.map((source) => ({
      title: source.mapName,
      image,
      action: (done: () => void) => void OpenData(source, source.layerIndex, done),
    })),
  ]
}
