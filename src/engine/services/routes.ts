import { EventConst } from '../codes/EventConst'
import { boundsOf } from '../geometry/bounds'
import { lineLength } from '../geometry/lineLength'
import { linesOf } from '../geometry/lines'
import type { Geometry, Line, Position } from '../geometry/types'
import { floorsOf } from '../roads/Floors'
import type { Door } from '../roads/openBuilding'
import type { Way } from '../roads/types'
import type { Place, WayFinder } from '../roads/WayFinder'
import { Turn } from '../roads/wayOf'
import type { Session } from '../session'
import { documentOf, onMap } from '../session/place'
import { pinSymbol } from '../symbols/pin'
import { trackingOf } from '../view/Tracking'
import type { Margins, OverlayItem } from '../view/types'

interface Point {
  x: number
  y: number
}
interface DoorQuestion {
  startX: number
  startY: number
  endX: number
  endY: number
  datasourceName: string
}
/** What is known of an outdoor network; a leg of a route says the same. */
interface NetworkRecord {
  modelFileName?: string
}

/** The map shows a way at no more than 1 in so many, if there are so many layout units of room. */
const [nearest, leastRoom] = [1000, 200]

/** Groups of what is drawn above the map. */
const [startMark, endMark, wayGroup, straightLines] = [
  'start of the way',
  'end of the way',
  'way',
  'straight lines',
]
const wayLook = { symbol: 0, width: 1.6, color: '#1E6FFF', opacity: 0.9 }
/** What nobody has planned in detail, and what lies on other floors. */
const faintLook = { symbol: 3, width: 0.8, color: '#1E6FFF', opacity: 0.6 }

/** Finds ways over roads and through buildings, and draws them. What was found last is kept for whoever guides along it. */
export function createRouteOperations(session: Session, finder: WayFinder) {
  const { found } = finder
  const tracking = trackingOf(session)
  const floors = floorsOf(session)
  let [start, end]: (Place | null)[] = [null, null]

  /** Places come and go as longitude and latitude; on a plane of its own as the map's numbers. */
  const shown = (line: Line) => onMap(documentOf(session), line)
  const lineItem = (positions: Line, line: typeof wayLook): OverlayItem => ({
    geometry: { type: 'LineString', coordinates: shown(positions) },
    style: { line },
  })
  const mark = (group: string, place: Position, color: string) =>
    session.view?.setOverlay(group, [
      {
        geometry: { type: 'Point', coordinates: shown([place])[0] },
        style: { marker: { symbol: pinSymbol, size: 9, color, angle: 0, opacity: 1 } },
      },
    ])
  let drawn: Way | null = null
  const drawWay = () => {
    if (!drawn) return
    const isHere = (floor = floors.shown) => !floors.shown || floor === floors.shown
    tracking.set(
      wayGroup,
      drawn.steps
        .toSorted((one, other) => Number(isHere(one.floor)) - Number(isHere(other.floor)))
        .map(({ positions, floor }) => lineItem(positions, isHere(floor) ? wayLook : faintLook)),
    )
  }
  const clearWay = () => {
    drawn = null
    tracking.clear([wayGroup, straightLines])
  }
  const find: WayFinder['find'] = (...wanted) => {
    clearWay()
    return finder.find(...wanted)
  }
  finder.onFound = (way) => {
    drawn = way
    drawWay()
  }
  session.events.on(EventConst.IS_FLOOR_HIDDEN, () => {
    if (tracking.get(wayGroup).length) drawWay()
  })
  session.events.on('mapReplaced', () => {
    drawn = null
  })

  return {
    /** A floor says where to begin in a building. */
    async getStartPoint(x: number, y: number, _isIndoor = false, floor?: string) {
      start = { position: [x, y], floor }
      mark(startMark, [x, y], '#2E9E4F')
      return true
    },
    async getEndPoint(x: number, y: number, _isIndoor = false, floor?: string) {
      end = { position: [x, y], floor }
      mark(endMark, [x, y], '#E53935')
      return true
    },

    async startIndoorNavigation(datasource: string) {
      await finder.openBuilding(datasource)
      return true
    },
    /** Between the start and the end that were set last. False when there is no way, or one of them is beside all ways. */
    beginIndoorNavigation: async () => start !== null && end !== null && find('indoor', start, end),
    async startNavigation({ modelFileName = '' }: NetworkRecord) {
      await finder.openRoads(modelFileName)
      return true
    },
    /** False when there is no way, or one of the ends is far from all roads. */
    beginNavigation: async (startX: number, startY: number, endX: number, endY: number) =>
      find('outdoor', { position: [startX, startY] }, { position: [endX, endY] }),
    /** The door that makes the least detour between a place in a building and one outside. Nothing without a door. */
    async getDoorPoint({ startX, startY, endX, endY, datasourceName }: DoorQuestion) {
      const { doors } = await finder.building(datasourceName)
      const detour = ({ position }: Door) => lineLength([[startX, startY], position, [endX, endY]])
      const [best] = doors.toSorted((one, other) => detour(one) - detour(other))
      return best && { x: best.position[0], y: best.position[1], floorID: best.floor }
    },
    getNavPathLength: async (isIndoor: boolean) => ({
      length: found[isIndoor ? 'indoor' : 'outdoor']?.length ?? 0,
    }),
    getPathInfos: async (isIndoor: boolean) =>
      (found[isIndoor ? 'indoor' : 'outdoor']?.steps ?? []).map(({ road, length, turn }) => ({
        // Whoever stands there already, or comes out of the lift there, has nothing more to walk.
        routeName: length === 0 && turn === Turn.ARRIVED ? 'PathPoint' : road,
        roadLength: length,
        turnType: turn,
      })),

    /** Stands for a stretch that is planned later, or was left behind. */
    async addLineOnTrackingLayer(from: Point, to: Point) {
      const positions = [from, to].map(({ x, y }) => [x, y])
      tracking.add(straightLines, lineItem(positions, faintLook))
      return true
    },
    async drawOnlinePath(points: readonly Point[]) {
      clearWay()
      tracking.set(wayGroup, [
        lineItem(
          points.map(({ x, y }) => [Number(x), Number(y)]),
          wayLook,
        ),
      ])
      return true
    },
    /** The whole way is seen beside what covers the edges of the map. */
    async showWay(covered: Margins) {
      const { view } = session
      const lines = [wayGroup, straightLines].flatMap((group) =>
        tracking.get(group).flatMap(({ geometry }) => linesOf(geometry)),
      )
      if (!view || !lines.length) return false
      // The way begins and ends on roads, its marks may stand beside them.
      const ends = [start, end].flatMap((place) => (place ? [shown([place.position])] : []))
      const seen: Geometry = { type: 'MultiLineString', coordinates: [...lines, ...ends] }
      const { left, bottom, right, top } = boundsOf(seen)
      // Of a short way one wants to see the surroundings, too.
      const least = (view.pixel() / view.scale()) * nearest * leastRoom
      const [across, up] = [right - left, top - bottom].map((size) => Math.max(0, least - size) / 2)
      view.fit({ left: left - across, right: right + across, bottom: bottom - up, top: top + up }, covered)
      return true
    },
    async clearPath() {
      clearWay()
      return true
    },
    async clearPoint() {
      ;[start, end] = [null, null]
      for (const group of [startMark, endMark]) session.view?.setOverlay(group, [])
      clearWay()
      return true
    },

    /** The floors of the building in view, else of the first that the map has. */
    async getFloorData() {
      const house = await floors.house()
      return {
        data: (house?.floors ?? []).map((floor) => ({ id: floor, name: floor })),
        datasource: house?.alias ?? '',
        currentFloorID: floors.shown,
      }
    },
    /** Empty where no building is in view. */
    getCurrentFloorID: async () => floors.shown,
    setCurrentFloorID: (floor: string) => floors.show(floor),
  }
}
