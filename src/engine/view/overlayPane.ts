import Layer from 'ol/layer/Layer'
import type { ViewBlock } from '../data/types'
import type { Style } from '../document/style'
import { seenFrom, worldWidth } from '../geometry/aroundEarth'
import type { CoordinateSystem } from '../geometry/types'
import { drawText } from '../symbols/drawText'
import { perMillimetre } from '../symbols/paths'
import { pinSymbol } from '../symbols/pin'
import { blockOf } from './blockOf'
import type { Camera } from './camera'
import type { Look } from './paint/picture'
import { merged, project, VectorPainting } from './paint/VectorPainting'
import type { OverlayItem, ViewOptions } from './types'

/** Drafts, handles and highlights: painted anew with every frame, so that they follow a finger at once. */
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

export function createOverlayPane(crs: () => CoordinateSystem | undefined): OverlayPane {
  const canvas = document.createElement('canvas')
  Object.assign(canvas.style, { position: 'absolute', left: '0', top: '0', pointerEvents: 'none' })
  const groups = new Map<string, Group>()
  let usual = plain
  let handle = { color: plain.marker.color ?? '#1E6FFF', size: 1.6 }
  let blank = true

  const draw = (camera: Camera) => {
    const system = crs()
    // The last frames of a map that has closed find nothing to lie on.
    if (!system || (!groups.size && blank)) return
    const ratio = Math.min(window.devicePixelRatio || 1, 2)
    canvas.width = Math.round(camera.width * ratio)
    canvas.height = Math.round(camera.height * ratio)
    canvas.style.width = `${camera.width}px`
    canvas.style.height = `${camera.height}px`
    blank = !groups.size
    const context = canvas.getContext('2d')!
    context.scale(ratio, ratio)
    const world = worldWidth(system)
    for (const group of groups.values()) {
      const { items, look } = group
      const block = blockSeen(group, camera, world)
      new VectorPainting(
        { picture: { camera, crs: system, ratio, look }, style: usual, hidden: new Set() },
        block,
      ).draw(context)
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
  layer.setZIndex(1e6)

  return {
    layer,
    set(name, items, look = draftLook) {
      if (items.length) groups.set(name, { items, look })
      else groups.delete(name)
      layer.changed()
    },
    configure({ overlays = layer.getVisible(), draft, handle: disc = handle }) {
      layer.setVisible(overlays)
      if (draft) usual = merged(plain, draft)
      handle = disc
      layer.changed()
    },
  }
}

interface Group {
  items: readonly OverlayItem[]
  look: Look
  /** As they lie for who looks at the map around `middle`. */
  seen?: { middle: number; block: ViewBlock }
}

/** Made anew only when the map has gone a sixteenth of the way around the earth. */
function blockSeen(group: Group, { center: [x] }: Camera, world: number): ViewBlock {
  const middle = world === Infinity ? 0 : (Math.round((16 * x) / world) * world) / 16
  if (group.seen?.middle !== middle) {
    const items = group.items.map((item) => ({ ...item, geometry: seenFrom(item.geometry, middle, world) }))
    group.seen = { middle, block: blockOf(items) }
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
