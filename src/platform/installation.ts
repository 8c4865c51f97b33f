import { appState } from './appState'
import { network } from './network'

/** How far the application has come on its way to this device, where it then works without a network. */
export interface Installation {
  /** Maps already work without a network. */
  hasMaps: boolean
  /** How much of everything is here, from 0 to 1. */
  share: number
  /** What holds up the rest. */
  fault?: 'full' | 'broken'
}

/** Milliseconds before it is tried again what a broken network has ended. */
const pause = 10_000

let now: Installation = { hasMaps: false, share: 0 }
const listeners = new Set<() => void>()

function change(news: Partial<Installation>): void {
  now = { ...now, ...news }
  for (const listener of listeners) listener()
}

export const installation = {
  /** While developing there is none: the page must always be the newest one. */
  isPossible: () => import.meta.env.PROD && 'serviceWorker' in navigator,
  current: () => now,
  /** The answer ends it. */
  onChange(listener: () => void) {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
}

/** Begin once the user has what he waits for: both share the line. After a break it goes on where it was. */
export function keepOnDevice(): void {
  if (!installation.isPossible()) return
  const news = new BroadcastChannel('installation')
  news.onmessage = ({ data }: MessageEvent<Pick<Installation, 'share' | 'fault'>>) =>
    // What holds it up lasts until something has arrived again.
    change({ ...data, fault: data.fault ?? (data.share > now.share ? undefined : now.fault) })
  const goOn = async () => {
    if (now.share === 1) return
    try {
      const { active } = await navigator.serviceWorker.register('/serviceWorker.js')
      if (active) change({ hasMaps: true })
      active?.postMessage('fetch the rest')
    } catch (error) {
      change({ fault: 'broken' })
      console.warn(`Quorvi can't be fetched for work without a network yet: ${error}`)
    }
  }
  void goOn()
  navigator.serviceWorker.addEventListener('controllerchange', goOn)
  // Whoever makes room on a full device does that elsewhere.
  appState.onChange((isActive) => isActive && goOn())
  network.onChange((isReachable) => isReachable && goOn())
  const timer = setInterval(() => {
    if (now.share === 1) clearInterval(timer)
    else if (now.fault !== 'full' && network.isReachable()) void goOn()
  }, pause)
}
