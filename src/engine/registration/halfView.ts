import type { Session } from '../session'
import { createDrawnMap } from '../view/DrawnMap'
import { scaleAt } from '../view/projection'
import type { DrawnMap, Touch } from '../view/types'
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
  session: Session,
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
    reports.chosen(index)
    points.place(index, side, touch.map)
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
        map.show(half && lookingAtAll(half, map.size()))
      }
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

function lookingAtAll({ document, bounds }: HalfMap, size: { width: number; height: number }) {
  if (!bounds) return document
  const { left, bottom, right, top } = bounds
  // The marks and the texts at the edges need some room.
  const pixel = 1.4 * Math.max((right - left) / size.width, (top - bottom) / size.height)
  const scale = pixel > 0 ? scaleAt(pixel, document.crs) : nearScale
  return { ...document, view: { ...document.view, center: [(left + right) / 2, (bottom + top) / 2], scale } }
}
