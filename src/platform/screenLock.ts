import { isOnHomeScreen } from './isOnHomeScreen'
import { createListeners } from './listeners'
import { platform } from './platform'

const listeners = createListeners()
/** Tells each time that the screen is to stay on. The answer ends it. */
export const onScreenNeeded = listeners.add

/** Keeps the screen on until the answer is called, as far as the browser can. */
export function keepScreenOn(): () => void {
  let lock: Promise<WakeLockSentinel | undefined> | undefined
  // The browser takes the lock back whenever the page is hidden.
  const hold = () => {
    if (document.visibilityState === 'visible')
      lock = navigator.wakeLock?.request('screen').catch(() => undefined)
  }
  document.addEventListener('visibilitychange', hold)
  hold()
  listeners.tell()
  return () => {
    document.removeEventListener('visibilitychange', hold)
    void lock?.then((held) => held?.release())
  }
}

/** Before 18.4, iPhones and iPads turn the screen off all the same once a page was opened from the home screen. */
export function canGoDark(): boolean {
  if (platform.os !== 'ios' || !isOnHomeScreen()) return false
  const [, major, minor] = /OS (\d+)_(\d+)/.exec(navigator.userAgent) ?? []
  // Most iPads don't say their version. This came with the same one.
  if (!major) return !('cookieStore' in globalThis)
  return Number(major) < 18 || (Number(major) === 18 && Number(minor) < 4)
}
