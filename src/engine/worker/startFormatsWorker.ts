import type { Channel } from '@/platform/worker/channel'
import { workerChannel } from './workerChannel'

/** Starts the worker for files of other programs. */
export function startFormatsWorker(): Channel {
  return workerChannel(
    new Worker(new URL('./formats.worker.ts', import.meta.url), { type: 'module', name: 'formats' }),
  )
}
