import { settings } from '@/constants/settings'
import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { browserKeyValueStore } from '@/platform/storage/keyValueStore'

const records = browserKeyValueStore('state')
const key = 'has team service'
/** Only a device that never had an answer waits for one, and no longer than this, in ms. */
const timeLimit = 3000

let isThere = false

/** Whether the host runs a service for its team: accounts, shared data, chat. A day without a network changes nothing. */
export const hasTeamService = (): boolean => isThere

/** Looks for the team's service. What the last start has found counts at once; `onNews` is called if that has changed. */
export async function findTeamService(onNews: () => void): Promise<void> {
  const known = await records.get<boolean>(key)
  isThere = known ?? false
  let isSettled = known !== undefined
  const asking = ask().then(async (answer) => {
    if (answer === undefined || answer === known) return
    isThere = answer
    await records.set(key, answer)
    if (isSettled) onNews()
  })
  if (isSettled) return void asking.catch((error: unknown) => console.warn(String(error)))
  await Promise.race([asking, new Promise((resolve) => setTimeout(resolve, timeLimit))])
  isSettled = true
}

/** Nothing while the host can't be asked, or has a bad day. */
async function ask(): Promise<boolean | undefined> {
  const answer = await http.send(`${onlineService}/web/service.json`).catch(() => undefined)
  if (answer?.status === 404) return false
  if (!answer?.ok || !answer.headers.get('Content-Type')?.includes('json')) return undefined
  const content = await answer.json().catch(() => undefined)
  if (content) named = content
  return content ? true : undefined
}

/** Sites that an edition may have, and else a team: where people ask each other, and where they learn. */
type Site = 'forum' | 'academy'

let named: Partial<Record<Site, unknown>> = {}

/** The address of a site; empty: there is none. */
export function siteOf(site: Site): string {
  const address = settings[site] || named[site]
  // Another kind of address would run here what it holds.
  return typeof address === 'string' && /^(https?:\/)?\/[^/]/.test(address) ? address : ''
}

/** The team's server may name others meanwhile. */
export async function readSites(): Promise<object> {
  await ask()
  return named
}
