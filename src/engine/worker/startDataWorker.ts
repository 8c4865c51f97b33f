import { tellDeviceFault } from '@/platform/files/deviceFault'
import { type Channel, connect, type Remote } from '@/platform/worker/channel'

type Service = Record<string, (...args: unknown[]) => Promise<unknown>>

const wait = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time))

/**
 * Starts the worker that owns the device's files and answers the way to its services "data" and "files". Should
 * it break down, calls under way are rejected, another one takes its place, and the datasources that were open
 * are open again.
 */
export function startDataWorker(): Channel {
  /** Arguments of every opening that wants its closing. */
  const opened: unknown[][] = []
  let worker: Worker
  let channel: Channel
  let works = false
  /** How often its script may break off on the way, and when it is asked for again. */
  let tries = 5
  let again: Promise<void> | undefined
  /** Resolves when the datasources are open again. */
  let ready: Promise<unknown> = Promise.resolve()

  const start = () => {
    works = false
    worker = new Worker(new URL('./data.worker.ts', import.meta.url), { type: 'module', name: 'data' })
    worker.addEventListener('error', ({ message }) => {
      worker.terminate()
      // Only a script that has come has a message.
      again = message === undefined && tries-- > 0 ? wait(1000).then(start) : undefined
      channel.end(`The data worker broke down: ${message ?? 'its script did not come'}`)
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

  const call = async (service: string, method: string, args: unknown[]): Promise<unknown> => {
    for (let waited: unknown; waited !== ready; ) {
      waited = ready
      await ready
    }
    let answer: unknown
    try {
      answer = await channel.service<Service>(service)[method]!(...args)
    } catch (error) {
      if (again) {
        await again
        return call(service, method, args)
      }
      tellDeviceFault(error)
      throw error
    }
    again = undefined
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
    end: (reason) => {
      worker.terminate()
      channel.end(reason)
    },
    service: <S>(name: string) =>
      new Proxy({} as Remote<S>, {
        get: (_, method) =>
          // A proxy that answered to `then` would be taken for a promise.
          method === 'then' ? undefined : (...args: unknown[]) => call(name, String(method), args),
      }),
  }
}
