/**
 * Long work on datasets happens on copies, in a worker of its own that can be stopped at any moment without a trace, and
 * its results are taken home only when all of them are complete.
 */
import type { FileService } from '@/platform/files/files'
import type { Channel, Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import type { OrderOf, RunSideJob, SideJobName } from './sideJobs'
import { startSideWorker } from './startSideWorker'
import { refuseStopped, workerInTurn } from './workerInTurn'

export interface LongWorkOptions {
  /** Told now and then which share is done, from 0 to 1. */
  onProgress?: (share: number) => void
  /** Told how many damaged objects had to be left out, if there were any. */
  onLeftOut?: (count: number) => void
  signal?: AbortSignal
}

export interface SideWork<Name extends SideJobName, T> extends LongWorkOptions {
  job: Name
  /** What it reads. The datasources are open. */
  inputs: DatasetRef[]
  order: OrderOf<Name>
  /**
   * Takes the results out of the closed datasource `from`, all or none: most work calls `intoDatasource`. From here on
   * nobody can stop it. `content` is that of a file which was made besides.
   */
  takeHome(from: string, datasets: string[], content?: Uint8Array): Promise<T>
}

/** Shares of copying the inputs and of the work itself; the rest is taking the results home. */
const [copied, worked] = [0.1, 0.9]

/**
 * Who tries another radius or cuts once more, in ms, finds the worker ready. Only its end gives back the memory that large
 * work has taken.
 */
const idleTime = 10_000

export function createSideWork(
  data: Remote<DataService>,
  files: FileService,
  start: () => Channel = startSideWorker,
) {
  const { inTurn } = workerInTurn<{ run: RunSideJob }>(files, { service: 'side', start, idleTime })

  return <Name extends SideJobName, T>(work: SideWork<Name, T>): Promise<T> =>
    inTurn(work.signal, async (worker, folder) => {
      const { job, inputs, order, onProgress, onLeftOut, signal } = work
      const [from, into] = [`${folder}/inputs.pqb`, `${folder}/results.pqb`]
      await data.createDatasource(from)
      await data.openDatasource(from)
      const names: string[] = []
      try {
        for (const { path, dataset } of inputs) {
          refuseStopped(signal)
          names.push(...(await data.copyDatasets(path, [dataset], from)))
          onProgress?.((copied * names.length) / inputs.length)
        }
      } finally {
        await data.closeDatasource(from)
      }
      refuseStopped(signal)
      let content: Uint8Array | undefined
      const made = await worker.run(
        ...([job, { from, into }, names, order] as const),
        (share) => onProgress?.(copied + share * (worked - copied)),
        (count) => onLeftOut?.(count),
        (bytes) => {
          content = bytes
        },
      )
      refuseStopped(signal)
      const answer = await work.takeHome(into, made, content)
      onProgress?.(1)
      return answer
    })
}

/** Copies all that a closed datasource holds into an open one, in one go. Answers the names there. */
export async function intoDatasource(
  data: Remote<DataService>,
  from: string,
  target: string,
): Promise<string[]> {
  const { datasets } = await data.openDatasource(from)
  const names = datasets.map(({ name }) => name)
  return data.copyDatasets(from, names, target).finally(() => data.closeDatasource(from))
}
