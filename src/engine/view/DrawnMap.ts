/*
 * Joins the parts of a map on the screen: the stage with its camera, the stack of data layers,
 * overlays, callouts, snapping and input by fingers and keys. Changes from outside are kept in a
 * few variables and go to the layer stack through `arrange`; every frame and every end of a motion
 * goes through `follow`, which hands the camera on, reports it and releases those who wait for a
 * finished drawing. The parts read the variables through functions, so they see the present
 * document, tool and options. `end` must be called to stop the painter and the listeners.
 */
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import type { MapDocument } from '../document/types'
import { onLibraries } from '../symbols/symbolSet'
import { createCallouts } from './callouts'
import type { Camera } from './camera'
import { watchFingers } from './fingers'
import { flatLayers, seenAt } from './flatLayers'
import { createLayerStack, lookOf } from './layerStack'
import { createMagnifier } from './magnifier'
import { createOverlayPane } from './overlayPane'
import { startPainter } from './paint/startPainter'
import { tonedGround } from './paint/tone'
import { ownPosition } from './positionMark'
import { leastResolution, scaleAt } from './projection'
import { createSnapping } from './snapping'
import { createStage, scaleOf } from './stage'
import { createTouching } from './touching'
import type { DrawnMap, MapReports, Margins, TouchTool } from './types'
import { watchKeys } from './watchKeys'

let lastId = 0

/** Puts a map into the element, which it fills. `pathOf` gives a datasource's file by its alias. */
export function createDrawnMap(
  host: HTMLElement,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
  reports: MapReports = {},
): DrawnMap & { end(): void } {
  let document: MapDocument | null = null
  let tool: TouchTool | null = null
  let options = { turn: false, slant: false, clearTexts: true, magnifier: false }
  let hidden: ReadonlyMap<string, number[]> = new Map()
  let waiting: (() => void)[] = []
  // Whether the map goes along with a position; `follow` with `anew` switches it on, and moving
  // the map by hand or to another centre switches it off.
  let isFollowing = false
  let isTouched = false

  const { painter, stop } = startPainter()
  // The callback names `callouts` and `report`, which get their values further down, so it can't
  // run before this function has passed them.
  const stage = createStage(host, () => {
    callouts.follow()
    report(false)
  })
  const { map } = stage
  // The camera that the layer stack was last offered, as JSON, so that `settle` can compare it by
  // value.
  let followed = ''
  // Releases those who wait for the drawing once the stage rests, the layers have nothing left to
  // do and the last camera has been followed. It is called after each step that may have been the
  // last, and does nothing until all three hold.
  const settle = () => {
    if (!waiting.length || !stage.idle() || stack.busy) return
    // The last step of a motion comes with the next frame.
    if (followed !== JSON.stringify(stage.camera())) return
    // The list is emptied first, so that a callback which asks for another drawing waits for the
    // next round.
    const ready = waiting
    waiting = []
    for (const done of ready) done()
  }
  const stack = createLayerStack(map, data, pathOf, painter, settle)
  /** What the panes have been given: no camera that looks at another document is for them. */
  let arranged: MapDocument | null = null
  /** A collapsed map has nothing to paint on. */
  const lookingAt = (camera: Camera) => (camera.width && camera.height ? camera : null)
  // Gives the layers the whole present state. `arranged` has to be set before `follow`, which
  // otherwise would hold the camera back.
  const arrange = () => {
    arranged = document
    stack.show(document, lookingAt(stage.camera()), hidden, options.clearTexts)
    // Data are asked for at once, not after the next frame.
    follow()
  }
  // Symbols may arrive after the map was painted, so the painter learns them first and then
  // everything is painted again.
  const unlearn = onLibraries((libraries) => {
    painter.learn(libraries)
    stack.repaint()
  })
  const overlay = createOverlayPane(() => document?.crs, 1)
  // It changes every second, and nothing else has to be painted for it.
  const position = createOverlayPane(() => document?.crs, 0)
  for (const { layer } of [position, overlay]) map.addLayer(layer)
  const callouts = createCallouts(host, stage, () => document?.crs)
  const magnifier = createMagnifier(host, stage.element, () => host.style.backgroundColor || '#FFFFFF')

  const scale = () => (document ? scaleOf(stage, document) : 1)
  const snapping = createSnapping(
    data,
    () =>
      flatLayers(document?.layers ?? []).flatMap((each) => {
        // Snapping looks for what can be seen: layers out of their scale, and those whose
        // datasource has no file, are left out, and hidden objects are passed along to be skipped.
        const { layer } = each
        if (layer.kind !== 'vector' || !layer.snapable || !seenAt(each, scale())) return []
        const path = pathOf(layer.alias)
        return path ? [{ layer, path, hidden: hidden.get(layer.name) ?? [] }] : []
      }),
    () => layerSystem(document!),
  )

  let reported = ''
  // Tells of a place once, though frames come without any motion. `resting` is part of what is
  // compared, so the end of a motion is reported even where the place stays the same.
  const report = (resting: boolean) => {
    const { center, resolution, rotation } = stage.camera()
    const place = String([center, resolution, rotation, stage.slant(), resting])
    if (place !== reported) reports.moved?.(resting)
    reported = place
  }
  let credited = ''
  // Layers may name the same provider, who is then credited once; the report goes out only when
  // the line has changed.
  const creditProviders = () => {
    const credit = [...new Set(stack.credits(map.getView()))].join(' | ')
    if (credit !== credited) reports.credited?.(credit)
    credited = credit
  }
  const follow = () => {
    const camera = stage.camera()
    followed = JSON.stringify(camera)
    // While a new document is being put on the stage, `document` is already the new one and
    // `arranged` still the old: its camera has to wait for `arrange`.
    if (document && document === arranged && lookingAt(camera)) stack.follow(camera, stage.idle())
    callouts.follow()
    settle()
    report(stage.idle())
    creditProviders()
  }
  // Frames alone wouldn't tell that a motion is over, so its end is followed as well.
  map.on('postrender', follow)
  map.on('moveend', follow)

  // Null hides the glass, and so does any finger while the option is off.
  const magnify: Parameters<typeof createTouching>[0]['magnify'] = (finger) =>
    magnifier.show(finger && options.magnifier ? { flat: stage.flat(finger), finger } : null)
  const touching = createTouching({
    stage,
    snapping,
    tool: () => tool,
    pressCallout: callouts.press,
    options: () => options,
    magnify,
    scale,
    report(kind, touch) {
      // A finger that moves the map takes it away from the followed position, while other touches
      // only hold it for as long as they last.
      if (kind === 'scroll') isFollowing = false
      if (kind === 'began' || kind === 'ended') isTouched = kind === 'began'
      reports.touched?.(kind, touch)
    },
  })
  const unwatch = watchFingers(
    host,
    (event) => {
      const box = host.getBoundingClientRect()
      return { x: event.clientX - box.left, y: event.clientY - box.top }
    },
    touching,
  )

  // Only a new centre ends the following; a change of scale or angle alone goes on with it.
  const moveTo: DrawnMap['moveTo'] = (target) => {
    if (target.center) isFollowing = false
    return stage.moveTo(target)
  }
  // This `moveTo` has to come after the spread, or keys would use the stage's own, which doesn't
  // end the following.
  const unheed = watchKeys(host, {
    ...stage,
    moveTo,
    nudge(x, y) {
      isFollowing = false
      // An animation still running would go on setting the centre against the step.
      map.getView().cancelAnimations()
      stage.carry({ x, y }, { x: 0, y: 0 })
    },
    seeksPlace: () => tool?.tap !== undefined,
    // A tap by key goes the same way as one by finger. Without `ended`, `isTouched` would stay
    // true and the map would no longer follow.
    tap(point) {
      touching.began(point)
      touching.tap(point)
      touching.ended(point)
    },
    pointed: (place, isTapped) => reports.pointed?.(place, isTapped),
  })

  return {
    id: ++lastId,
    show(next) {
      // The stage gets both documents, so the last one is kept before it is replaced.
      const last = document
      document = next
      // A map that closes leaves its ground until the screen has gone.
      if (next) {
        host.style.backgroundColor = tonedGround(next.settings.background, next.settings.colorMode)
        stage.look(next, last)
      }
      arrange()
    },
    refresh: (path, dataset) => stack.refresh(path && dataset ? { path, dataset } : undefined),
    // The own position has a pane to itself; all other names share the second one. A look is
    // passed only for items that stand in for objects of the document.
    setOverlay: (name, items, standsIn) =>
      (name === ownPosition ? position : overlay).set(
        name,
        items,
        standsIn && document ? lookOf(document, options.clearTexts) : undefined,
      ),
    setCallouts: callouts.set,
    // Replaces the hidden ids of a layer, and an empty list shows all again. The map is copied,
    // never changed, so whoever holds the earlier one still has it as it was.
    hide(layer, ids) {
      const next = new Map(hidden)
      if (ids.length) next.set(layer, ids)
      else next.delete(layer)
      hidden = next
      arrange()
    },
    setTool(next) {
      tool = next
      // The glass may still show for the tool before.
      magnify(null)
    },
    set(changes) {
      options = { ...options, ...changes }
      for (const pane of [position, overlay]) pane.configure(changes)
      arrange()
    },
    size: stage.size,
    bounds: stage.bounds,
    center: () => stage.camera().center,
    pixel: () => stage.camera().resolution,
    scale,
    // Where the stage is heading; what it has no aim for is left out, and a scale can't be told
    // without a document.
    goal() {
      const { center, resolution } = stage.goal()
      return {
        ...(center && { center }),
        ...(resolution && document && { scale: scaleAt(resolution, document.crs) }),
      }
    },
    angle: () => (stage.camera().rotation * 180) / Math.PI,
    slant: stage.slant,
    toMap: stage.toMap,
    toScreen: stage.toScreen,
    hitsAt: stack.hitsAt,
    moveTo,
    follow(place, anew = false) {
      // Null ends the following, `anew` begins it, and a plain new place only carries on what is
      // already under way.
      isFollowing = place !== null && (anew || isFollowing)
      // Nothing slips away under a finger that draws.
      if (!isFollowing || !place || isTouched) return
      // On a screen of 400 by 800 the position may stray less than 50 pixels from the middle
      // before the map moves; `anew` centres it at once.
      const { width, height } = stage.size()
      const { x, y } = stage.toScreen(place)
      // A map that went along with every breath of the receiver would never be still.
      const isNear = Math.hypot(x - width / 2, y - height / 2) < Math.min(width, height) / 8
      if (anew || !isNear) stage.moveTo({ center: place })
    },
    // Shows a box as large as the uncovered part of the screen allows. What covers the map is
    // given by the caller, else asked of the host, else taken as nothing.
    fit({ left, bottom, right, top }, given) {
      isFollowing = false
      const { width, height } = stage.size()
      const beside = Math.min(24, width / 8, height / 8)
      const covered: Margins = given ?? reports.covered?.() ?? { top: 0, right: 0, bottom: 0 }
      // However much is covered, something of the map is left to look at.
      const margin = (side: number, size: number) => Math.min(side + beside, size / 3)
      // In the order top, right, bottom, left. On 400 by 800 with 300 covered below, 324 would be
      // wanted there, but a third of the height, about 267, is the limit.
      const padding = [
        margin(covered.top, height),
        margin(covered.right, width),
        margin(covered.bottom, height),
        // What lies there can take half of a wide screen.
        Math.min((covered.left ?? 0) + beside, width * 0.6),
      ]
      // Without a lower limit, a box around a single point would be fitted as close as the view
      // can go.
      const minResolution = document ? leastResolution({ left, bottom, right, top }, document.crs) : undefined
      map.getView().fit([left, bottom, right, top], { size: [width, height], padding, minResolution })
    },
    drawn: () =>
      new Promise((resolve) => {
        // A frame has to be painted after the call, so that changes just made are in it. `settle`
        // comes after that frame's handlers have run, for a still map may send no further event
        // that would call it.
        map.once('postrender', () => {
          waiting.push(resolve)
          setTimeout(settle)
        })
        // A map at rest paints no frame by itself.
        map.render()
      }),
    // Input and symbol news stop first, so that nothing reaches the parts while they are taken
    // down; the layers let go of their document before the stage and the painter end.
    end() {
      unwatch()
      unheed()
      unlearn()
      stack.show(null, null, hidden, true)
      callouts.end()
      stage.end()
      stop()
    },
  }
}
