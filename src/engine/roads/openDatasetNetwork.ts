import type { FileService } from '@/platform/files/files'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'
import type { createSideWork } from '../worker/sideWork'
import { datasourceName, networksOf } from './networkFiles'
import { networkOfLines } from './networkOfLines'
import { openNetwork } from './openNetwork'
import type { RoadNetwork } from './RoadNetwork'

/** The network that an open dataset shows: out of its file, or made anew where there is none that still fits. */
export async function openDatasetNetwork(
  { data, account }: DeviceSession,
  files: FileService,
  sideWork: ReturnType<typeof createSideWork>,
  { path, dataset }: DatasetRef,
): Promise<RoadNetwork> {
  const { type, count } = await data.dataset({ path, dataset })
  if (type !== DatasetType.Network) throw new DataError('WrongKind', `${dataset} is no network`)
  const own = (await networksOf(account, files)).find(
    ({ about }) => about.dataset === dataset && about.datasource === datasourceName(path),
  )
  const kept = own && (await openNetwork(own.path, files))
  if (kept?.size === count) return kept
  return networkOfLines(sideWork, { path, dataset }, 'roadName')
}
