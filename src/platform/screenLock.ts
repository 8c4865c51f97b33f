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
  return () => {
    document.removeEventListener('visibilitychange', hold)
    void lock?.then((held) => held?.release())
  }
}
