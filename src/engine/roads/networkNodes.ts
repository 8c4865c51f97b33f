import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import type { DatasetInfo, DatasetRef } from '../data/types'
import { isPlaced, transformer, wgs84 } from '../geometry/crs'
import type { Line } from '../geometry/types'
import type { DeviceSession } from '../session'
import type { RoadNetwork } from './RoadNetwork'

/** The dataset with the nodes of a network. It belongs to the dataset of the edges and goes where that goes. */
export const nodesOf = (network: string): string => `${network}_Node`

/**
 * The nodes of a network as a dataset that a map can show. Its objects say by which numbers the network knows them: where
 * they no longer do, it is written anew.
 */
export async function nodeDataset(
  { data, dataChanged }: DeviceSession,
  { path, dataset }: DatasetRef,
  network: RoadNetwork,
): Promise<DatasetInfo> {
  const { crs } = await data.dataset({ path, dataset })
  const way = network.about.isOnEarth && isPlaced(crs) ? transformer(wgs84, crs) : null
  const nodes: Line = network.nodes.map((position) => way?.(position) ?? position)
  const ref = { path, dataset: nodesOf(dataset) }
  const { datasets } = await data.datasource(path)
  const there = datasets.find(({ name }) => name === ref.dataset)
  if (there) {
    const ids = nodes.map((_, node) => node + 1)
    const stored = there.count === nodes.length ? await data.features(ref, ids) : []
    const isSame = ({ geometry }: (typeof stored)[number], node: number) =>
      String(geometry?.coordinates) === String(nodes[node])
    if (stored.length === nodes.length && stored.every(isSame)) return there
    await data.deleteDataset(path, ref.dataset)
  }
  const made = await data.createDataset(
    path,
    {
      ...{ name: ref.dataset, type: DatasetType.POINT, crs },
      fields: [plainField('OvNodeID', FieldType.INT32)],
    },
    nodes.map((coordinates, node) => ({
      geometry: { type: 'Point', coordinates },
      values: { OvNodeID: node + 1 },
    })),
  )
  dataChanged(path, ref.dataset)
  return made
}
