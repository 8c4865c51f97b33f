import { tellDeviceFault } from '@/platform/files/deviceFault'
import { type Channel, connect, type Remote } from '@/platform/worker/channel'
import { startWorker } from '@/platform/worker/startWorker'
import { WorkUnderWay } from '@/platform/worker/workUnderWay'

type Service = Record<string, (...args: unknown[]) => Promise<unknown>>

export interface DataWorker extends Channel {
  /** Resolves once nothing is being read or written any more. */
  idle(): Promise<void>
}

/**
 * Starts the worker that owns the device's files and answers the way to its services "data" and "files". Should
 * it break down, calls under way are rejected, another one takes its place, and the datasources that were open
 * are open again.
 */
export function startDataWorker(): DataWorker {
  const work = new WorkUnderWay()
  /** Arguments of every opening that wants its closing. */
  const opened: unknown[][] = []
  let worker: ReturnType<typeof startWorker>
  let channel: Channel
  let works = false
  /** Resolves when the datasources are open again. */
  let ready: Promise<unknown> = Promise.resolve()

  const start = () => {
    works = false
    worker = startWorker(
      () => new Worker(new URL('./data.worker.ts', import.meta.url), { type: 'module', name: 'data' }),
    )
    worker.addEventListener('error', ({ message }) => {
      worker.terminate()
      channel.end(`The data worker broke down: ${message}`)
      // One that never answered would only break down again.
      if (works) start()
    })
    channel = connect(worker)
    const data = channel.service<Service>('data')
    ready = Promise.all(
      [...opened].map((args) =>
        data.openDatasource!(...args).catch(() => opened.splice(opened.indexOf(args), 1)),
      ),
    )
  }
  start()

  const call = async (service: string, method: string, args: unknown[]) => {
    for (let waited: unknown; waited !== ready; ) {
      waited = ready
      await ready
    }
    const answer = await channel.service<Service>(service)[method]!(...args).catch((error) => {
      tellDeviceFault(error)
      throw error
    })
    works = true
    if (service !== 'data') return answer
    if (method === 'openDatasource') opened.push(args)
    if (method === 'closeDatasource') {
      const index = opened.findIndex(([path]) => path === args[0])
      if (index >= 0) opened.splice(index, 1)
    }
    return answer
  }

  return {
    idle: () => work.over(),
    end: (reason) => {
      worker.terminate()
      channel.end(reason)
    },
    service: <S>(name: string) =>
      new Proxy({} as Remote<S>, {
        get: (_, method) =>
          // A proxy that answered to `then` would be taken for a promise.
          method === 'then'
            ? undefined
            : (...args: unknown[]) => work.follow(call(name, String(method), args)),
      }),
  }
}
