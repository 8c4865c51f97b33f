import { transformer, wgs84 } from '../geometry/crs'
import type { Line, Position } from '../geometry/types'
import type { FoundWays } from '../roads/types'
import type { Session } from '../session'
import { documentOf } from '../session/place'
import { pinSymbol } from '../symbols/pin'
import type { OverlayItem } from '../view/types'

interface Point {
  x: number
  y: number
}

/** Groups of what is drawn above the map. */
const [startMark, endMark, wayLines] = ['start of the way', 'end of the way', 'way']

/** Finds ways over roads and through buildings, and draws them. What was found last is kept for whoever guides along it. */
export function createRouteOperations(session: Session, found: FoundWays) {
  /** All places come and go as longitude and latitude. */
  const onMap = (line: Line): Line => {
    const way = transformer(wgs84, documentOf(session).crs)
    return way ? line.map((position) => way(position)) : line
  }
  let drawn: OverlayItem[] = []
  const draw = (items: OverlayItem[]) => {
    drawn = items
    session.view?.setOverlay(wayLines, items)
  }
  const addLine = (positions: Line, style: OverlayItem['style']) =>
    draw([...drawn, { geometry: { type: 'LineString', coordinates: onMap(positions) }, style }])
  const mark = (group: string, place: Position, color: string) =>
    session.view?.setOverlay(group, [
      {
        geometry: { type: 'Point', coordinates: onMap([place])[0]! },
        style: { marker: { symbol: pinSymbol, size: 9, color, angle: 0, opacity: 1 } },
      },
    ])
  session.events.on('mapReplaced', () => {
    drawn = []
    Object.assign(found, { indoor: null, outdoor: null })
  })

  return {
    async getStartPoint(x: number, y: number, _isIndoor = false, _floor?: string) {
      mark(startMark, [x, y], '#2E9E4F')
      return true
    },
    async getEndPoint(x: number, y: number, _isIndoor = false, _floor?: string) {
      mark(endMark, [x, y], '#E53935')
      return true
    },
    /** What a way leaves out: it is drawn straight. */
    async addLineOnTrackingLayer(from: Point, to: Point) {
      addLine(
        [
          [from.x, from.y],
          [to.x, to.y],
        ],
        { line: { symbol: 3, width: 0.8, color: '#1E6FFF', opacity: 0.8 } },
      )
      return true
    },
    async clearPath() {
      draw([])
      return true
    },
    async clearPoint() {
      for (const group of [startMark, endMark]) session.view?.setOverlay(group, [])
      draw([])
      return true
    },
  }
}
