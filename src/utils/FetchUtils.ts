import { words } from '@/language'
import { askOnlineService, hasOnlineService } from './askOnlineService'
import { Toast } from './toast'

/** A way as the online service describes it. */
export interface OnlineRoute {
  pathInfos: Record<string, unknown>[]
  /** Metres. */
  pathLength: number
  pathPoints: { x: number; y: number }[]
}

/** An address is only a friendlier name of a point: nobody waits for it longer than this, in ms. */
const addressPatience = 2000

/** What the online service knows about points and ways. Where none is set, it knows nothing, and nobody hears of that. */
export const FetchUtils = {
  /** The address of a longitude and latitude, or nothing. */
  async getPointName(x: number, y: number): Promise<string | undefined> {
    if (!hasOnlineService()) return undefined
    const path = 'location-china/rest/locationanalyst/China/geodecoding.json'
    const answer = await askOnlineService(
      path,
      { location: JSON.stringify({ x, y }) },
      addressPatience,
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
