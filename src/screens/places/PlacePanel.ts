import { OMap } from '@/bridge/EngineBridge'
import { ChunkType } from '@/constants/ChunkType'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { createListeners } from '@/platform/listeners'
import { setMapNavigation, setMapSearchHistory, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellNoPosition } from '../map/locate'
import type { MapScreen } from '../map/MapScreen'
import { markRouteEnds } from '../navigation/markRouteEnds'
import { setRouteEnd } from '../navigation/plannedRoute'
import { nearby, type Place, type PlaceAnswer, PoiSearchUtils } from './PoiSearchUtils'
import type { Point } from './placeSources'
import { takeAsRouteEnd } from './takeAsRouteEnd'

export interface PlacePanelState {
  isShown: boolean
  /** The places that were found, a single one, or the kinds of places to look for around it. */
  face: 'list' | 'place' | 'categories'
  /** The list is one line, so that the map can be seen. */
  isFolded: boolean
  /** What the bar above the map says. */
  keyWords: string
  results: readonly Place[]
  place?: Place
}

const closed: PlacePanelState = {
  isShown: false,
  face: 'list',
  isFolded: false,
  keyWords: '',
  results: [],
}

interface Around {
  /** The middle of the map by default. */
  location?: Point
  /** Metres; without it places may be anywhere. */
  radius?: number
  /** Somebody plans a route and looks for this end of it (`takeAsRouteEnd`). */
  routeEnd?: string
}

/** The places found on one map, and what can be done with them. The views only draw `state`. */
export class PlacePanel {
  state = closed
  readonly #listeners = createListeners()
  #screen: Partial<MapScreen> = {}
  /** The list that the single place was chosen from. */
  #former: Pick<PlacePanelState, 'keyWords' | 'results'> | undefined
  #radius = nearby
  #routeEnd: string | undefined
  /** What a tap on the map meant before. */
  #touchType: TouchType | undefined
  /** What was asked for first and comes last must not win. */
  #searches = 0

  readonly subscribe = this.#listeners.add

  /** The screen that the places lie on. */
  attach(screen: Partial<MapScreen>): void {
    this.#screen = screen
  }

  #set(changes: Partial<PlacePanelState>): void {
    this.state = { ...this.state, ...changes }
    this.#listeners.tell()
  }

  async #show(changes: Partial<PlacePanelState>): Promise<void> {
    const wasShown = this.state.isShown
    this.#set({ isFolded: false, ...changes, isShown: true })
    if (!wasShown) {
      this.#screen.showFullMap?.(true)
      this.#touchType = GLOBAL.TouchType
      GLOBAL.TouchType = TouchType.NORMAL
    }
    if (GLOBAL.Type === ChunkType.MAP_NAVIGATION)
      await store.dispatch(setMapNavigation({ isShow: true, name: this.state.keyWords }))
  }

  async #showList(keyWords: string, results: readonly Place[]): Promise<void> {
    await OMap.removePOICallout()
    await OMap.addCallouts(results, (index) => void this.pick(results[index]!))
    await this.#show({ face: 'list', keyWords, results, place: undefined })
  }

  /** Lists what is found, and answers it. Nothing: the panel stays as it was. */
  async search(
    keyWords: string,
    { location, radius, routeEnd }: Around = {},
  ): Promise<PlaceAnswer | undefined> {
    const search = ++this.#searches
    const center = location ?? (await OMap.getMapcenterPosition())
    this.#screen.setContainerLoading?.(true, words().Prompt.SEARCHING)
    const answer = await PoiSearchUtils.getSearchResult(
      { keyWords, location: radius ? center : undefined, radius },
      center,
    ).finally(() => this.#screen.setContainerLoading?.(false))
    if (!answer || search !== this.#searches) return undefined
    this.#radius = answer.radius ?? radius ?? this.#radius
    this.#routeEnd = routeEnd ?? this.#routeEnd
    this.#former = undefined
    await this.#showList(keyWords, answer.resultList)
    return answer
  }

  /** Goes to a place. False when the map can't show it. */
  async pick(place: Place): Promise<boolean> {
    if (this.#routeEnd) {
      const routeEnd = this.#routeEnd
      await this.close()
      await takeAsRouteEnd(place, routeEnd)
      return true
    }
    if (!(await OMap.toLocationPoint(place))) {
      Toast.show(words().Prompt.OUT_OF_MAP_BOUNDS)
      return false
    }
    await OMap.removeAllCallout()
    await remember(place)
    const { isShown, face, keyWords, results } = this.state
    if (isShown && face === 'list') this.#former = { keyWords, results }
    await this.#show({ face: 'place', keyWords: place.pointName, results: [], place })
    return true
  }

  /** Offers the kinds of places that may lie around the chosen one. */
  searchNeighbor(): void {
    this.#set({ face: 'categories' })
  }

  searchAround(category: string): Promise<PlaceAnswer | undefined> {
    return this.search(category, { location: this.state.place, radius: this.#radius })
  }

  /** Only a list is folded. */
  fold(isFolded = true): void {
    if (this.state.face === 'list') this.#set({ isFolded })
  }

  /** To the list that the place was chosen from, else to the search for others. */
  async back(): Promise<void> {
    const { face } = this.state
    if (face === 'place' && this.#former) return this.#showList(this.#former.keyWords, this.#former.results)
    const searchClickedInfo = this.#routeEnd ? { isClicked: true, title: this.#routeEnd } : undefined
    await this.close()
    NavigationService.navigate('PointAnalyst', { type: 'pointSearch', searchClickedInfo })
  }

  /** Plans the way from here to the chosen place. */
  async navitoHere(): Promise<void> {
    const { place } = this.state
    if (!place) return
    try {
      const { longitude, latitude } = await OMap.getCurrentLocation()
      setRouteEnd(true, { x: longitude, y: latitude, name: words().Map_Main_Menu.MY_LOCATION })
      setRouteEnd(false, { ...place, name: place.pointName })
    } catch (error) {
      return tellNoPosition(error)
    }
    await OMap.clearTrackingLayer()
    await this.close()
    await markRouteEnds()
    NavigationService.navigate('NavigationView')
  }

  async close(): Promise<void> {
    const isPlanning = this.#routeEnd !== undefined
    this.#searches++
    this.#former = undefined
    this.#routeEnd = undefined
    this.#radius = nearby
    if (!this.state.isShown) return
    this.#set(closed)
    GLOBAL.TouchType = this.#touchType
    // Whoever chooses the ends of a route on the map goes on with that.
    if (!isPlanning) this.#screen.existFullMap?.()
    await store.dispatch(setMapNavigation({ isShow: isPlanning, name: '' }))
    await OMap.removePOICallout()
    await OMap.removeAllCallout()
  }
}

/** Each name once, the latest at the end. */
export async function remember({ x, y, floor, pointName, address }: Place): Promise<void> {
  const { mapSearchHistory } = store.getState().histories
  if (mapSearchHistory.some((entry) => entry.pointName === pointName)) return
  await store.dispatch(setMapSearchHistory([...mapSearchHistory, { x, y, floor, pointName, address }]))
}
