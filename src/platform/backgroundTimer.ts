import { keepScreenOn } from './screenLock'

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
let releaseScreen: (() => void) | undefined

export const backgroundTimer: BackgroundTimer = {
  start(tick, milliseconds = 2000) {
    backgroundTimer.stop()
    // Browsers slow a hidden page's own timers down to one tick a minute, but not a worker's.
    worker = new Worker(new URL('./backgroundTimer.worker.ts', import.meta.url), { type: 'module' })
    worker.onmessage = tick
    worker.postMessage(milliseconds)
    releaseScreen = keepScreenOn()
  },
  stop() {
    worker?.terminate()
    worker = undefined
    releaseScreen?.()
    releaseScreen = undefined
  },
}
