import { EngineType } from '@/bridge/EngineBridge'
import { ConstOnline } from '@/constants/ConstOnline'
import { store } from '@/store'
import { OpenData } from '../baseMaps'
import { type BaseMapItem, baseMapItem, layerManagerData } from './layerManagerData'

/** Their services need more than an address. */
const notOffered: unknown[] = [EngineType.BaiDu, EngineType.GoogleMaps]

/** The base maps of the account, or those that every account begins with. */
export function accountBaseMaps() {
  const { map, user } = store.getState()
  return map.baseMaps[String(user.currentUser.userId ?? '')] ?? map.baseMaps.default ?? []
}

/** What can lie under the map, first what can be shown. */
export function baseMapChoices(): BaseMapItem[] {
  const { Sentinel2, OpenTopoMap } = ConstOnline
  const own = accountBaseMaps().filter(({ DSParams }) => !notOffered.includes(DSParams.engineType))
  const choices = [
    ...layerManagerData(),
    ...[Sentinel2, OpenTopoMap, ...own].map((source) =>
      baseMapItem(source.mapName, source, (done) => void OpenData(source, source.layerIndex, done)),
    ),
  ]
  return [...choices.filter(({ isNamed }) => isNamed), ...choices.filter(({ isNamed }) => !isNamed)]
}
