import { http } from '@/platform/http'

const patience = 10_000

/** The address of the portal that was typed, once one answers there. Without a scheme a safe connection is tried first. */
export async function findPortal(typed: string): Promise<string | undefined> {
  const address = typed.trim().replace(/\/+$/, '')
  const ways = /^https?:\/\//i.test(address) ? [address] : [`https://${address}`, `http://${address}`]
  for (const way of ways) if (await isPortal(way)) return way
  return undefined
}

/** A portal only takes logins there, and says so. */
async function isPortal(address: string): Promise<boolean> {
  const signal = AbortSignal.timeout(patience)
  const answer = await http.send(`${address}/login.rjson`, { signal }).catch(() => undefined)
  return answer?.status === 405
}
