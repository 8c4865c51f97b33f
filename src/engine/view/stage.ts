import { inAndOut } from 'ol/easing'
import OlMap from 'ol/Map'
import OlView, { type AnimationOptions } from 'ol/View'
import type { MapDocument } from '../document/types'
import { nearTo, worldWidth } from '../geometry/aroundEarth'
import type { Bounds, Position } from '../geometry/types'
import { boundsOf, type Camera, toMap, toScreen } from './camera'
import { greatestSlant, lensStyle, stageSize, tipped, untipped } from './lens'
import { projectionOf, resolutionAt, scaleAt } from './projection'
import type { ScreenPoint, ViewTarget } from './types'

/** Where the map is looked at, and how points of the screen and places on the map belong together. */
export interface Stage {
  readonly map: OlMap
  readonly element: HTMLElement
  size(): { width: number; height: number }
  /** The look at the flat stage, which is larger than the screen while the map lies back. */
  camera(): Camera
  /** No finger and no motion changes the view. */
  idle(): boolean
  slant(): number
  /** The point of the flat stage that is seen at a point of the screen. */
  flat(point: ScreenPoint): ScreenPoint
  toMap(point: ScreenPoint): Position
  toScreen(position: Position): ScreenPoint
  bounds(): Bounds
  /** Takes over what another document says of the view; where the user went meanwhile stays. */
  look(document: MapDocument, last: MapDocument | null): void
  lieBack(degrees: number): void
  /** Moves the map so that what lay under `from` lies under `to`, nearer by `zoom` and turned by `turn`. */
  carry(from: ScreenPoint, to: ScreenPoint, zoom?: number, turn?: number): void
  /** Goes there calmly. */
  glide(target: AnimationOptions, then?: () => void): void
  /** Goes calmly to a scale that the map allows. */
  zoomTo(scale: number, anchor?: ScreenPoint): void
  /** Settles when the map is there, or somebody has led it elsewhere. */
  moveTo(target: ViewTarget): Promise<void>
  /** Where `moveTo` still leads. */
  goal(): { center?: Position; resolution?: number }
  end(): void
}

export function createStage(host: HTMLElement, onSlant: () => void): Stage {
  const element = host.ownerDocument.createElement('div')
  Object.assign(element.style, { position: 'absolute', inset: '0' })
  Object.assign(host.style, {
    overflow: 'hidden',
    touchAction: 'none',
    userSelect: 'none',
    webkitUserSelect: 'none',
    webkitTouchCallout: 'none',
  })
  if (getComputedStyle(host).position === 'static') host.style.position = 'relative'
  host.append(element)
  const map = new OlMap({ target: element, controls: [], interactions: [] })

  let slant = 0
  let document: MapDocument | null = null
  /** Where a place lies for who looks at the map here: it may be seen across the edge of the world. */
  const near = (position: Position) =>
    document ? nearTo(position, camera().center[0], worldWidth(document.crs)) : position
  /** Where the camera is on its way to. */
  let goal: { center?: Position; resolution?: number; rotation?: number } = {}
  let overdue: ReturnType<typeof setTimeout> | undefined
  /** Those who wait until it is there. */
  const waiting: (() => void)[] = []
  const arrive = () => {
    for (const tell of waiting.splice(0)) tell()
  }

  const size = () => ({ width: host.clientWidth || 1, height: host.clientHeight || 1 })
  const camera = (): Camera => {
    const [width, height] = map.getSize() ?? [0, 0]
    const view = map.getView()
    return {
      center: view.getCenter() ?? [0, 0],
      resolution: view.getResolution() ?? 1,
      rotation: view.getRotation(),
      width,
      height,
    }
  }
  const flat = (point: ScreenPoint): ScreenPoint => {
    if (!slant) return point
    const { width, height } = size()
    const { x, y } = untipped({ x: point.x - width / 2, y: point.y - height / 2 }, slant, height)
    const now = camera()
    return { x: x + now.width / 2, y: y + now.height / 2 }
  }
  const placeAt = (point: ScreenPoint, from = camera()) => toMap(from, flat(point))
  const lens = () => {
    element.style.transform = lensStyle(slant, size().height)
  }
  map.on('change:size', lens)

  /** The allowed scale nearest to the wanted one, when the map keeps to a list of them. */
  const allowed = (scale: number): number => {
    const { visibleScalesEnabled, visibleScales } = document!.settings
    if (!visibleScalesEnabled || !visibleScales.length) return scale
    const away = (each: number) => Math.abs(Math.log(each / scale))
    return visibleScales.reduce((best, each) => (away(each) < away(best) ? each : best))
  }

  const stage: Stage = {
    map,
    element,
    size,
    camera,
    idle: () => !map.getView().getAnimating() && !map.getView().getInteracting(),
    slant: () => slant,
    flat,
    toMap: (point) => placeAt(point),
    toScreen(position) {
      const now = camera()
      const point = toScreen(now, near(position))
      if (!slant) return point
      const { width, height } = size()
      const { x, y } = tipped({ x: point.x - now.width / 2, y: point.y - now.height / 2 }, slant, height)
      return { x: x + width / 2, y: y + height / 2 }
    },
    bounds() {
      if (!slant) return boundsOf(camera())
      const { width, height } = size()
      const corners = [0, width].flatMap((x) => [0, height].map((y) => placeAt({ x, y })))
      const xs = corners.map(([x]) => x)
      const ys = corners.map(([, y]) => y)
      return { left: Math.min(...xs), right: Math.max(...xs), bottom: Math.min(...ys), top: Math.max(...ys) }
    },
    look(next, last) {
      const { crs, view } = next
      const anew = !last || projectionOf(last.crs) !== projectionOf(crs)
      document = next
      if (anew)
        map.setView(
          new OlView({
            projection: projectionOf(crs),
            center: [...view.center],
            resolution: resolutionAt(view.scale, crs),
            minResolution: resolutionAt(1, crs),
            maxResolution: resolutionAt(1e9, crs),
            constrainRotation: false,
            multiWorld: true,
          }),
        )
      const live = map.getView()
      const before = anew ? null : last?.view
      if (before && String(before.center) !== String(view.center)) live.setCenter([...view.center])
      if (before && before.scale !== view.scale) live.setResolution(resolutionAt(view.scale, crs))
      if (before?.angle !== view.angle) live.setRotation((view.angle * Math.PI) / 180)
      if (before?.slant !== view.slant) stage.lieBack(view.slant)
    },
    lieBack(degrees) {
      const next = Math.max(0, Math.min(greatestSlant, degrees))
      if (next === slant) return
      const resized = !next !== !slant
      slant = next
      lens()
      if (resized) {
        const [across, up] = slant ? [(stageSize.width - 1) * 50, (stageSize.height - 1) * 50] : [0, 0]
        element.style.inset = `${-up}% ${-across}%`
        map.updateSize()
        map.renderSync()
      }
      onSlant()
    },
    carry(from, to, zoom = 1, turn = 0) {
      const view = map.getView()
      const before = camera()
      const held = placeAt(from, before)
      const resolution = view.getConstrainedResolution(before.resolution / zoom) ?? before.resolution
      const next = { ...before, resolution, rotation: before.rotation + turn }
      const under = placeAt(to, next)
      if (!Number.isFinite(held[0] + under[0])) return
      view.setRotation(next.rotation)
      view.setResolution(resolution)
      view.setCenter([before.center[0] + held[0] - under[0], before.center[1] + held[1] - under[1]])
    },
    glide(target, then = () => {}) {
      const { duration = 300, easing = inAndOut } = target
      const view = map.getView()
      // The map library goes by the time of day. Where a device sets its clock back meanwhile, the way ends at once.
      view.animate({ ...target, duration, easing: (part) => easing(Math.max(0, part)) }, then)
      clearTimeout(overdue)
      overdue = setTimeout(() => {
        if (!view.getAnimating()) return
        view.cancelAnimations()
        view.animate({ ...target, duration: 0 })
      }, duration + 500)
    },
    zoomTo(scale, anchor) {
      if (!document) return
      const resolution = resolutionAt(allowed(scale), document.crs)
      if (Math.abs(resolution / camera().resolution - 1) < 1e-9) return
      stage.glide({ resolution, duration: 250, ...(anchor && { anchor: placeAt(anchor) }) })
    },
    moveTo({ center, zoom, angle, slant: degrees, ...target }) {
      if (!document) return Promise.resolve()
      if (degrees !== undefined) stage.lieBack(degrees)
      const view = map.getView()
      // A place and then a scale are both reached.
      const before = view.getAnimating() ? goal : {}
      const scale = zoom
        ? scaleAt(before.resolution ?? camera().resolution, document.crs) / zoom
        : target.scale
      const next = {
        ...before,
        ...(center && { center: near(center) }),
        ...(scale && { resolution: resolutionAt(allowed(scale), document.crs) }),
        ...(angle !== undefined && { rotation: (angle * Math.PI) / 180 }),
      }
      goal = next
      view.cancelAnimations()
      return new Promise((resolve) => {
        waiting.push(resolve)
        stage.glide(next, () => {
          if (goal !== next) return
          goal = {}
          arrive()
        })
      })
    },
    goal: () => (map.getView().getAnimating() ? goal : {}),
    end() {
      clearTimeout(overdue)
      arrive()
      map.setTarget(undefined)
      map.dispose()
      element.remove()
    },
  }
  return stage
}

export const scaleOf = (stage: Stage, { crs }: MapDocument): number => scaleAt(stage.camera().resolution, crs)
