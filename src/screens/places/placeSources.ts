import { OMap, OScene } from '@/bridge/EngineBridge'
import { askOnlineService } from '@/utils/askOnlineService'
import { isInScene } from './isInScene'
import { categorySaid, categoryTitled } from './placeCategories'

export interface Point {
  /** Longitude and latitude. */
  x: number
  y: number
}

export interface PlaceSearch {
  keyWords: string
  /** Looks around here, as far as `radius` says; without it, everywhere. */
  location?: Point
  /** Metres. */
  radius?: number
}

export interface PoiInfo {
  name: string
  location: Point
  /** Inside a building. */
  floor?: string
  address?: string
}

/** Answers the places that are meant. Distances to choose by count from `center`. */
export type PlaceSource = (search: PlaceSearch, center: Point) => Promise<PoiInfo[]>

/** As many as somebody looks through. */
const limit = 50

/** The device's own data: a tile means its category, other words what they say, or else a kind of place. */
export const ownPlaces: PlaceSource = async ({ keyWords, radius }, { x, y }) => {
  const meanings = [
    { categories: categoryTitled(keyWords) },
    { text: keyWords },
    { categories: categorySaid(keyWords) },
  ]
  for (const meaning of meanings) {
    if (!Object.values(meaning)[0]) continue
    const query = { ...meaning, near: [x, y], radius, limit }
    const found = await (isInScene() ? OScene : OMap).findPlaces(query)
    if (found.length > 0) return found
  }
  return []
}

export const onlinePlaces: PlaceSource = async ({ keyWords, location, radius }) => {
  const answer = await askOnlineService('localsearch/rest/searchdatas/China/poiinfos.json', {
    keyWords,
    location: location && JSON.stringify({ x: location.x, y: location.y }),
    radius,
  })
  const { error, poiInfos } = (answer ?? {}) as { error?: unknown; poiInfos?: unknown }
  return error || !Array.isArray(poiInfos) ? [] : poiInfos.filter(isPlaced)
}

/** What the service says is taken for true only where it makes a place. */
const isPlaced = (info: PoiInfo | null): info is PoiInfo =>
  Number.isFinite(Number(info?.location?.x)) && Number.isFinite(Number(info?.location?.y))
