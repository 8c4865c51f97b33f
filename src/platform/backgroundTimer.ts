/** One timer, shared by all: starting it takes it over, stopping it stops whatever runs on it. */
export interface BackgroundTimer {
  /**
   * Calls every so many milliseconds, also while the application is in the background. It ends when the device
   * puts the whole browser to sleep; until then the screen is kept on.
   */
  start(tick: () => void, milliseconds?: number): void
  stop(): void
}

let worker: Worker | undefined
let screenLock: Promise<WakeLockSentinel | undefined> | undefined

export const backgroundTimer: BackgroundTimer = {
  start(tick, milliseconds = 2000) {
    backgroundTimer.stop()
    // Browsers slow a hidden page's own timers down to one tick a minute, but not a worker's.
    worker = new Worker(new URL('./backgroundTimer.worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = tick
    worker.postMessage(milliseconds)
    document.addEventListener('visibilitychange', keepScreenOn)
    keepScreenOn()
  },
  stop() {
    worker?.terminate()
    worker = undefined
    document.removeEventListener('visibilitychange', keepScreenOn)
    screenLock?.then((lock) => lock?.release())
    screenLock = undefined
  },
}

/** The browser takes the lock back whenever the page is hidden. */
function keepScreenOn(): void {
  if (document.visibilityState === 'visible')
    screenLock = navigator.wakeLock?.request('screen').catch(() => undefined)
}
