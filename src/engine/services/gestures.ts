import { EventConst } from '../codes/EventConst'
import type { MapDocument } from '../document/types'
import { withinEdges, worldWidth } from '../geometry/aroundEarth'
import { transformer, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { Position } from '../geometry/types'
import type { Session } from '../session'
import { flatLayers, seenAt } from '../view/flatLayers'
import { legendOf } from '../view/legend'
import { paced } from '../view/paced'
import { scaleBar } from '../view/scaleBar'
import type { MapReports, TouchKind } from '../view/types'

const eventOf = {
  began: EventConst.MAP_TOUCH_BEGAN,
  ended: EventConst.MAP_TOUCH_END,
  tap: EventConst.MAP_SINGLE_TAP,
  doubleTap: EventConst.MAP_DOUBLE_TAP,
  longPress: EventConst.MAP_LONG_PRESS,
  scroll: EventConst.MAP_SCROLL,
} as const satisfies Record<TouchKind, string>

/** Scale bar and legend listen to one event in 300 ms and drop the others. */
const pause = 320

/** Tells the application what happens on the map. Given to the map when it comes on the screen. */
export function mapReports(session: Session): MapReports {
  const tellScale = paced(() => {
    const { view, document } = session
    if (view && document) session.events.emit(EventConst.MAP_SCALEVIEW_CHANGE, scaleBar(view, document))
  }, pause)
  return {
    touched(kind, { screen, map }) {
      if (!session.document) return
      const [x, y] = geographic(session.document, map)
      session.events.emit(eventOf[kind], { screenPoint: { x: screen.x, y: screen.y }, LLPoint: { x, y } })
    },
    moved: tellScale,
  }
}

/** Longitude and latitude of a place on the map; on a plane of its own what the map's numbers say. */
export function geographic({ crs }: MapDocument, position: Position): Position {
  const place = withinEdges(position, worldWidth(crs))
  return (isLocalPlane(crs) ? null : transformer(crs, wgs84))?.(place) ?? place
}

/** Who listens to the map. Touches are told as long as a map is on the screen; the legend only when asked for. */
export function createGestureOperations(session: Session) {
  let touches = false
  let legend = false
  const tellLegend = paced(() => {
    const { view, document } = session
    if (legend && document)
      session.events.emit(
        EventConst.MAP_LEGEND_CONTENT_CHANGE,
        legendOf(document, view?.scale() ?? document.view.scale),
      )
  }, pause)
  session.onDocument(tellLegend)
  let seen = ''
  session.events.on(EventConst.MAP_SCALEVIEW_CHANGE, ({ scale }) => {
    const layers = flatLayers(session.document?.layers ?? []).filter((each) => seenAt(each, 1 / scale))
    const names = layers.map(({ layer }) => layer.name).join()
    if (names !== seen) tellLegend()
    seen = names
  })

  return {
    async setGestureDetector() {
      touches = true
      return true
    },
    async deleteGestureDetector() {
      touches = false
      return true
    },
    getGestureDetector: async () => touches,

    addGeometrySelectedListener: async () => true,
    removeGeometrySelectedListener: async () => true,

    async addLegendListener() {
      legend = true
      // The caller listens once it has this answer.
      setTimeout(tellLegend)
      return true
    },
    async removeLegendListener() {
      legend = false
      return true
    },
  }
}
