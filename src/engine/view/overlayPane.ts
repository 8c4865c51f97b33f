import Layer from 'ol/layer/Layer'
import type { ViewBlock } from '../data/types'
import type { Style } from '../document/style'
import { seenFrom, worldWidth } from '../geometry/aroundEarth'
import type { CoordinateSystem } from '../geometry/types'
import { drawText } from '../symbols/drawText'
import { perMillimetre } from '../symbols/paths'
import { pinSymbol } from '../symbols/pin'
import { blockOf } from './blockOf'
import { type Camera, toMap } from './camera'
import { changedPart, type Part } from './changedPart'
import { type GivenItems, itemsIn } from './itemsIn'
import type { Look } from './paint/picture'
import { merged, project, VectorPainting } from './paint/VectorPainting'
import type { OverlayItem, ViewOptions } from './types'

/**
 * Drafts, handles and highlights. They follow a finger at once; while the map stands still, only the part is painted anew in
 * which something has changed.
 */
export interface OverlayPane {
  readonly layer: Layer
  /** `look` is that of the map, for what is to look as if it lay on it. */
  set(name: string, items: readonly OverlayItem[], look?: Look): void
  configure(options: Partial<Pick<ViewOptions, 'overlays' | 'draft' | 'handle'>>): void
}

const draftLook: Look = {
  tone: { mode: 0, fixed: {} },
  overlap: true,
  fixedMarkers: true,
  fixedTexts: true,
  readable: true,
  clip: null,
}

/** How an overlay looks where its items say nothing. */
const plain: Style = {
  marker: { symbol: 0, size: 4, color: '#1E6FFF', angle: 0, opacity: 1 },
  line: { symbol: 0, width: 0.8, color: '#1E6FFF', opacity: 1 },
  fill: { symbol: 0, color: '#1E6FFF', back: null, opacity: 0.2 },
  text: {
    font: 'sans-serif',
    size: 3.8,
    color: '#0B2A5B',
    angle: 0,
    bold: true,
    italic: false,
    underline: false,
    strikeout: false,
    shadow: false,
    outline: true,
  },
}

/** Greater `level`s lie above. */
export function createOverlayPane(crs: () => CoordinateSystem | undefined, level: number): OverlayPane {
  const canvas = document.createElement('canvas')
  Object.assign(canvas.style, {
    ...{ position: 'absolute', left: '0', top: '0', pointerEvents: 'none' },
    transformOrigin: 'top left',
  })
  const groups = new Map<string, Group>()
  let usual = plain
  let handle = { color: plain.marker.color ?? '#1E6FFF', size: 1.6 }
  /** What the canvas shows by now. */
  let shown: { camera: Camera; crs: CoordinateSystem; ratio: number; groups: Map<string, Group> } | undefined
  /** Which part of the view the canvas covers: a few marks need no large one, which each change would cost. */
  let frame = nothing
  let highest = 0

  const draw = (camera: Camera) => {
    const system = crs()
    // The last frames of a map that has closed find nothing to lie on.
    if (!system) return
    const ratio = Math.min(window.devicePixelRatio || 1, 2)
    const isSame = shown?.crs === system && shown.ratio === ratio && isSameLook(shown.camera, camera)
    const isBlank = !groups.size && !shown?.groups.size
    const part = isSame ? changed(shown!.groups, camera, system) : wholeOf(camera)
    // Steps too small to be seen add up: they are told from what was painted last.
    if (!part) return
    shown = { camera, crs: system, ratio, groups: new Map(groups) }
    if (isBlank) {
      frame = nothing
      return
    }
    const isCovered = isSame && isInside(part, frame)
    if (!isCovered) frame = cover(camera, system, ratio)
    if (frame[0] < frame[2]) paint(camera, system, ratio, isCovered ? part : frame)
  }

  /** Lays the canvas over all that is to be drawn, on whole pixels. */
  const cover = (camera: Camera, system: CoordinateSystem, ratio: number): Part => {
    const part = changed(new Map(), camera, system) ?? nothing
    const isLarge = (part[2] - part[0]) * (part[3] - part[1]) > (camera.width * camera.height) / 8
    const [left, top, right, bottom] = onPixels(isLarge ? wholeOf(camera) : part, ratio)
    const [width, height] = [Math.round((right - left) * ratio), Math.round((bottom - top) * ratio)]
    if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height })
    Object.assign(canvas.style, {
      width: `${right - left}px`,
      height: `${bottom - top}px`,
      transform: `translate(${left}px, ${top}px)`,
    })
    return [left, top, right, bottom]
  }

  /** Which part of the canvas is out of date. */
  const changed = (before: Map<string, Group>, camera: Camera, system: CoordinateSystem): Part | null => {
    const show = (group?: Group) => group && { items: group.items, block: blockSeen(group, camera, system) }
    let all: Part | null = null
    for (const name of new Set([...before.keys(), ...groups.keys()])) {
      const [old, now] = [before.get(name), groups.get(name)]
      if (old === now) continue
      const isMoved = old?.level !== now?.level || old?.look !== now?.look
      const parts = isMoved
        ? [changedPart(show(old), undefined, usual, camera), changedPart(undefined, show(now), usual, camera)]
        : [changedPart(show(old), show(now), usual, camera)]
      for (const part of parts) all = all && part ? around(all, part) : (part ?? all)
    }
    return all
  }

  const paint = (camera: Camera, system: CoordinateSystem, ratio: number, part: Part) => {
    const [left, top, right, bottom] = onPixels(part, ratio)
    const middle = toMap(camera, { x: (left + right) / 2, y: (top + bottom) / 2 })
    const cut = { ...camera, center: middle, width: right - left, height: bottom - top }
    const context = canvas.getContext('2d')!
    context.setTransform(ratio, 0, 0, ratio, -frame[0] * ratio, -frame[1] * ratio)
    context.clearRect(left, top, cut.width, cut.height)
    context.save()
    context.beginPath()
    context.rect(left, top, cut.width, cut.height)
    context.clip()
    for (const group of groups.values()) {
      const { items, look } = group
      const block = blockSeen(group, camera, system)
      context.save()
      context.translate(left, top)
      new VectorPainting(
        { picture: { camera: cut, crs: system, ratio, look }, style: usual, hidden: new Set() },
        block,
      ).draw(context)
      context.restore()
      const points = project(camera, block.coordinates)
      items.forEach((item, place) => {
        const from = block.parts[block.objects[place]]
        const to = block.parts[block.objects[place + 1]]
        if (item.handles)
          for (const n of apart(points, from, to, camera))
            drawHandle(context, points[2 * n], points[2 * n + 1], handle)
        if (item.arrow) {
          const [x, y, toX, toY] = points.subarray(2 * from)
          drawArrow(context, x, y, Math.atan2(toY - y, toX - x), merged(usual, item.style).line.color)
        }
        if (!item.text || block.texts?.[place]) return
        const { text, marker } = merged(usual, item.style)
        const [x, y] = middleOf(points, from, to)
        if (block.shapes[place] === 0) {
          const size = marker.size * perMillimetre
          // A pin stands on its place, other markers have it in their middle.
          const top = y - (marker.symbol === pinSymbol ? size : size / 2)
          drawText(context, item.text, text, x, top - 2, 0, 'above')
        } else drawText(context, item.text, text, x, y, 0, 'middle')
      })
    }
    context.restore()
  }

  /** Draws a change with the next frame. The map itself need not move a hand for it. */
  const follow = () => {
    if (!shown) layer.changed()
    else
      requestAnimationFrame(() => {
        if (shown && layer.getVisible()) draw(shown.camera)
      })
  }

  const layer = new Layer({
    render: (frame) => {
      if (frame) {
        const [width, height] = frame.size
        const { center, resolution, rotation } = frame.viewState
        draw({ center, resolution, rotation, width, height })
      }
      return canvas
    },
  })
  layer.setZIndex(1e6 + level)

  return {
    layer,
    set(name, items, look = draftLook) {
      const level = groups.get(name)?.level ?? ++highest
      if (items.length) groups.set(name, { items, crs: crs(), look, level })
      else if (!groups.delete(name)) return
      follow()
    },
    configure({ overlays = layer.getVisible(), draft, handle: disc = handle }) {
      layer.setVisible(overlays)
      if (draft) usual = merged(plain, draft)
      handle = disc
      // All of it is out of date.
      if (shown) shown.ratio = 0
      layer.changed()
    },
  }
}

interface Group extends GivenItems {
  look: Look
  /** Greater ones lie above. */
  level: number
  /** As they lie on a map of this system for who looks at it around `middle`. */
  seen?: { system: CoordinateSystem; middle: number; block: ViewBlock }
}

const nothing: Part = [0, 0, 0, 0]
const wholeOf = ({ width, height }: Camera): Part => [0, 0, width, height]

/** So that no seam is seen. */
const onPixels = ([left, top, right, bottom]: Part, ratio: number): Part => [
  Math.floor(left * ratio) / ratio,
  Math.floor(top * ratio) / ratio,
  Math.ceil(right * ratio) / ratio,
  Math.ceil(bottom * ratio) / ratio,
]

const isInside = (part: Part, other: Part): boolean =>
  part[0] >= other[0] && part[1] >= other[1] && part[2] <= other[2] && part[3] <= other[3]

const around = (one: Part, other: Part): Part => [
  Math.min(one[0], other[0]),
  Math.min(one[1], other[1]),
  Math.max(one[2], other[2]),
  Math.max(one[3], other[3]),
]

const isSameLook = (one: Camera, other: Camera): boolean =>
  one.resolution === other.resolution &&
  one.rotation === other.rotation &&
  one.width === other.width &&
  one.height === other.height &&
  String(one.center) === String(other.center)

/** Made anew only when the map has gone a sixteenth of the way around the earth, or got another system. */
function blockSeen(group: Group, { center: [x] }: Camera, system: CoordinateSystem): ViewBlock {
  const world = worldWidth(system)
  const middle = world === Infinity ? 0 : (Math.round((16 * x) / world) * world) / 16
  if (group.seen?.middle !== middle || group.seen.system !== system) {
    const items = itemsIn(system, group).map((item) => ({
      ...item,
      geometry: seenFrom(item.geometry, middle, world),
    }))
    group.seen = { system, middle, block: blockOf(items) }
  }
  return group.seen.block
}

/** Discs nearer to each other than a finger can tell would only hide the shape. */
const handleRoom = 16

/** Which vertices get a disc: those in view with room around them; nearer ones come when the map comes nearer. */
function apart(points: Float32Array, from: number, to: number, { width, height }: Camera): number[] {
  const shown: number[] = []
  for (let n = from; n < to; n++) {
    const [x, y] = [points[2 * n], points[2 * n + 1]]
    if (x < 0 || y < 0 || x > width || y > height) continue
    const last = shown.at(-1)
    if (last === undefined || Math.hypot(x - points[2 * last], y - points[2 * last + 1]) >= handleRoom)
      shown.push(n)
  }
  return shown
}

function drawHandle(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  { color, size }: ViewOptions['handle'],
): void {
  context.beginPath()
  context.arc(x, y, size * perMillimetre, 0, 2 * Math.PI)
  context.fillStyle = '#FFFFFF'
  context.fill()
  context.lineWidth = 2.5
  context.strokeStyle = color
  context.stroke()
}

/** Ahead and to the right of where it stands, in layout units. */
const arrowShape = [
  [20, 0],
  [-14, 13],
  [-6, 0],
  [-14, -13],
]

function drawArrow(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  direction: number,
  color: string | null,
): void {
  context.save()
  context.translate(x, y)
  context.rotate(direction)
  context.beginPath()
  for (const [ahead, right] of arrowShape) context.lineTo(ahead, right)
  context.closePath()
  context.lineJoin = 'round'
  context.lineWidth = 5
  context.strokeStyle = '#FFFFFF'
  context.stroke()
  context.fillStyle = color ?? '#000000'
  context.fill()
  context.restore()
}

function middleOf(points: Float32Array, from: number, to: number): [x: number, y: number] {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let n = from; n < to; n++) {
    left = Math.min(left, points[2 * n])
    right = Math.max(right, points[2 * n])
    top = Math.min(top, points[2 * n + 1])
    bottom = Math.max(bottom, points[2 * n + 1])
  }
  return [(left + right) / 2, (top + bottom) / 2]
}
