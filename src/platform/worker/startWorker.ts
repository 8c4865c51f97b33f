import type { Endpoint } from './channel'

/**
 * Starts a worker that serves. On a bad network its script may not come at first: then it is asked for again, and what is sent
 * meanwhile waits.
 */
export function startWorker(create: () => Worker): Endpoint & Pick<Worker, 'terminate'> {
  const listeners: Parameters<Worker['addEventListener']>[] = []
  let waiting: Parameters<Endpoint['postMessage']>[] | undefined = []
  let worker: Worker
  let tries = 5
  let timer: ReturnType<typeof setTimeout> | undefined

  const begin = () => {
    worker = create()
    worker.addEventListener('message', () => {
      for (const [message, transfer = []] of waiting ?? []) worker.postMessage(message, transfer)
      waiting = undefined
    })
    worker.addEventListener('error', (event) => {
      // Only a script that has come has something to say.
      if (!waiting || event.message !== undefined || tries-- === 0) return
      event.stopImmediatePropagation()
      timer = setTimeout(begin, 1000)
    })
    for (const listener of listeners) worker.addEventListener(...listener)
  }
  begin()

  return {
    postMessage(message, transfer = []) {
      if (waiting) waiting.push([message, transfer])
      else worker.postMessage(message, transfer)
    },
    addEventListener(type: string, listener: (event: never) => void) {
      listeners.push([type, listener as EventListener])
      worker.addEventListener(type, listener as EventListener)
    },
    terminate() {
      clearTimeout(timer)
      worker.terminate()
    },
  }
}
