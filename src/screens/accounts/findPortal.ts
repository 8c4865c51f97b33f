import { HttpError, http } from '@/platform/http'

/** In ms. */
const timeLimit = 10_000

/**
 * The address of the portal that was typed, once one answers there. Without a scheme a safe connection is tried first.
 * "unlisted": the host of the application may not call it for us.
 */
export async function findPortal(typed: string): Promise<string | 'unlisted' | undefined> {
  const address = typed.trim().replace(/\/+$/, '')
  const ways = /^https?:\/\//i.test(address) ? [address] : [`https://${address}`, `http://${address}`]
  let isUnlisted = true
  for (const way of ways) {
    const answer = await probe(way)
    if (answer === 405) return way
    isUnlisted &&= answer === 'unlisted'
  }
  return isUnlisted ? 'unlisted' : undefined
}

/** A portal only takes logins at that address, and answers 405 to anything else. */
async function probe(address: string): Promise<number | 'unlisted' | undefined> {
  const request = { signal: AbortSignal.timeout(timeLimit), withSession: true }
  return http.send(`${address}/login.rjson`, request).then(
    ({ status }) => status,
    (error) => (error instanceof HttpError && error.code === 'unlisted' ? 'unlisted' : undefined),
  )
}
