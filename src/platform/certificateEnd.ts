import { appState } from './appState'
import { createListeners } from './listeners'
import { network } from './network'
import { browserKeyValueStore } from './storage/keyValueStore'

const records = browserKeyValueStore('state')
const key = 'end of the certificate'

let end = Infinity
const listeners = createListeners()

/**
 * When the certificate of the host ends, in ms; never as long as nobody knows. Once it has ended, browsers lead no call to the
 * host and don't say why. So what the host has said while they did is kept.
 */
export const certificateEnd = {
  current: () => end,
  /** The answer ends it. */
  onChange: listeners.add,
}

function take(next = Infinity): void {
  end = next
  listeners.tell()
}

async function ask(): Promise<void> {
  const answer = await fetch('/certificate', { cache: 'no-store' })
  // Where https ends at another server, nobody here knows its certificate.
  if (!answer.ok && answer.status !== 404) return
  const said: unknown = answer.ok ? await answer.json() : undefined
  take(typeof said === 'number' ? said : undefined)
  await records.set(key, end)
}

export async function watchCertificate(): Promise<void> {
  if (location.protocol !== 'https:') return
  take(await records.get<number>(key).catch(() => undefined))
  const askAgain = () =>
    void ask().catch((error) => console.info(`The host's certificate isn't known: ${error}`))
  askAgain()
  appState.onChange((isActive) => isActive && askAgain())
  network.onChange((isReachable) => isReachable && askAgain())
}
