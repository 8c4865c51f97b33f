/*
 * Builds a live OpenLayers map in a host element, keeps its layers in line with a map document and
 * turns finger gestures into movement or calls to the active tool. A new document, option or set
 * of hidden objects goes through `arrange`, which cuts the layers into tile panes and picture
 * panes and reuses those it has. Each rendered frame hands the camera to the picture panes,
 * reports movement and may release callers waiting for a finished drawing. While the map lies
 * back, screen points pass through the lens functions. `end` stops the painter and the listeners.
 */
import { easeOut } from 'ol/easing'
import Kinetic from 'ol/Kinetic'
import OlMap from 'ol/Map'
import OlView from 'ol/View'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { type TileSource, tileSource } from '../document/tileSources'
import type { MapDocument, TileLayer } from '../document/types'
import type { Position } from '../geometry/types'
import { onLibraries } from '../symbols/symbolSet'
import { boundsOf, type Camera, toMap, toScreen } from './camera'
import { type FingerEvents, watchFingers } from './fingers'
import { type FlatLayer, flatLayers, seenAt } from './flatLayers'
import { greatestSlant, lensStyle, stageSize, tipped, untipped } from './lens'
import { createMagnifier } from './magnifier'
import { createOverlayPane } from './overlayPane'
import type { Look } from './paint/picture'
import { startPainter } from './paint/startPainter'
import { tonedGround } from './paint/tone'
import { createPicturePane, type PaneContent, type PaneLayer, type PicturePane } from './picturePane'
import { projectionOf, resolutionAt, scaleAt } from './projection'
import { createSnapping } from './snapping'
import { createTilePane, type TilePane } from './tilePane'
import type { MapReports, MapView, ScreenPoint, Touch, TouchKind, TouchTool } from './types'

/** Half the width of a finger, in layout units. */
const finger = 12
/** Fingers turn the map only when they mean it. */
const turnThreshold = Math.PI / 18

/**
 * Shared by all views of the page, so no two of them get the same id; the first is 1.
 */
let lastId = 0

/** Puts a map into the element, which it fills. `pathOf` gives a datasource's file by its alias. */
export function createMapView(
  host: HTMLElement,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
  reports: MapReports = {},
): MapView & { end(): void } {
  const stage = host.ownerDocument.createElement('div')
  Object.assign(stage.style, { position: 'absolute', inset: '0' })
  Object.assign(host.style, { overflow: 'hidden', touchAction: 'none', userSelect: 'none' })
  // The stage is positioned absolutely and needs a positioned parent to fill. A host that is
  // already positioned keeps its own way.
  if (getComputedStyle(host).position === 'static') host.style.position = 'relative'
  host.append(stage)

  const { painter, stop } = startPainter()
  // OpenLayers gets no interactions of its own: all movement comes from the finger events below,
  // and both together would move the map twice.
  const map = new OlMap({ target: stage, controls: [], interactions: [] })

  let shown: MapDocument | null = null
  let slant = 0
  let tool: TouchTool | null = null
  let options = { turn: false, slant: false, clearTexts: true }
  let hidden: ReadonlyMap<string, number[]> = new Map()
  // Picture panes have no identity: `arrange` hands them out by their order in the stack. Tile
  // panes are found by layer name and remember their source, to notice when it changes.
  let pictures: PicturePane[] = []
  const tiles = new Map<string, TilePane & { source: TileSource }>()
  let waiting: (() => void)[] = []

  const size = () => ({ width: host.clientWidth || 1, height: host.clientHeight || 1 })
  /** The look at the flat stage, which is larger than the screen while the map lies back. */
  const camera = (): Camera => {
    // This is the size of the stage as OpenLayers knows it, not that of the host. The two differ
    // while the map is slanted, so don't mix it with `size()`.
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
  // Turns a point of the host into one of the stage. The lens works from the middle, so half the
  // host is taken off first and half the larger stage added afterwards; `onScreen` swaps the two
  // halves for the way back.
  const flat = (point: ScreenPoint): ScreenPoint => {
    if (!slant) return point
    const { width, height } = size()
    const { x, y } = untipped({ x: point.x - width / 2, y: point.y - height / 2 }, slant, height)
    const now = camera()
    return { x: x + now.width / 2, y: y + now.height / 2 }
  }
  const onMap = (point: ScreenPoint, from = camera()) => toMap(from, flat(point))
  const onScreen = (position: Position): ScreenPoint => {
    const now = camera()
    const point = toScreen(now, position)
    if (!slant) return point
    const { width, height } = size()
    const { x, y } = tipped({ x: point.x - now.width / 2, y: point.y - now.height / 2 }, slant, height)
    return { x: x + width / 2, y: y + height / 2 }
  }

  const unlearn = onLibraries((libraries) => {
    painter.learn(libraries)
    for (const pane of pictures) pane.repaint()
  })
  const overlay = createOverlayPane(() => shown!.crs)
  map.addLayer(overlay.layer)
  const magnifier = createMagnifier(host, stage, () => host.style.backgroundColor || '#FFFFFF')
  const snapping = createSnapping(
    data,
    () => {
      // Offers only snapable vector layers that have a file and are seen at the present scale.
      // Their hidden ids go along.
      if (!shown) return []
      const scale = scaleAt(camera().resolution, shown.crs)
      return flatLayers(shown.layers).flatMap((each) => {
        const path = each.layer.kind === 'vector' && each.layer.snapable && pathOf(each.layer.alias)
        if (!path || each.layer.kind !== 'vector' || !seenAt(each, scale)) return []
        return [{ layer: each.layer, path, hidden: hidden.get(each.layer.name) ?? [] }]
      })
    },
    () => systemsOf(shown!),
  )

  const idle = () => !map.getView().getAnimating() && !map.getView().getInteracting()
  // Releases the callers of `drawn` once the view rests and no pane is busy. Panes call it when
  // they have news, and so does each frame. The list is swapped before the callbacks run, so a
  // caller who waits again from within one joins the next round.
  const settle = () => {
    if (!waiting.length || !idle()) return
    if (pictures.some((pane) => pane.busy) || [...tiles.values()].some((pane) => pane.busy)) return
    const ready = waiting
    waiting = []
    for (const done of ready) done()
  }
  const follow = () => {
    const now = camera()
    for (const pane of pictures) pane.follow(now, idle())
    settle()
  }
  let reported = ''
  const report = (resting: boolean) => {
    const { center, resolution, rotation } = camera()
    // The resting flag is part of the comparison: coming to rest is reported even where the place
    // stayed the same, while a `moveend` after a resting frame at the same place stays silent.
    const place = String([center, resolution, rotation, slant, resting])
    if (place !== reported) reports.moved?.(resting)
    reported = place
  }
  map.on('postrender', () => {
    follow()
    report(idle())
  })
  map.on('moveend', () => {
    follow()
    report(true)
  })

  // Matches the panes to the stack that the document asks for now. It can be called at any time:
  // without a document it does nothing, and panes that still fit are kept with what they have
  // loaded.
  const arrange = () => {
    if (!shown) return
    const document = shown
    const layers = flatLayers(document.layers)
    const stack = stackOf(layers, document, options.clearTexts)
    const used = new Set<string>()
    let picture = 0
    stack.forEach((part, place) => {
      if ('pane' in part) {
        used.add(part.pane.layer.name)
        showTiles(part.pane, part.source, document, place)
        return
      }
      // The first picture of the stack takes the first pane, the second the next, and new panes
      // are made only when these run out.
      let pane = pictures[picture++]
      if (!pane) {
        pane = createPicturePane(data, pathOf, painter, settle)
        pictures.push(pane)
        map.addLayer(pane.layer)
      }
      // Tile and picture panes share one numbering, the place in the stack, so the order in which
      // layers were added to the map doesn't matter.
      pane.layer.setZIndex(place)
      pane.show({ ...part, hidden })
    })
    // `splice` both cuts the list and gives back what was left over: with three panes and two
    // pictures, the third is taken off the map and ended.
    for (const pane of pictures.splice(picture)) {
      map.removeLayer(pane.layer)
      pane.end()
    }
    for (const [name, pane] of tiles)
      if (!used.has(name)) {
        map.removeLayer(pane.layer)
        tiles.delete(name)
      }
    map.render()
  }

  const showTiles = (
    { layer, opacity, limits }: FlatLayer,
    source: TileSource,
    document: MapDocument,
    place: number,
  ) => {
    let pane = tiles.get(layer.name)
    // The same layer may now point to another address. Its pane is bound to the old source, so it
    // is replaced rather than updated.
    if (pane && pane.source.address !== source.address) {
      map.removeLayer(pane.layer)
      pane = undefined
    }
    if (!pane) {
      pane = { ...createTilePane(source, settle), source }
      tiles.set(layer.name, pane)
      map.addLayer(pane.layer)
    }
    const { clip, colorMode } = document.settings
    pane.layer.setZIndex(place)
    pane.layer.setOpacity(opacity)
    pane.layer.setExtent(clip ? [clip.left, clip.bottom, clip.right, clip.top] : undefined)
    // A layer has to keep the limits of everything it lies in, so the narrowest range counts. Zero
    // as the first limit means none: [50000, 0] and [0, 1000] give a greatest of 50000 and a least
    // of 1000.
    const greatest = Math.min(...limits.map(([limit]) => limit || Number.POSITIVE_INFINITY))
    const least = Math.max(0, ...limits.map(([, limit]) => limit))
    // OpenLayers excludes the maximum resolution itself but includes the minimum. The tiny factor
    // keeps the layer visible at exactly its greatest scale.
    pane.layer.setMaxResolution(
      greatest < Infinity ? resolutionAt(greatest * 1.000001, document.crs) : Infinity,
    )
    pane.layer.setMinResolution(resolutionAt(least, document.crs))
    pane.color(colorMode)
  }

  const lieBack = (degrees: number) => {
    const next = Math.max(0, Math.min(greatestSlant, degrees))
    if (next === slant) return
    // True only when passing between flat and slanted. From 10 to 20 degrees just the transform
    // changes, as the stage already has its larger size.
    const resized = !next !== !slant
    slant = next
    const { height } = size()
    stage.style.transform = lensStyle(slant, height)
    if (!resized) return report(false)
    // The stage grows evenly on all sides, in percent of the host: a `stageSize.width` of 3 would
    // give 100% more on the left and on the right.
    const [across, up] = slant ? [(stageSize.width - 1) * 50, (stageSize.height - 1) * 50] : [0, 0]
    stage.style.inset = `${-up}% ${-across}%`
    // OpenLayers keeps the size it last measured, so it has to measure again before drawing. The
    // synchronous frame also reports the movement, through `postrender`.
    map.updateSize()
    map.renderSync()
  }

  /** Moves the map so that what lay under `from` lies under `to`, nearer by `zoom` and turned by `turn`. */
  const carry = (from: ScreenPoint, to: ScreenPoint, zoom = 1, turn = 0) => {
    const view = map.getView()
    const before = camera()
    const held = onMap(from, before)
    // The view's own limits may allow less zoom than wanted. The rest is reckoned with the
    // resolution really reached, or the held place would slip from under the finger.
    const resolution = view.getConstrainedResolution(before.resolution / zoom) ?? before.resolution
    const next = { ...before, resolution, rotation: before.rotation + turn }
    // What would lie under `to` if only resolution and rotation changed; the centre then moves by
    // the difference. At resolution 10, unturned and flat, a drag of 5 to the right from the
    // centre at x = 0 holds 0 and finds 50, so the centre goes to -50.
    const under = onMap(to, next)
    // A slanted map may have no place under a point. One such coordinate spoils the sum, and the
    // view is left as it was.
    if (!Number.isFinite(held[0] + under[0])) return
    view.setRotation(next.rotation)
    view.setResolution(resolution)
    view.setCenter([before.center[0] + held[0] - under[0], before.center[1] + held[1] - under[1]])
  }

  /** The allowed scale nearest to the wanted one, when the map keeps to a list of them. */
  const allowedScale = (scale: number): number => {
    const { visibleScalesEnabled, visibleScales } = shown!.settings
    if (!visibleScalesEnabled || !visibleScales.length) return scale
    // Scales are compared by ratio, not by difference. For 22000, of 10000 and 40000 the latter
    // wins: it is 1.8 times away, the former 2.2 times. On a tie the earlier in the list stays.
    const away = (each: number) => Math.abs(Math.log(each / scale))
    return visibleScales.reduce((best, each) => (away(each) < away(best) ? each : best))
  }
  const zoomTo = (scale: number, anchor?: ScreenPoint) => {
    const resolution = resolutionAt(allowedScale(scale), shown!.crs)
    // Gestures end by asking for the scale they already have. Without this they would start an
    // animation that leads nowhere.
    if (Math.abs(resolution / camera().resolution - 1) < 1e-9) return
    // The anchor is a place on the map that stays put on the screen while the resolution changes;
    // without one the centre stays.
    map.getView().animate({ resolution, duration: 250, ...(anchor && { anchor: onMap(anchor) }) })
  }

  const touchAt = (point: ScreenPoint, snaps = false): Touch => {
    // A finger's half width in map units: at resolution 2 it is 24. Tools thus catch things
    // equally well at each scale.
    const tolerance = finger * camera().resolution
    const at = onMap(point)
    // Snapping takes both the caller's wish and a tool that snaps. It works at once, with what
    // `snapping.prepare` was asked for beforehand.
    return { screen: point, map: snaps && tool?.snaps ? snapping.snapped(at, tolerance) : at, tolerance }
  }
  const tell = (kind: TouchKind, point: ScreenPoint) => reports.touched?.(kind, touchAt(point))
  const magnify = (point: ScreenPoint | null) =>
    magnifier.show(point && shown?.settings.magnifier ? { flat: flat(point), finger: point } : null)

  // Decay, least speed in pixels per millisecond, and the last milliseconds of the drag that
  // count.
  const kinetic = new Kinetic(-0.005, 0.05, 100)
  let dragged: ScreenPoint = { x: 0, y: 0 }
  // Settled at the start of a drag and kept to its end: either the tool has the drag or the map
  // does, never both.
  let toolDrags = false
  let turned = 0
  let wheelRest = 0
  // OpenLayers counts begun interactions. The checks keep the count at one at most; a second begin
  // without its own end would leave the view interacting, and `idle` would stay false.
  const begin = () => !map.getView().getInteracting() && map.getView().beginInteraction()
  const finish = () => map.getView().getInteracting() && map.getView().endInteraction()

  const fingers: FingerEvents = {
    began(point) {
      // A finger put down stops a map that is still gliding or zooming.
      map.getView().cancelAnimations()
      if (tool?.snaps) snapping.prepare(onMap(point), finger * camera().resolution)
      tell('began', point)
    },
    ended(point) {
      magnify(null)
      tell('ended', point)
    },
    async tap(point) {
      if (tool?.tap) {
        // The tool may be changed while snapping is prepared. The tap still goes to the one that
        // was active when it came.
        const active = tool
        if (active.snaps) await snapping.prepare(onMap(point), finger * camera().resolution)
        active.tap?.(touchAt(point, true))
      }
      tell('tap', point)
    },
    doubleTap(point) {
      tell('doubleTap', point)
      // Half the scale number is twice as near: 20000 becomes 10000. A tool that takes taps needs
      // quick ones in a row, so the map then stays.
      if (shown && !tool?.tap) zoomTo(scaleAt(camera().resolution, shown.crs) / 2, point)
    },
    longPress(point) {
      tool?.longPress?.(touchAt(point, true))
      tell('longPress', point)
    },
    dragStart(point) {
      dragged = point
      // A tool claims the drag by returning true. Otherwise, and without a tool, the finger pans
      // the map.
      toolDrags = tool?.dragStart?.(touchAt(point, true)) ?? false
      if (toolDrags) return
      begin()
      kinetic.begin()
      kinetic.update(point.x, point.y)
    },
    drag(point) {
      if (toolDrags) {
        tool?.drag?.(touchAt(point, true))
        // What the tool has changed is drawn at once, before the magnifier is shown at the new
        // point.
        map.renderSync()
        return magnify(point)
      }
      kinetic.update(point.x, point.y)
      // Moves by the step since the last event, not from where the drag began, so `dragged` has to
      // follow afterwards.
      carry(dragged, point)
      dragged = point
      tell('scroll', point)
    },
    dragEnd(point, cut) {
      if (toolDrags) {
        toolDrags = false
        magnify(null)
        return tool?.dragEnd?.(touchAt(point, true))
      }
      finish()
      // A drag that was cut short or ended too slowly doesn't glide.
      if (cut || !kinetic.end()) return
      const far = kinetic.getDistance()
      const angle = kinetic.getAngle()
      const { width, height } = size()
      // The map glides on with the finger, so the centre goes the other way. In a host 400 wide, a
      // glide of 100 to the right makes the place at x = 100 the new centre.
      const goal = onMap({ x: width / 2 - far * Math.cos(angle), y: height / 2 - far * Math.sin(angle) })
      if (Number.isFinite(goal[0] + goal[1]))
        map.getView().animate({ center: goal, duration: 500, easing: easeOut })
    },
    pinch({ from, to, spread, turn }) {
      begin()
      // Turns add up with their sign, so trembling cancels out. Past ten degrees each further step
      // turns the map, but what came before isn't made up for: of three steps of 4 degrees only
      // the third counts.
      turned += turn
      const turns = options.turn && Math.abs(turned) > turnThreshold
      carry(from, to, spread, turns ? turn : 0)
    },
    tilts: () => options.slant,
    tilt(up) {
      // Four units of finger movement make one degree; `lieBack` keeps the sum within its range.
      lieBack(slant + up / 4)
    },
    pinchEnd() {
      turned = 0
      finish()
      // Brings the map to the nearest allowed scale if the document has a list of them.
      if (shown) zoomTo(scaleAt(camera().resolution, shown.crs))
    },
    wheel(point, steps) {
      begin()
      // Two steps double or halve: 2 gives a zoom of 0.5, -2 one of 2. With the same point as
      // start and goal, the place under the pointer stays.
      carry(point, point, 2 ** (-steps / 2))
      clearTimeout(wheelRest)
      // A wheel doesn't say when it stops. Each step starts the wait anew, and only a pause of 120
      // ms ends the interaction and settles the scale.
      wheelRest = window.setTimeout(() => {
        finish()
        if (shown) zoomTo(scaleAt(camera().resolution, shown.crs), point)
      }, 120)
    },
  }
  const unwatch = watchFingers(
    host,
    (event) => {
      const box = host.getBoundingClientRect()
      return { x: event.clientX - box.left, y: event.clientY - box.top }
    },
    fingers,
  )

  /** Takes over what another document says of the view; where the user went meanwhile stays. */
  const look = ({ crs, view }: MapDocument, last: MapDocument | null) => {
    // Another coordinate system needs a new OpenLayers view, as a view's projection is fixed. The
    // first document counts as one too, because there is no last definition to match.
    const anew = last?.crs.definition !== crs.definition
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
    // A new view already has its centre and resolution, so null skips these two. Rotation and
    // slant aren't given to it, and against null they count as changed and are set below.
    const before = anew ? null : last?.view
    if (before && String(before.center) !== String(view.center)) live.setCenter([...view.center])
    if (before && before.scale !== view.scale) live.setResolution(resolutionAt(view.scale, crs))
    if (before?.angle !== view.angle) live.setRotation((view.angle * Math.PI) / 180)
    if (before?.slant !== view.slant) lieBack(view.slant)
  }

  return {
    id: ++lastId,
    show(next) {
      const last = shown
      // Has to be set before `arrange`, which reads it. `last` keeps the former document for the
      // comparison in `look`.
      shown = next
      if (next) {
        host.style.backgroundColor = tonedGround(next.settings.background, next.settings.colorMode)
        look(next, last)
        return arrange()
      }
      for (const pane of [...pictures, ...tiles.values()]) map.removeLayer(pane.layer)
      for (const pane of pictures) pane.end()
      pictures = []
      tiles.clear()
      host.style.backgroundColor = ''
    },
    refresh(path, dataset) {
      // Only path and dataset together name one thing to forget; otherwise the panes forget
      // everything. Tiles are fetched anew only when no path is given.
      for (const pane of pictures) pane.forget(path && dataset ? { path, dataset } : undefined)
      if (!path) for (const pane of tiles.values()) pane.refresh()
    },
    setOverlay: overlay.set,
    hide(layer, ids) {
      // A copy, because panes were handed the former map and would otherwise see it change under
      // them. An empty list of ids shows the layer's objects again.
      const next = new Map(hidden)
      if (ids.length) next.set(layer, ids)
      else next.delete(layer)
      hidden = next
      arrange()
    },
    setTool(next) {
      tool = next
      magnify(null)
    },
    set(changes) {
      options = { ...options, ...changes }
      overlay.configure(changes)
      arrange()
    },
    size,
    bounds() {
      const { width, height } = size()
      if (!slant) return boundsOf(camera())
      // A slanted screen covers no rectangle of the map, so this is the box around its four
      // corners.
      const corners = [0, width].flatMap((x) => [0, height].map((y) => onMap({ x, y })))
      const xs = corners.map(([x]) => x)
      const ys = corners.map(([, y]) => y)
      return { left: Math.min(...xs), right: Math.max(...xs), bottom: Math.min(...ys), top: Math.max(...ys) }
    },
    center: () => camera().center,
    pixel: () => camera().resolution,
    scale: () => (shown ? scaleAt(camera().resolution, shown.crs) : 1),
    angle: () => (camera().rotation * 180) / Math.PI,
    slant: () => slant,
    toMap: (point) => onMap(point),
    toScreen: onScreen,
    moveTo({ center, scale, angle, slant: degrees }) {
      if (!shown) return
      // The slant changes at once, while centre, scale and angle glide there together.
      if (degrees !== undefined) lieBack(degrees)
      const view = map.getView()
      view.cancelAnimations()
      // What isn't given stays. An angle of 0 is a real wish and turns the map upright, whereas a
      // scale of 0 counts as not given.
      view.animate({
        ...(center && { center }),
        ...(scale && { resolution: resolutionAt(allowedScale(scale), shown.crs) }),
        ...(angle !== undefined && { rotation: (angle * Math.PI) / 180 }),
        duration: 300,
      })
    },
    fit({ left, bottom, right, top }) {
      const { width, height } = size()
      // The margin is 32, but at most an eighth of the host: 160 wide leaves 20 on each side, so
      // small maps keep most of their room.
      const room = Math.min(32, width / 8, height / 8)
      map
        .getView()
        .fit([left, bottom, right, top], { size: [width, height], padding: [room, room, room, room] })
    },
    drawn: () =>
      new Promise((resolve) => {
        // The view's own `postrender` listener was added first and has already settled by the time
        // the promise joins the list. The timer therefore asks once more, in case nothing is left
        // to load.
        map.render()
        map.once('postrender', () => {
          waiting.push(resolve)
          // Tiles are only asked for after a frame.
          setTimeout(settle)
        })
      }),
    end() {
      // Input and library news stop first, so that nothing reaches the panes while they are ended;
      // the painter they draw with stops after them.
      unwatch()
      unlearn()
      clearTimeout(wheelRest)
      for (const pane of pictures) pane.end()
      map.setTarget(undefined)
      map.dispose()
      stop()
      stage.remove()
    },
  }
}

/**
 * Used for snapping and for pictures alike, so that points snap to where the objects are drawn.
 */
const systemsOf = ({ crs, settings }: MapDocument) => ({
  crs,
  projects: settings.dynamicProjection,
  transformation: settings.transformation,
})

/**
 * `overlap` is left out because it also depends on an option of the view; `stackOf` adds it.
 */
const lookOf = ({ settings }: MapDocument): Omit<Look, 'overlap'> => ({
  tone: { mode: settings.colorMode, fixed: settings.fixedColors },
  fixedMarkers: settings.fixedMarkerAngle,
  fixedTexts: settings.fixedTextAngle,
  readable: settings.fixedTextOrientation,
  clip: settings.clip,
})

type Part = Omit<PaneContent, 'hidden'> | { pane: FlatLayer; source: TileSource }

/**
 * The map from the bottom to the top: online maps by themselves, all neighbouring data in one picture. Below the
 * lowest online map lies the packaged map of the world, for wherever its tiles can't be had.
 */
function stackOf(layers: FlatLayer[], document: MapDocument, clearTexts: boolean): Part[] {
  const common = {
    ...systemsOf(document),
    look: { ...lookOf(document), overlap: document.settings.overlap || !clearTexts },
    antialias: document.settings.antialias,
  }
  const parts: Part[] = []
  let open: PaneLayer[] = []
  // Ends the current run of data as one picture. The list is replaced, not emptied, since the part
  // just pushed holds on to it. Two data layers, a tile layer and one more data layer give three
  // parts: picture, tiles, picture.
  const close = () => {
    if (open.length) parts.push({ ...common, layers: open })
    open = []
  }
  let grounded = false
  for (const each of layers) {
    const { layer } = each
    if (layer.kind !== 'tiles') {
      open.push({ ...each, layer })
      continue
    }
    // The world joins the run that is still open, above the data below it and right under the
    // tiles. It takes on the opacity of the tile layer but not its limits.
    if (!grounded) open.push({ layer: worldLayer(), opacity: each.opacity, limits: [] })
    grounded = true
    close()
    const source = sourceOf(layer, document)
    // A layer whose datasource is missing adds no tiles, yet it still parts the pictures.
    if (source) parts.push({ pane: each, source })
  }
  close()
  return parts
}

function sourceOf(layer: TileLayer, { datasources }: MapDocument): TileSource | null {
  const link = datasources.find(({ alias }) => alias === layer.alias)
  return link ? tileSource(link, layer.dataset) : null
}

let world: PaneLayer['layer'] | undefined

function worldLayer(): PaneLayer['layer'] {
  const language = document.documentElement.lang || navigator.language
  // The same object is given out until the page's language changes, so repeated calls don't look
  // like a new layer.
  if (world?.kind !== 'world' || world.language !== language) {
    const folder = new URL(`${import.meta.env.BASE_URL}world`, location.href).href
    world = { kind: 'world', name: 'world', folder, language }
  }
  return world
}
