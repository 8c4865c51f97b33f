import { type Channel, connect } from '@/platform/worker/channel'

/** The way to a worker; `end` stops it in the middle of whatever it does. */
export function workerChannel(worker: Worker): Channel {
  const channel = connect(worker)
  const end = (reason: string) => {
    worker.terminate()
    channel.end(reason)
  }
  worker.addEventListener('error', ({ message }) =>
    end(message ? `A worker broke down: ${message}` : "The script of a worker can't be fetched"),
  )
  return { end, service: channel.service }
}
