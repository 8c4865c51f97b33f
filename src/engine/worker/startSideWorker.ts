import type { Channel } from '@/platform/worker/channel'
import { workerChannel } from './workerChannel'

/** Starts the worker for long work on datasets. */
export function startSideWorker(): Channel {
  return workerChannel(
    new Worker(new URL('./side.worker.ts', import.meta.url), { type: 'module', name: 'side' }),
  )
}
