import { easeOut } from 'ol/easing'
import Kinetic from 'ol/Kinetic'
import { inTurn } from '@/platform/inTurn'
import type { Position } from '../geometry/types'
import { finger } from './finger'
import type { FingerEvents } from './fingers'
import type { Snapping } from './snapping'
import type { Stage } from './stage'
import type { MapReports, ScreenPoint, Touch, TouchKind, TouchTool, ViewOptions } from './types'

/** Fingers turn the map only when they mean it. */
const turnThreshold = Math.PI / 18

interface Surroundings {
  stage: Stage
  snapping: Snapping
  tool(): TouchTool | null
  /** False when no callout is under this point. */
  pressCallout(point: ScreenPoint): boolean
  options(): Pick<ViewOptions, 'turn' | 'slant'>
  /** Shows what lies under a finger that draws; null when it has gone. */
  magnify(point: ScreenPoint | null): void
  /** The map's scale now. */
  scale(): number
  report: MapReports['touched']
}

/** What fingers do on the map: the active tool is asked first, the rest moves the map. */
export function createTouching({
  stage,
  snapping,
  tool,
  pressCallout,
  options,
  magnify,
  scale,
  report,
}: Surroundings): FingerEvents {
  const { map } = stage
  const kinetic = new Kinetic(-0.005, 0.05, 100)
  let dragged: ScreenPoint = { x: 0, y: 0 }
  let dragging: TouchTool | null = null
  /** What a finger has drawn while its tool isn't ready yet. */
  let held: (() => void)[] | null = null
  let turned = 0
  let wheelRest = 0

  const tolerance = () => finger * stage.camera().resolution
  const touchOn = (place: Position, by?: TouchTool | null, screen = stage.toScreen(place)): Touch => ({
    screen,
    map: by?.snaps ? snapping.snapped(place, tolerance()) : place,
    tolerance: tolerance(),
  })
  const touchAt = (screen: ScreenPoint, by?: TouchTool | null) => touchOn(stage.toMap(screen), by, screen)
  const tell = (kind: TouchKind, point: ScreenPoint) => report?.(kind, touchAt(point))
  const inOrder = (step: () => void) => void (held ? held.push(step) : step())
  const begin = () => !map.getView().getInteracting() && map.getView().beginInteraction()
  const finish = () => map.getView().getInteracting() && map.getView().endInteraction()

  return {
    began(point) {
      map.getView().cancelAnimations()
      if (tool()?.snaps) snapping.prepare(stage.toMap(point), tolerance())
      tell('began', point)
    },
    ended(point) {
      magnify(null)
      tell('ended', point)
    },
    tap(point) {
      // The map may move before the turn of this tap comes.
      const place = stage.toMap(point)
      void inTurn.tap(async () => {
        const active = tool()
        if (active?.tap) {
          if (active.snaps) await snapping.prepare(place, tolerance())
          active.tap(touchOn(place, active))
        } else if (pressCallout(point)) return
        report?.('tap', touchOn(place))
      })
    },
    doubleTap(point) {
      void inTurn.tap(() => {
        tell('doubleTap', point)
        // To a tool these were two taps.
        if (!tool()?.tap) stage.zoomTo(scale() / 2, point)
      })
    },
    longPress(point) {
      tool()?.longPress?.(touchAt(point, tool()))
      tell('longPress', point)
    },
    dragStart(point) {
      // The map may move before the turn of this drag comes.
      const place = stage.toMap(point)
      const start = () => {
        dragged = point
        const active = tool()
        dragging = active?.dragStart?.(touchOn(place, active)) ? active : null
        if (dragging) return
        begin()
        kinetic.begin()
        kinetic.update(point.x, point.y)
      }
      const steps = [start]
      held = steps
      void inTurn.drag(() => {
        if (held === steps) held = null
        for (const step of steps) step()
      })
    },
    drag(point) {
      const place = stage.toMap(point)
      inOrder(() => {
        if (dragging) return dragging.drag?.(touchOn(place, dragging))
        kinetic.update(point.x, point.y)
        stage.carry(dragged, point)
        dragged = point
        tell('scroll', point)
      })
      if (held || !dragging) return
      // The draft must be under the finger before the glass shows it.
      map.renderSync()
      magnify(point)
    },
    dragEnd(point, cut) {
      const place = stage.toMap(point)
      inOrder(() => {
        if (dragging) {
          const active = dragging
          dragging = null
          magnify(null)
          return active.dragEnd?.(touchOn(place, active))
        }
        finish()
        if (cut || !kinetic.end()) return
        const far = kinetic.getDistance()
        const angle = kinetic.getAngle()
        const { width, height } = stage.size()
        const x = width / 2 - far * Math.cos(angle)
        const center = stage.toMap({ x, y: height / 2 - far * Math.sin(angle) })
        if (center.every(Number.isFinite)) stage.glide({ center, duration: 500, easing: easeOut })
      })
    },
    pinch({ from, to, spread, turn }) {
      begin()
      turned += turn
      stage.carry(from, to, spread, options().turn && Math.abs(turned) > turnThreshold ? turn : 0)
    },
    tilts: () => options().slant,
    tilt: (up) => stage.lieBack(stage.slant() + up / 4),
    pinchEnd() {
      turned = 0
      finish()
      stage.zoomTo(scale())
    },
    wheel(point, steps) {
      begin()
      stage.carry(point, point, 2 ** (-steps / 2))
      clearTimeout(wheelRest)
      wheelRest = window.setTimeout(() => {
        finish()
        stage.zoomTo(scale(), point)
      }, 120)
    },
  }
}
