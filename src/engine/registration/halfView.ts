import type { Position } from '../geometry/types'
import type { DeviceSession } from '../session'
import { createDrawnMap } from '../view/DrawnMap'
import { resolutionAt, scaleAt } from '../view/projection'
import type { DrawnMap, OverlayItem, Touch } from '../view/types'
import { controlPointsOf, type Side } from './ControlPoints'
import { controlPointMarks } from './controlPointMarks'
import type { HalfMap } from './halfMap'

export interface HalfView {
  readonly map: DrawnMap
  /** After the registration has changed; the pair that was touched last is told of more closely. */
  draw(chosen: number): void
  /** Shows the other half's move: `center` is to lie in the middle, and so many map units on one layout unit. */
  look(center: number[], pixel: number): void
  end(): void
}

interface Reports {
  moved(): void
  chosen(index: number): void
}

/** How near a finger comes to a point that it means: by a tap, and to take it along. */
const reach = { tap: 16, drag: 28 }
/** A single point has no size: so much of its surroundings is shown. */
const nearScale = 1000

/** One half of a registration. A tap places the next point, a finger on a point takes it along. */
export function createHalfView(
  session: DeviceSession,
  host: HTMLElement,
  { side, title }: { side: Side; title: string },
  reports: Reports,
): HalfView {
  const points = controlPointsOf(session)
  let shown: HalfMap | null = null
  const map = createDrawnMap(host, session.data, session.path, {
    moved() {
      marks.follow()
      reports.moved()
    },
    credited: (credit) => marks.credit(credit),
  })
  const marks = controlPointMarks(host, { side, title }, points, map)

  const pointAt = ({ screen }: Touch, within: number): number => {
    const { pairs, current } = points.now
    const away = pairs.map((pair, index) => {
      const place = pair[side]
      if (!place || (current >= 0 && current !== index)) return Number.POSITIVE_INFINITY
      const { x, y } = map.toScreen(place)
      return Math.hypot(x - screen.x, y - screen.y)
    })
    const least = Math.min(...away)
    return least <= within ? away.indexOf(least) : -1
  }
  const place = (index: number, touch: Touch) => {
    // There is nothing yet that a point could lie on.
    if (!shown) return
    points.place(index, side, touch.map)
    reports.chosen(index)
  }
  let taken = -1
  map.setTool({
    snaps: true,
    tap(touch) {
      const near = points.now.current < 0 ? pointAt(touch, reach.tap) : -1
      if (near < 0) place(points.nextOf(side), touch)
      else reports.chosen(near)
    },
    dragStart(touch) {
      taken = pointAt(touch, reach.drag)
      return taken >= 0
    },
    drag: (touch) => place(taken, touch),
    dragEnd: (touch) => place(taken, touch),
  })

  return {
    map,
    draw(chosen) {
      const half = points.now.halves[side]
      if (half !== shown) {
        shown = half
        map.set({ magnifier: true })
        map.show(half && lookingAtAll(half, map.size()))
      }
      // On the map itself: the magnifier shows what is drawn there.
      map.setOverlay(
        'controlPoints',
        points.now.pairs.flatMap((pair) => dotOf(pair[side], marks.ink)),
      )
      marks.draw(chosen)
    },
    look(center, pixel) {
      if (!shown) return
      const { document } = shown
      const scale = scaleAt(pixel, document.crs)
      map.show({ ...document, view: { ...document.view, center, scale } })
    },
    end() {
      marks.end()
      map.end()
    },
  }
}

const dotOf = (place: Position | null, color: string): OverlayItem[] =>
  place
    ? [
        {
          geometry: { type: 'Point', coordinates: place },
          style: { marker: { symbol: 0, size: 0.9, color, angle: 0, opacity: 1 } },
        },
      ]
    : []

/** What buttons and texts cover at the edges, in layout units. */
const covered = { top: 64, right: 100, bottom: 52, left: 24 }

/** All of the data lies where nothing covers it. */
function lookingAtAll({ document, bounds }: HalfMap, { width, height }: ReturnType<DrawnMap['size']>) {
  if (!bounds) return document
  const { left, bottom, right, top } = bounds
  const room = {
    width: Math.max(width / 3, width - covered.left - covered.right),
    height: Math.max(height / 3, height - covered.top - covered.bottom),
  }
  const extent = Math.max((right - left) / room.width, (top - bottom) / room.height)
  const pixel = extent || resolutionAt(nearScale, document.crs)
  const center = [
    (left + right + (covered.right - covered.left) * pixel) / 2,
    (bottom + top + (covered.top - covered.bottom) * pixel) / 2,
  ]
  return { ...document, view: { ...document.view, center, scale: scaleAt(pixel, document.crs) } }
}
