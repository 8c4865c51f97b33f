/** Who may write on this device: one tab at a time. */
export interface DeviceClaim {
  /** "held": this tab works. "taken": another tab does. */
  readonly state: 'held' | 'taken'
  /**
   * Called when another tab takes over: end the worker that writes and say so on the screen. The other tab begins
   * when the answer resolves.
   */
  onLost(listener: () => void | Promise<void>): void
  /** Asks the other tab to stop. True when this tab now holds the device; false when the other one doesn't answer. */
  takeOver(): Promise<boolean>
}

/** The service worker knows it, too. */
const lockName = 'quorvi-tab'
const request = 'give way'
const question = 'who works here'
const answer = 'a tab does'
/** A tab that is just closing, as at a reload, still holds the device for a while, but answers nobody. */
const handover = 5000
/** How long, in ms, the other tab may take to finish what it is writing. */
const timeToFinish = 10_000

/** Claims the device for this tab. Do so before the worker that writes is started. */
export async function claimDevice(): Promise<DeviceClaim> {
  const channel = new BroadcastChannel(lockName)
  const listeners: (() => void | Promise<void>)[] = []
  let release: (() => void) | undefined

  /** Whether the lock came in time. It is kept until it is released or the tab ends. */
  const hold = (signal: AbortSignal) =>
    new Promise<boolean>((resolve) => {
      // A browser may never answer a request that ends at once, or grant it in spite of that.
      signal.addEventListener('abort', () => resolve(false))
      navigator.locks
        .request(lockName, { signal }, () => {
          if (signal.aborted) return
          resolve(true)
          channel.postMessage(answer)
          return new Promise<void>((free) => {
            release = free
          })
        })
        .catch(() => resolve(false))
    })

  const isTaken = new AbortController()
  channel.addEventListener('message', async ({ data }) => {
    if (data === answer) isTaken.abort()
    if (data === question && release) channel.postMessage(answer)
    if (data !== request || !release) return
    const free = release
    release = undefined
    await Promise.allSettled(listeners.map(async (listener) => listener()))
    free()
  })
  channel.postMessage(question)
  await hold(AbortSignal.any([isTaken.signal, AbortSignal.timeout(handover)]))

  return {
    get state() {
      return release ? 'held' : 'taken'
    },
    onLost: (listener) => void listeners.push(listener),
    takeOver: async () => {
      if (release) return true
      const held = hold(AbortSignal.timeout(timeToFinish))
      channel.postMessage(request)
      return held
    },
  }
}
