import { tellDeviceFault } from '@/platform/files/deviceFault'
import type { FileService } from '@/platform/files/files'
import { removeOnceFree } from '@/platform/files/removeOnceFree'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { createQueue } from '@/platform/queue'
import type { Channel, Remote } from '@/platform/worker/channel'
import { DataError } from '../data/DataError'

/**
 * Lends a worker and an empty folder to one piece of work after another. To stop in the middle ends the worker; nothing of
 * its work is left.
 */
export type InTurn<Service> = <T>(
  signal: AbortSignal | undefined,
  work: (worker: Remote<Service>, folder: string) => Promise<T>,
) => Promise<T>

interface LentWorker {
  /** The name of its service. */
  service: string
  start: () => Channel
  /** After so many milliseconds without work it gives its memory back. */
  idleTime: number
}

export function workerInTurn<Service>(
  files: FileService,
  { service, start, idleTime }: LentWorker,
): { inTurn: InTurn<Service>; wake(): Remote<Service> } {
  const queue = createQueue()
  let worker: Channel | undefined
  let resting: ReturnType<typeof setTimeout> | undefined
  let isBusy = false

  const end = (reason: string) => {
    worker?.end(reason)
    worker = undefined
  }
  const rest = () => {
    clearTimeout(resting)
    resting = setTimeout(() => end('Nothing to do'), idleTime)
  }
  const awake = () => {
    worker ??= start()
    return worker.service<Service>(service)
  }
  const stop = () => end('Stopped')

  const inTurn: InTurn<Service> = (signal, work) =>
    queue(async () => {
      refuseStopped(signal)
      isBusy = true
      clearTimeout(resting)
      signal?.addEventListener('abort', stop)
      const folder = `${unfinishedFolder}/work-${crypto.randomUUID()}`
      try {
        await files.createFolder(folder)
        refuseStopped(signal)
        return await work(awake(), folder)
      } catch (error) {
        // It may have broken down or hold half-written files.
        end('Its work failed')
        refuseStopped(signal)
        throw understood(error)
      } finally {
        signal?.removeEventListener('abort', stop)
        const cleared = removeOnceFree(files, folder)
        // Nobody waits for a worker that was ended to let go of its files.
        if (worker) await cleared
        isBusy = false
        rest()
      }
    })

  return {
    inTurn,
    /** Starts it before there is work. */
    wake() {
      if (!isBusy) rest()
      return awake()
    },
  }
}

export function refuseStopped(signal: AbortSignal | undefined): void {
  if (signal?.aborted) throw new DataError('Stopped', 'This was stopped')
}

/** The device's own words for being full come from the worker's files, not from the data. */
function understood(error: unknown): unknown {
  if (!(error instanceof Error) || error.name !== 'QuotaExceededError') return error
  tellDeviceFault(error)
  return new DataError('NoRoom', 'The device is full', { cause: error })
}
