import { easeOut } from 'ol/easing'
import Kinetic from 'ol/Kinetic'
import OlMap from 'ol/Map'
import OlView from 'ol/View'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import type { MapDocument, MapLayer } from '../document/types'
import type { Bounds, Position } from '../geometry/types'
import { boundsOf, type Camera, toMap, toScreen } from './camera'
import { type Pinch, watchFingers } from './fingers'
import { startPainter } from './paint/startPainter'
import { createPicturePane, type PaneContent, type PictureLayer, type PicturePane } from './picturePane'
import { projectionOf, resolutionAt, scaleAt } from './projection'
import type { MapView, OverlayItem, ScreenPoint, Touch, TouchTool } from './types'

/** Half the width of a finger, in layout units. */
const finger = 12

let lastId = 0

/** Puts a map into the element, which it fills. `pathOf` gives a datasource's file by its alias. */
export function createMapView(
  element: HTMLElement,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
): MapView & { end(): void } {
  const { painter, stop } = startPainter()
  const map = new OlMap({
    target: element,
    controls: [],
    interactions: [],
    pixelRatio: window.devicePixelRatio,
  })
  element.style.touchAction = 'none'

  let document: MapDocument | null = null
  let tool: TouchTool | null = null
  const hidden = new Map<string, number[]>()
  const panes: PicturePane[] = []
  let waiting: (() => void)[] = []

  const camera = (): Camera => {
    const [width, height] = map.getSize() ?? [1, 1]
    const view = map.getView()
    return {
      center: view.getCenter() ?? [0, 0],
      resolution: view.getResolution() ?? 1,
      rotation: view.getRotation(),
      width,
      height,
    }
  }

  const settle = () => {
    if (panes.some((pane) => pane.busy) || map.getView().getAnimating()) return
    const ready = waiting
    waiting = []
    for (const done of ready) done()
  }

  const follow = () => {
    const view = map.getView()
    const now = camera()
    for (const pane of panes) pane.follow(now, !view.getAnimating() && !view.getInteracting())
  }
  map.on('postrender', follow)
  map.on('moveend', follow)

  const arrange = () => {
    if (!document) return
    const content: PaneContent = {
      layers: flat(document.layers, 1, scaleAt(camera().resolution, document.crs)),
      crs: document.crs,
      hidden,
      look: {
        tone: { mode: document.settings.colorMode, fixed: document.settings.fixedColors },
        overlap: document.settings.overlap,
        markerTurn: 0,
        textTurn: 0,
      },
    }
    if (!panes.length) {
      const pane = createPicturePane(data, pathOf, painter, settle)
      panes.push(pane)
      map.addLayer(pane.layer)
    }
    for (const pane of panes) pane.show(content)
  }

  const touchAt = (point: ScreenPoint): Touch => ({
    screen: point,
    map: toMap(camera(), point),
    tolerance: finger * camera().resolution,
  })

  /** Moves the map so that what lay under `from` lies under `to`, nearer by `zoom` and turned by `turn`. */
  const carry = (from: ScreenPoint, to: ScreenPoint, zoom = 1, turn = 0) => {
    const view = map.getView()
    const before = camera()
    const held = toMap(before, from)
    const resolution = view.getConstrainedResolution(before.resolution / zoom) ?? before.resolution
    const next = { ...before, resolution, rotation: before.rotation + turn }
    const under = toMap(next, to)
    view.setRotation(next.rotation)
    view.setResolution(resolution)
    view.setCenter([before.center[0] + held[0] - under[0], before.center[1] + held[1] - under[1]])
  }

  const kinetic = new Kinetic(-0.005, 0.05, 100)
  let dragged: ScreenPoint = { x: 0, y: 0 }
  let toolDrags = false

  const unwatch = watchFingers(
    element,
    (event) => {
      const box = element.getBoundingClientRect()
      return { x: event.clientX - box.left, y: event.clientY - box.top }
    },
    {
      began: () => map.getView().cancelAnimations(),
      ended: () => {},
      tap: (point) => tool?.tap?.(touchAt(point)),
      doubleTap: (point) => {
        if (tool?.tap) return
        const view = map.getView()
        view.animate({
          resolution: camera().resolution / 2,
          anchor: map.getCoordinateFromPixel([point.x, point.y]),
          duration: 250,
        })
      },
      longPress: (point) => tool?.longPress?.(touchAt(point)),
      dragStart: (point) => {
        dragged = point
        toolDrags = tool?.dragStart?.(touchAt(point)) ?? false
        if (toolDrags) return
        map.getView().beginInteraction()
        kinetic.begin()
        kinetic.update(point.x, point.y)
      },
      drag: (point) => {
        if (toolDrags) return tool?.drag?.(touchAt(point))
        kinetic.update(point.x, point.y)
        carry(dragged, point)
        dragged = point
      },
      dragEnd: (point, cut) => {
        if (toolDrags) return tool?.dragEnd?.(touchAt(point))
        const view = map.getView()
        view.endInteraction()
        if (cut || !kinetic.end()) return
        const far = kinetic.getDistance()
        const angle = kinetic.getAngle()
        const now = camera()
        const middle = { x: now.width / 2 - far * Math.cos(angle), y: now.height / 2 - far * Math.sin(angle) }
        view.animate({ center: toMap(now, middle), duration: 500, easing: easeOut })
      },
      pinch: ({ from, to, spread }: Pinch) => {
        if (!map.getView().getInteracting()) map.getView().beginInteraction()
        carry(from, to, spread)
      },
      pinchEnd: () => {
        if (map.getView().getInteracting()) map.getView().endInteraction()
      },
      wheel: (point, steps) => carry(point, point, 2 ** (-steps / 2)),
    },
  )

  return {
    id: ++lastId,
    show(next) {
      const last = document
      document = next
      if (!next) {
        for (const pane of panes.splice(0)) {
          map.removeLayer(pane.layer)
          pane.end()
        }
        element.style.background = ''
        return
      }
      element.style.background = next.settings.background
      if (last?.crs.definition !== next.crs.definition)
        map.setView(
          new OlView({
            projection: projectionOf(next.crs),
            center: [...next.view.center],
            resolution: resolutionAt(next.view.scale, next.crs),
            minResolution: resolutionAt(1, next.crs),
            maxResolution: resolutionAt(1e9, next.crs),
            constrainOnlyCenter: true,
          }),
        )
      if (last?.view !== next.view) {
        const view = map.getView()
        view.setCenter([...next.view.center])
        view.setResolution(resolutionAt(next.view.scale, next.crs))
        view.setRotation((next.view.angle * Math.PI) / 180)
      }
      arrange()
    },
    refresh(path, dataset) {
      for (const pane of panes) pane.forget({ path, dataset })
    },
    setOverlay(_name: string, _items: OverlayItem[]) {},
    hide(layer, ids) {
      if (ids.length) hidden.set(layer, ids)
      else hidden.delete(layer)
      arrange()
    },
    setTool(next) {
      tool = next
    },
    size: () => ({ width: camera().width, height: camera().height }),
    bounds: () => boundsOf(camera()),
    center: () => camera().center,
    pixel: () => camera().resolution,
    scale: () => (document ? scaleAt(camera().resolution, document.crs) : 1),
    toMap: (point) => toMap(camera(), point),
    toScreen: (position) => toScreen(camera(), position),
    moveTo({ center, scale, angle }) {
      if (!document) return
      map.getView().animate({
        ...(center && { center }),
        ...(scale && { resolution: resolutionAt(scale, document.crs) }),
        ...(angle !== undefined && { rotation: (angle * Math.PI) / 180 }),
        duration: 300,
      })
    },
    fit({ left, bottom, right, top }: Bounds) {
      map.getView().fit([left, bottom, right, top], { size: map.getSize(), padding: [20, 20, 20, 20] })
    },
    drawn: () =>
      new Promise((resolve) => {
        waiting.push(resolve)
        map.render()
        requestAnimationFrame(() => requestAnimationFrame(settle))
      }),
    end() {
      unwatch()
      for (const pane of panes) pane.end()
      map.setTarget(undefined)
      map.dispose()
      stop()
    },
  }
}

/** All visible layers of data from the bottom to the top, groups opened. */
function flat(layers: readonly MapLayer[], opacity: number, scale: number): PaneContent['layers'] {
  return [...layers].reverse().flatMap((layer) => {
    const seen =
      layer.visible &&
      (!layer.minScale || scale <= layer.minScale) &&
      (!layer.maxScale || scale >= layer.maxScale)
    if (!seen) return []
    if (layer.kind === 'group') return flat(layer.layers, opacity * layer.opacity, scale)
    if (layer.kind === 'tiles') return []
    return [{ layer: layer as PictureLayer, opacity: opacity * layer.opacity }]
  })
}

export type { Position }
