import type { DatasetRef } from '../data/types'
import type { createSideWork } from '../worker/sideWork'
import { unpackNetwork } from './Network'
import { RoadNetwork } from './RoadNetwork'

/** Makes a network of an open dataset, to be used at once: nothing of it is kept. The field holds the names of its roads. */
export const networkOfLines = (
  sideWork: ReturnType<typeof createSideWork>,
  lines: DatasetRef,
  roadField: string,
): Promise<RoadNetwork> =>
  sideWork({
    ...{ job: 'network', inputs: [lines], order: { roadField } },
    takeHome: async (_from, _made, content) => new RoadNetwork(unpackNetwork(content!)),
  })
