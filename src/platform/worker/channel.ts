/**
 * Calls from the page to a worker and back: a service is a plain object of asynchronous functions, and the
 * other side calls them as if they were its own. Functions among the arguments are called back (progress),
 * an AbortSignal travels as a cancellation.
 */

export interface Endpoint {
  postMessage(message: unknown, transfer?: Transferable[]): void
  addEventListener(type: 'message', listener: (event: MessageEvent) => void): void
  /** Workers have it; ports have nothing to say here. */
  addEventListener(type: 'error', listener: (event: ErrorEvent) => void): void
}

type Callable = (...args: never[]) => unknown

/** What a service looks like from the other side of a thread. */
export type Remote<S> = {
  [K in keyof S as S[K] extends Callable ? K : never]: S[K] extends (...args: infer A) => infer R
    ? (...args: A) => Promise<Awaited<R>>
    : never
}

interface Call {
  kind: 'call'
  id: number
  service: string
  method: string
  args: unknown[]
}
interface Answer {
  kind: 'answer'
  id: number
  value?: unknown
  error?: Failure
}
/** A failure's stable code travels with it, so that the interface can say it in the user's language. */
interface Failure {
  name: string
  message: string
  code?: unknown
}
interface Callback {
  kind: 'callback'
  id: number
  index: number
  args: unknown[]
}
interface Abort {
  kind: 'abort'
  id: number
}
/** Sent once the services are offered: an error before it means that the worker could not start. */
interface Ready {
  kind: 'ready'
}
type Message = Call | Answer | Callback | Abort | Ready

const functionMark = '__function'
const signalMark = '__signal'

/** Marks an answer, or an argument, whose buffers move to the other thread instead of being copied. */
export class Moved<T> {
  constructor(
    readonly value: T,
    readonly transfer: Transferable[],
  ) {}
}

/** Offers services on this endpoint. Answers that are `Moved` hand their buffers over. */
export function serve(endpoint: Endpoint, services: Record<string, object>): void {
  const running = new Map<number, AbortController>()
  endpoint.addEventListener('message', async (event) => {
    const message = event.data as Message
    if (message?.kind === 'abort') running.get(message.id)?.abort()
    if (message?.kind !== 'call') return
    const { id, service, method } = message
    const args = message.args.map((arg, index) => {
      if (isMark(arg, functionMark))
        return (...values: unknown[]) => endpoint.postMessage({ kind: 'callback', id, index, args: values })
      if (!isMark(arg, signalMark)) return arg
      const controller = new AbortController()
      if (arg[signalMark] === 'aborted') controller.abort()
      running.set(id, controller)
      return controller.signal
    })
    try {
      const target = services[service] as Record<string, (...values: unknown[]) => unknown> | undefined
      if (typeof target?.[method] !== 'function') throw new Error(`${service}.${method} is not offered here`)
      const value = await target[method](...args)
      if (value instanceof Moved)
        endpoint.postMessage({ kind: 'answer', id, value: value.value }, value.transfer)
      else endpoint.postMessage({ kind: 'answer', id, value })
    } catch (error) {
      endpoint.postMessage({ kind: 'answer', id, error: failure(error) })
    } finally {
      running.delete(id)
    }
  })
  endpoint.postMessage({ kind: 'ready' })
}

function failure(error: unknown): Failure {
  if (!(error instanceof Error)) return { name: 'Error', message: String(error) }
  const code = 'code' in error && typeof error.code === 'string' ? error.code : undefined
  return { name: error.name, message: error.message, code }
}

export interface Channel {
  /** The named service of the other side. */
  service<S>(name: string): Remote<S>
  /** Called when the other side has ended: calls that wait for it, and later ones, are rejected. */
  end(reason: string): void
}

export function connect(endpoint: Endpoint): Channel {
  let lastId = 0
  let started = false
  let ended: Error | undefined
  const waiting = new Map<
    number,
    { resolve(value: unknown): void; reject(error: Error): void; args: unknown[] }
  >()
  endpoint.addEventListener('message', (event) => {
    const message = event.data as Message
    started = true
    if (message?.kind === 'callback') {
      const callback = waiting.get(message.id)?.args[message.index]
      if (typeof callback === 'function') callback(...message.args)
    }
    if (message?.kind !== 'answer') return
    const call = waiting.get(message.id)
    waiting.delete(message.id)
    if (!message.error) return call?.resolve(message.value)
    const { name, code, message: text } = message.error
    call?.reject(Object.assign(new Error(text), { name }, code === undefined ? undefined : { code }))
  })
  const end = (reason: string) => {
    ended = new Error(reason)
    for (const { reject } of waiting.values()) reject(ended)
    waiting.clear()
  }
  endpoint.addEventListener('error', (event) => {
    if (!started) end(`The worker did not start: ${event.message ?? 'its script did not load'}`)
  })
  const send = (service: string, method: string, args: unknown[]) =>
    new Promise((resolve, reject) => {
      if (ended) return reject(ended)
      const id = ++lastId
      waiting.set(id, { resolve, reject, args })
      const transfer: Transferable[] = []
      const plain = args.map((arg) => {
        if (arg instanceof Moved) {
          transfer.push(...arg.transfer)
          return arg.value
        }
        if (typeof arg === 'function') return { [functionMark]: true }
        if (!(arg instanceof AbortSignal)) return arg
        arg.addEventListener('abort', () => waiting.has(id) && endpoint.postMessage({ kind: 'abort', id }))
        return { [signalMark]: arg.aborted ? 'aborted' : 'waiting' }
      })
      try {
        endpoint.postMessage({ kind: 'call', id, service, method, args: plain }, transfer)
      } catch (error) {
        waiting.delete(id)
        reject(error as Error)
      }
    })
  return {
    end,
    service: <S>(name: string) =>
      new Proxy({} as Remote<S>, {
        get: (_, method) =>
          // A proxy that answered to `then` would be taken for a promise.
          method === 'then' ? undefined : (...args: unknown[]) => send(name, String(method), args),
      }),
  }
}

function isMark<M extends string>(value: unknown, mark: M): value is Record<M, unknown> {
  return typeof value === 'object' && value !== null && mark in value
}
