import type { FileService } from '@/platform/files/files'
import type { Remote } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DataService, DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'
import type { createSideWork } from '../worker/sideWork'
import { type Network, unpackNetwork } from './Network'
import { datasourceName, networksOf } from './networkFiles'
import { networkOfLines } from './networkOfLines'
import { RoadNetwork } from './RoadNetwork'
import { weightField } from './weightField'

/**
 * The network that an open dataset shows: out of its file, or made anew where there is none that still fits. Whoever closes a
 * road there, names it, or gives it another weight, gets other ways.
 */
export async function openDatasetNetwork(
  { data, account }: DeviceSession,
  files: FileService,
  sideWork: ReturnType<typeof createSideWork>,
  { path, dataset }: DatasetRef,
): Promise<RoadNetwork> {
  const { type } = await data.dataset({ path, dataset })
  if (type !== DatasetType.Network) throw new DataError('WrongKind', `${dataset} is no network`)
  const own = (await networksOf(account, files)).find(
    ({ about }) => about.dataset === dataset && about.datasource === datasourceName(path),
  )
  const kept = own && unpackNetwork(await files.read(own.path))
  if (kept && (await isAsStored(kept, data, { path, dataset }))) return new RoadNetwork(kept)
  return networkOfLines(sideWork, { path, dataset }, 'roadName')
}

async function isAsStored(
  { about, lengths, isOneWay, roads }: Network,
  data: Remote<DataService>,
  ref: DatasetRef,
): Promise<boolean> {
  const columns = [weightField, 'oneway', 'roadName'].map((field) => data.column(ref, field))
  // Somebody may have taken a field away.
  const [weights, oneWays, names] = await Promise.all(columns).catch(() => [])
  return (
    weights?.numbers.length === lengths.length &&
    lengths.every(
      (length, edge) =>
        weights.numbers[edge] === length &&
        oneWays.numbers[edge] === isOneWay[edge] &&
        (names.texts?.[names.numbers[edge]] ?? '') === about.roads[roads[edge]],
    )
  )
}
