import { type Channel, connect } from '@/platform/worker/channel'

/** Starts the worker for files of other programs; `end` stops it in the middle of whatever it does. */
export function startFormatsWorker(): Channel {
  const worker = new Worker(new URL('./formats.worker.ts', import.meta.url), {
    type: 'module',
    name: 'formats',
  })
  const channel = connect(worker)
  const end = (reason: string) => {
    worker.terminate()
    channel.end(reason)
  }
  worker.addEventListener('error', ({ message }) =>
    end(`The worker for other formats broke down: ${message}`),
  )
  return { end, service: channel.service }
}
