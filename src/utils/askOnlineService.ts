import { mapServers } from '@/constants/mapServers'
import { http } from '@/platform/http'
import { onlineService } from '@/platform/onlineService'
import { hasTeamService } from './teamService'

/** One that the edition names, else the team's own. */
export const hasOnlineService = (): boolean => mapServers.online !== '' || hasTeamService()

/** However busy the service is, nobody waits for its answer longer than this, in ms. */
const usualTimeLimit = 20_000

/** Asks the online service about places and ways. Rejects when there is no sound answer in time. */
export async function askOnlineService(
  path: string,
  query: Record<string, string | number | undefined>,
  timeLimit = usualTimeLimit,
): Promise<unknown> {
  const answer = await http.send(`${mapServers.online || onlineService}/tolvik/services/${path}`, {
    query: { key: mapServers.onlineKey, ...query },
    signal: AbortSignal.timeout(timeLimit),
  })
  if (!answer.ok) throw new Error(`The online service answers ${answer.status}`)
  return answer.json()
}
