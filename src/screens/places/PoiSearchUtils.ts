import { lineLength, OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { hasOnlineService } from '@/utils/askOnlineService'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import {
  onlinePlaces,
  ownPlaces,
  type PlaceSearch,
  type PlaceSource,
  type PoiInfo,
  type Point,
} from './placeSources'

/** A place that was found, as lists show it. */
export interface Place extends Point {
  pointName: string
  address: string
  /** Inside a building. */
  floor?: string
  /** "850m" or "1.25km". */
  distance?: string
}

export interface PlaceAnswer {
  /** The nearest first. */
  resultList: Place[]
  /** Metres; only where it had to be wider than wanted. */
  radius?: number
}

interface Wanted {
  /** A kind of places. */
  title?: string
  /** What else is looked for. */
  content?: string
  /** Metres; without it places may be anywhere. */
  radius?: number
  is3D?: boolean
}

/** Who finds fewer places than these nearby looks further away. */
const enough = 10
export const nearby = 5000
export const farther = 50_000

export const PoiSearchUtils = {
  /**
   * Lists places around the middle of the map, and tells what was found. A scene has no list: there its middle is told, and the
   * user hears when there is nothing around it.
   */
  async SearchCategories(
    { title, content = '', radius, is3D = false }: Wanted,
    callback: (answer?: PlaceAnswer | Point) => void = () => {},
  ): Promise<void> {
    const keyWords = title || content
    if (!is3D) {
      const panel = GLOBAL.PoiInfoContainer
      if (!panel) return
      const answer = await panel.search(keyWords, { radius })
      if (answer) NavigationService.navigate('MapView')
      return callback(answer)
    }
    const center = await OScene.getSceneCenter()
    callback(center)
    await PoiSearchUtils.getSearchResult({ keyWords, radius, location: radius ? center : undefined }, center)
  },

  /** Looks for places; distances count from `center`. Nothing when there are none, which the user is told. */
  async getSearchResult(search: PlaceSearch, center: Point): Promise<PlaceAnswer | undefined> {
    const sources = hasOnlineService() ? [ownPlaces, onlinePlaces] : [ownPlaces]
    let { infos, isWhole } = await askAll(sources, search, center)
    let radius: number | undefined
    if (infos.length < enough && search.radius === nearby) {
      const wider = await askAll(sources, { ...search, radius: farther }, center)
      isWhole &&= wider.isWhole
      // What was found nearby still stands when the wider search comes to nothing.
      if (wider.infos.length > 0) {
        infos = wider.infos
        radius = farther
      }
    }
    const { NO_SEARCH_RESULTS, NETWORK_ERROR } = words().Prompt
    if (infos.length > 0) return { resultList: nearestFirst(infos, center), radius }
    Toast.show(isWhole ? NO_SEARCH_RESULTS : NETWORK_ERROR)
    return undefined
  },
}

/** A source that fails hides nothing that another one knows. */
async function askAll(sources: readonly PlaceSource[], search: PlaceSearch, center: Point) {
  const answers = await Promise.allSettled(sources.map((ask) => ask(search, center)))
  for (const answer of answers)
    if (answer.status === 'rejected') console.warn(`A search for places fails: ${answer.reason}`)
  return {
    infos: answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : [])),
    isWhole: answers.every(({ status }) => status === 'fulfilled'),
  }
}

function nearestFirst(infos: readonly PoiInfo[], center: Point): Place[] {
  const away = infos.map(({ name, location, floor, address = '' }) => {
    const [x, y] = [Number(location.x), Number(location.y)]
    const line = [
      [center.x, center.y],
      [x, y],
    ]
    return { place: { pointName: name, x, y, floor, address }, distance: lineLength(line) }
  })
  away.sort((a, b) => a.distance - b.distance)
  return away.map(({ place, distance }) => ({ ...place, distance: distanceLabel(distance) }))
}

const distanceLabel = (metres: number) =>
  metres > 1000 ? `${(metres / 1000).toFixed(2)}km` : `${Math.floor(metres)}m`
