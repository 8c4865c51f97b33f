import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'

/** One stretch of a route over several kinds of data, guided by itself: to a door, and on from there. */
export interface NavigationLeg {
  startX: number
  startY: number
  endX: number
  endY: number
  isIndoor: boolean
  /** Its guidance has begun. */
  hasNaved: boolean
  datasourceName: string
  startFloor?: string
  endFloor?: string
  datasetName?: string
  modelFileName?: string
}

/** The list of floors beside the map. */
export interface FloorListHandle {
  setVisible(visible: boolean, immediately?: boolean): void
  floatToRight(right: boolean): void
  changeBottom(raised: boolean): void
  setGuiding(guiding: boolean): void
}

/** The header over the map while a point is picked on it, and the button that takes the point. */
export interface PointPicking {
  setVisible(visible: boolean): void
  /** The point that was tapped, for whoever wants to read its numbers. */
  updateLatitudeAndLongitude(point: { x: number; y: number }): void
}
export interface PointButton {
  /** `firstpage` false: the route is found anew as soon as the point is taken. */
  setVisible(visible: boolean, options?: { button?: string }, firstpage?: boolean): void
}

declare module '@/utils/GLOBAL' {
  /** The route that somebody plans: its ends as longitude and latitude, and how it goes. */
  interface Registry {
    STARTX?: number
    STARTY?: number
    STARTNAME?: string
    STARTPOINTFLOOR?: string
    ENDX?: number
    ENDY?: number
    ENDNAME?: string
    ENDPOINTFLOOR?: string
    CURRENT_NAV_MODE?: 'INDOOR' | 'OUTDOOR' | ''
    NAV_PARAMS?: NavigationLeg[]
    FloorListView?: FloorListHandle | null
    MAPSELECTPOINT?: PointPicking | null
    MAPSELECTPOINTBUTTON?: PointButton | null
  }
}

/** An end of the planned route, as far as it is known. */
interface PlannedEnd {
  /** Longitude and latitude. */
  x?: number
  y?: number
  name?: string
  /** Inside a building. */
  floor?: string
}

/** Nothing of the end that was there before is left: its floor would be looked for in the next building. */
export function setRouteEnd(isStart: boolean, { x, y, name, floor }: PlannedEnd): void {
  Object.assign(
    GLOBAL,
    isStart
      ? { STARTX: x, STARTY: y, STARTNAME: name, STARTPOINTFLOOR: floor }
      : { ENDX: x, ENDY: y, ENDNAME: name, ENDPOINTFLOOR: floor },
  )
}

/** Nobody wants to go anywhere any more. */
export function forgetRoute(): void {
  const { SELECT_START_POINT, SELECT_DESTINATION } = words().Map_Main_Menu
  setRouteEnd(true, { name: SELECT_START_POINT })
  setRouteEnd(false, { name: SELECT_DESTINATION })
  Object.assign(GLOBAL, { CURRENT_NAV_MODE: '', NAV_PARAMS: [] })
}
