/*
 * Gathers the base maps a user can choose from: the built-in ones, two open services and those of
 * the account, less the engine types in `notOffered`. Each source becomes an item whose action
 * opens it and passes on the callback.
 */
import { EngineType } from '@/bridge/EngineBridge'
import { ConstOnline } from '@/constants/ConstOnline'
import { baseMapTitle } from '@/screens/mine/baseMaps/baseMapTitle'
import { accountBaseMaps, store } from '@/store'
import { OpenData } from '@/utils/baseMaps'
import { type BaseMapItem, baseMapItem, layerManagerData } from '@/utils/layerManagerData'

/** Their services need more than an address. */
const notOffered: unknown[] = [EngineType.BaiDu, EngineType.GoogleMaps]

/** What can lie under the map, first what can be shown. */
export function baseMapChoices(): BaseMapItem[] {
  const { Sentinel2, OpenTopoMap } = ConstOnline
  const own = accountBaseMaps(store.getState()).filter(
    ({ DSParams }) => !notOffered.includes(DSParams.engineType),
  )
  const choices = [
    ...layerManagerData(),
    ...[Sentinel2, OpenTopoMap, ...own].map((source) =>
      baseMapItem(baseMapTitle(source), source, (done) => void OpenData(source, source.layerIndex, done)),
    ),
  ]
  // Filtering twice keeps the order within both halves.
  return [...choices.filter(({ isNamed }) => isNamed), ...choices.filter(({ isNamed }) => !isNamed)]
}
