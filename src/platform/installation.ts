import { appState } from './appState'
import { createListeners } from './listeners'
import { network } from './network'
import type { ArrivalNews, ToServiceWorker } from './serviceWorkerMessages'

/** How far the application has come on its way to this device, where it then works without a network. */
export interface Installation {
  /** Maps already work without a network. */
  hasMaps: boolean
  /** How much of everything is here, from 0 to 1. A device that has maps takes a moment to find out. */
  share?: number
  /** What holds up the rest. Until its certificate is trusted, a server gives out pages, but no service worker. */
  fault?: 'full' | 'broken' | 'untrusted'
}

/**
 * Milliseconds before it is tried again. They double each time that nothing has come: where a network doesn't lead to the
 * host, that may last all day.
 */
const pauses = { first: 10_000, last: 600_000 }

let now: Installation = { hasMaps: Boolean(globalThis.navigator?.serviceWorker?.controller) }
const listeners = createListeners()

function change(news: Partial<Installation>): void {
  now = { ...now, ...news }
  listeners.tell()
}

export const installation = {
  /** While developing there is none: the page must always be the newest one. */
  isPossible: () => import.meta.env.PROD && 'serviceWorker' in navigator,
  current: () => now,
  /** The answer ends it. */
  onChange: listeners.add,
}

const script = '/serviceWorker.js'
const register = () => navigator.serviceWorker.register(script)

/**
 * Whoever goes on past the browser's warning reaches the server all the same. Browsers name this fault differently or not at
 * all, so it shows by what still works; asking twice tells it from a network that was gone for a moment.
 */
async function isUntrusted(): Promise<boolean> {
  if (location.protocol !== 'https:') return false
  const isReached = await fetch(script, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  )
  return (
    isReached &&
    register().then(
      () => false,
      () => true,
    )
  )
}

/** Begin once the user has what he waits for: both share the line. After a break it goes on where it was. */
export function keepOnDevice(): void {
  if (!installation.isPossible()) return
  const news = new BroadcastChannel('installation')
  news.onmessage = ({ data }: MessageEvent<ArrivalNews>) =>
    // What holds it up lasts until something has arrived again.
    change({ ...data, fault: data.fault ?? (data.share > (now.share ?? 0) ? undefined : now.fault) })
  const goOn = async () => {
    if (now.share === 1) return
    try {
      const { active } = await register()
      if (active) change({ hasMaps: true })
      active?.postMessage('fetch the rest' satisfies ToServiceWorker)
    } catch (error) {
      change({ fault: (await isUntrusted()) ? 'untrusted' : 'broken' })
      console.warn(`Quorvi can't be fetched for work without a network yet: ${error}`)
    }
  }
  void goOn()
  navigator.serviceWorker.addEventListener('controllerchange', goOn)
  // Whoever makes room on a full device does that elsewhere.
  appState.onChange((isActive) => isActive && goOn())
  network.onChange((isReachable) => isReachable && goOn())
  let pause = pauses.first
  let before = now.share
  const tryAgain = () => {
    if (now.share === 1) return
    if (now.fault !== 'full' && network.isReachable()) void goOn()
    pause = (now.share ?? 0) > (before ?? 0) ? pauses.first : Math.min(2 * pause, pauses.last)
    before = now.share
    setTimeout(tryAgain, pause)
  }
  setTimeout(tryAgain, pause)
}
