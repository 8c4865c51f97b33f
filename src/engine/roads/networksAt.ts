/*
 * Hands out road networks one by one, and opens or builds the next only when the caller asks for
 * it. Kept files are judged by what they say of themselves before they are opened. After them come
 * line datasets, judged by their bounds and then by whether they have the field of road names. A
 * caller who stops early saves the rest of this work.
 */
import type { FileService } from '@/platform/files/files'
import { DatasetType } from '../codes/DatasetType'
import type { DatasetInfo, DatasourceInfo } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { transformer, wgs84 } from '../geometry/crs'
import { isOnEarth } from '../geometry/localPlane'
import type { Position } from '../geometry/types'
import type { DeviceSession } from '../session'
import type { createSideWork } from '../worker/sideWork'
import { createAccountDatasources } from '../workspace/accountDatasources'
import { covers, networksOf } from './networkFiles'
import { networkOfLines } from './networkOfLines'
import { openNetwork } from './openNetwork'
import type { RoadNetwork } from './RoadNetwork'
import { roadName } from './roadName'

/**
 * Finds networks that reach all of some places: first those that the account has, the newest before the others, then new
 * ones of roads in `others` and in the account's data.
 */
export function createNetworksAt(
  session: DeviceSession,
  files: FileService,
  sideWork: ReturnType<typeof createSideWork>,
) {
  const { data } = session
  const datasources = createAccountDatasources(session, files)

  const ofRoads = async (path: string, dataset: string): Promise<RoadNetwork | null> => {
    await data.openDatasource(path, true)
    try {
      const lines = { path, dataset }
      const isRoads = (await data.fields(lines)).some(({ name }) => name === roadName)
      // Awaited here, or the datasource would be closed while the network is still being made of
      // it.
      return isRoads ? await networkOfLines(sideWork, lines, roadName) : null
    } finally {
      await data.closeDatasource(path)
    }
  }

  return async function* (
    places: readonly Position[],
    others: readonly DatasourceInfo[],
  ): AsyncGenerator<RoadNetwork> {
    const reaches = (about: Parameters<typeof covers>[0]) => places.every((place) => covers(about, place))
    const kept = (await networksOf(session.account, files)).sort((a, b) => b.written - a.written)
    // A file that fails to open ends the whole search with its error.
    for (const { path, about } of kept) if (reaches(about)) yield openNetwork(path, files)

    // Bounds are compared in degrees, so a dataset can pass though no road of it runs near the
    // places.
    const isNear = ({ type, bounds, crs }: DatasetInfo) =>
      type === DatasetType.LINE &&
      bounds !== null &&
      isOnEarth(crs) &&
      reaches({ isOnEarth: true, bounds: movedBounds(bounds, transformer(crs, wgs84)) })
    const all = [...others, ...(await datasources()).map(([, info]) => info)]
    // A datasource in both lists is searched once: the later entry, the account's, replaces the
    // other but keeps its turn.
    for (const { path, datasets } of new Map(all.map((info) => [info.path, info])).values())
      for (const { name } of datasets.filter(isNear)) {
        const network = await ofRoads(path, name)
        if (network) yield network
      }
  }
}
