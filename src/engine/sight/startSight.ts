import type { Remote } from '@/platform/worker/channel'
import { workerChannel } from '../worker/workerChannel'
import type { Sight } from './sight.worker'

/** After so many milliseconds without a picture the models give their memory back. */
const patience = 60_000

/** The worker that looks at pictures. It starts with the first one. */
export function startSight(): () => Remote<Sight> {
  let worker: ReturnType<typeof workerChannel> | undefined
  let resting: ReturnType<typeof setTimeout> | undefined
  const end = () => {
    worker?.end('Nothing to look at')
    worker = undefined
  }
  return () => {
    clearTimeout(resting)
    resting = setTimeout(end, patience)
    worker ??= workerChannel(
      new Worker(new URL('./sight.worker.ts', import.meta.url), { type: 'module', name: 'sight' }),
    )
    return worker.service<Sight>('sight')
  }
}
