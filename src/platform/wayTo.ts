/** How long the host may take to say which servers it passes calls on to, in ms, and how long its answer counts. */
const timeLimit = 5000
const goodFor = 60_000

let known: string[] | undefined
let asking: Promise<void> | undefined
let hasAnswered = false
let askAgain = 0

/**
 * The addresses that the host of the application passes our calls on to; undefined: it can't be reached. Out in the field a
 * map doesn't wait for a host that is silent there, except the first time.
 */
async function namedServers(isNeeded: boolean): Promise<string[] | undefined> {
  const isMissing = isNeeded && !known
  if (askAgain < Date.now() || (isMissing && hasAnswered)) {
    askAgain = Date.now() + goodFor
    if (isMissing) hasAnswered = false
    asking = fetch(new URL('/pass', location.origin), { signal: AbortSignal.timeout(timeLimit) })
      .then(async (list) => {
        known = await list.json().catch(() => [])
      })
      .catch(() => {})
      .finally(() => {
        hasAnswered = true
      })
  }
  if (!hasAnswered) await asking
  return known
}

/**
 * The address under which our page calls a server: its own, or one of our host that passes the call on. A session with
 * another server only goes that way. "unlisted": the host doesn't know the server.
 */
export async function wayTo(target: URL, withSession: boolean): Promise<URL | 'unlisted' | 'unreachable'> {
  if (!isForeign(target)) return target
  const servers = await namedServers(withSession)
  if (servers?.some((server) => `${target.origin}${target.pathname}/`.startsWith(server)))
    return new URL(
      `/pass/${target.protocol.slice(0, -1)}/${target.host}${target.pathname}${target.search}`,
      location.origin,
    )
  if (!withSession) return target
  return servers ? 'unlisted' : 'unreachable'
}

export const isForeign = ({ origin, protocol }: URL): boolean =>
  /^https?:$/.test(protocol) && globalThis.location !== undefined && origin !== location.origin

/** The server's own address, whichever way the call went. */
export function ownAddress(called: string): string {
  const { origin, pathname, search } = new URL(called)
  const [, scheme, place] = /^\/pass\/(https?)\/(.+)$/.exec(pathname) ?? []
  return scheme && origin === globalThis.location?.origin ? `${scheme}://${place}${search}` : called
}

/**
 * Whether a server that our page can't call is there all the same: it doesn't let pages of others call it, or its plain
 * http doesn't suit our https. Browsers tell neither apart from a server that is away.
 */
export async function onlyRefusesPages(target: URL): Promise<boolean> {
  if (target.protocol === 'http:' && location.protocol === 'https:') return true
  const call = { method: 'HEAD', mode: 'no-cors', credentials: 'omit' } as const
  return fetch(target.origin, { ...call, signal: AbortSignal.timeout(timeLimit) }).then(
    () => true,
    () => false,
  )
}
