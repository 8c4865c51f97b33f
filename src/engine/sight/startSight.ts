import type { Remote } from '@/platform/worker/channel'
import { workerChannel } from '../worker/workerChannel'
import type { Sight } from './sight.worker'

/** After so many milliseconds without a picture the models give their memory back. */
const idleTime = 60_000

/** The worker that looks at pictures. It starts with the first one. */
export function startSight(): () => Remote<Sight> {
  let worker: ReturnType<typeof workerChannel> | undefined
  let resting: ReturnType<typeof setTimeout> | undefined
  const end = () => {
    worker?.end('Nothing to look at')
    worker = undefined
  }
  const start = () => {
    const thread = new Worker(new URL('./sight.worker.ts', import.meta.url), {
      type: 'module',
      name: 'sight',
    })
    const channel = workerChannel(thread)
    // Without a network it may not have arrived yet: the next look tries again.
    thread.addEventListener('error', () => {
      if (worker === channel) worker = undefined
    })
    return channel
  }
  return () => {
    clearTimeout(resting)
    resting = setTimeout(end, idleTime)
    worker ??= start()
    return worker.service<Sight>('sight')
  }
}
