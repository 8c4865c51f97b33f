import { nodeDataset } from '@/engine/roads/networkNodes'
import { openDatasetNetwork } from '@/engine/roads/openDatasetNetwork'
import type { createSideWork } from '@/engine/worker/sideWork'
import type { FileService } from '@/platform/files/files'
import { createQueue } from '@/platform/queue'
import type { HeldDataset, HeldObjects } from './HeldObjects'

/** Answers a held dataset once its objects can be read. */
export type Readable = (id: string) => Promise<HeldDataset>

/**
 * The nodes of a network are written down as soon as somebody wants to see them, and anew where they no longer fit. All
 * other datasets are there.
 */
export function readableDatasets(
  held: HeldObjects,
  files: FileService,
  sideWork: ReturnType<typeof createSideWork>,
): Readable {
  const { session } = held
  /** Networks whose nodes were looked at since any data have changed. */
  const looked = new Map<string, Promise<unknown>>()
  session.events.on('dataChanged', () => looked.clear())

  const inTurn = createQueue()

  /** Data may change while somebody is still writing the nodes down: nobody else begins before that is done. */
  const look = (path: string, dataset: string) =>
    inTurn(async () => {
      const edges = { path, dataset }
      await nodeDataset(session, edges, await openDatasetNetwork(session, files, sideWork, edges))
    })
  return async (id) => {
    const dataset = held.datasets.of(id)
    const { path, edges } = dataset
    if (edges === undefined) return dataset
    const network = JSON.stringify([path, edges])
    const looking = looked.get(network) ?? look(path, edges)
    looked.set(network, looking)
    looking.catch(() => looked.delete(network))
    await looking
    return dataset
  }
}
