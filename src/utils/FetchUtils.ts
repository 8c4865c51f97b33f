import { words } from '@/language'
import { http } from '@/platform/http'
import { onlineWeb } from '@/platform/onlineService'
import { askOnlineService, hasOnlineService } from './askOnlineService'
import { searchFor } from './publishedFiles'
import { hasTeamService } from './teamService'
import { Toast } from './toast'

/** A way as the online service describes it. */
export interface OnlineRoute {
  pathInfos: Record<string, unknown>[]
  /** Metres. */
  pathLength: number
  pathPoints: { x: number; y: number }[]
}

/** A search for what others have published. */
export interface PublishedData {
  content?: { id: string | number; fileName: string; nickname?: string; url: string }[]
  [more: string]: unknown
}

interface PublishedBy {
  nickname?: string
  /** Another place to search: the words are added to this address. */
  checkUrl?: string
  /** Where whatever is found comes from, in place of the service. */
  downloadUrl?: string
}

/** An address is only a friendlier name of a point: nobody waits for it longer than this, in ms. */
const addressTimeLimit = 2000

/** What the online service knows about points and ways. Where none is set, it knows nothing, and nobody hears of that. */
export const FetchUtils = {
  /** Reads JSON. Whoever waits no longer than `timeLimit`, in ms, gets an empty record when that wasn't enough or it fails. */
  async getObjJson(address: string, timeLimit?: number): Promise<unknown> {
    if (timeLimit === undefined) return (await http.send(address)).json()
    const signal = AbortSignal.timeout(timeLimit)
    return http
      .send(address, { signal })
      .then((answer) => answer.json())
      .catch(() => ({}))
  },

  /** What others have published with one of these words in its name, the newest first. The user is told of a failure. */
  async getDataInfoByUrl(
    { nickname, checkUrl, downloadUrl }: PublishedBy = {},
    keywords: string | readonly string[] = [],
    suffix = '',
  ): Promise<PublishedData> {
    if (!checkUrl && !hasTeamService()) return {}
    const wanted = [keywords].flat()
    const address = checkUrl
      ? checkUrl + encodeURIComponent(wanted.map((word) => JSON.stringify(word)).join())
      : `${onlineWeb}/datas.json?${new URLSearchParams(searchFor(wanted))}`
    let found: PublishedData = {}
    try {
      found = (await FetchUtils.getObjJson(address)) as PublishedData
      const content = found.content!.filter(
        (entry) => (!nickname || entry.nickname === nickname) && entry.fileName.includes(suffix),
      )
      const placeOf = (id: string | number) => `${onlineWeb}/datas/${encodeURIComponent(id)}/download`
      return {
        ...found,
        content: content.map((entry) => ({ ...entry, url: downloadUrl ?? placeOf(entry.id) })),
      }
    } catch (error) {
      console.warn(`What others have published can't be searched: ${error}`)
      Toast.show(words().Prompt.NETWORK_ERROR)
      return found
    }
  },
  /** Where the newest of these comes from, or nothing. */
  async getFindUserDataUrl(
    nickname: string,
    keywords: string | readonly string[],
    suffix?: string,
  ): Promise<string | undefined> {
    return (await FetchUtils.getDataInfoByUrl({ nickname }, keywords, suffix)).content?.[0]?.url
  },

  /** The address of a longitude and latitude, or nothing. */
  async getPointName(x: number, y: number): Promise<string | undefined> {
    if (!hasOnlineService()) return undefined
    const path = 'location-china/rest/locationanalyst/China/geodecoding.json'
    const answer = await askOnlineService(
      path,
      { location: JSON.stringify({ x, y }) },
      addressTimeLimit,
    ).catch(() => null)
    const address = (answer as { formatedAddress?: unknown } | null)?.formatedAddress
    return typeof address === 'string' && address !== '[]' && address ? address : undefined
  },

  /** The shortest way between two longitudes and latitudes comes first. Without an answer the user is told. */
  async routeAnalyst(x1: number, y1: number, x2: number, y2: number): Promise<OnlineRoute[] | undefined> {
    if (!hasOnlineService()) return undefined
    const [startPoint, endPoint] = [JSON.stringify({ x: x1, y: y1 }), JSON.stringify({ x: x2, y: y2 })]
    // The service reads this, which is no JSON.
    const pathAnalystParameters = `[{startPoint:${startPoint},endPoint:${endPoint},routeType:MINLENGTH,to:910111}]`
    try {
      const path = 'navigation/rest/navigationanalyst/China/pathanalystresults.json'
      return (await askOnlineService(path, { pathAnalystParameters })) as OnlineRoute[]
    } catch (error) {
      console.warn(`There is no way from the online service: ${error}`)
      Toast.show(words().Prompt.NETWORK_ERROR)
      return undefined
    }
  },
}
