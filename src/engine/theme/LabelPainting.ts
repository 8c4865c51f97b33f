import type { ViewBlock } from '../data/types'
import type { Color } from '../document/style'
import { drawText } from '../symbols/drawText'
import { type Context, perMillimetre } from '../symbols/paths'
import type { Hit, PaintingTerms } from '../view/paint/picture'
import { Room } from '../view/paint/Room'
import { toned } from '../view/paint/tone'
import { project, textTurn } from '../view/paint/VectorPainting'
import type { ScreenPoint } from '../view/types'
import { anchors, direction } from './anchors'
import { backForms } from './backForms'
import { type PlacedLabel, placeLabels } from './placeLabels'
import { TextWidths } from './TextWidths'
import type { Label, ThemeClass } from './types'
import { keepWithinView } from './withinView'
import { wordsOf } from './wordsOf'

/** What the labels of a layer looked like in the picture before. */
interface ShownLabels {
  resolution: number
  rotation: number
  /** On which side of its object each stood, by id. */
  sides: ReadonlyMap<number, number>
}

const shownBefore = new WeakMap<object, ShownLabels>()

/** Layout units around a point that a marker of the usual size takes. */
const clearance = 5

/** Words beside the objects of a layer. */
export class LabelPainting {
  readonly isWords = true
  readonly #terms: PaintingTerms
  readonly #block: ViewBlock
  readonly #label: Label
  readonly #colors: (place: number) => Color
  readonly #words: readonly string[]
  readonly #points: Float32Array
  #placed: PlacedLabel[] | null = null
  /** What the last picture shows, with the size of each before it is turned. */
  #drawn: { at: number; x: number; y: number; size: readonly [width: number, height: number] }[] = []

  /** An object without a colour has no label. */
  constructor(label: Label, block: ViewBlock, terms: PaintingTerms, colors: (place: number) => Color) {
    this.#terms = terms
    this.#block = block
    this.#label = label
    this.#colors = (at) => (terms.hidden.has(block.ids[at]) ? null : colors(at))
    this.#words = wordsOf(block.values[label.field])
    this.#points = project(terms.picture.camera, anchors(block))
  }

  placeTexts(context: Context, room: Room): void {
    const { ids, shapes } = this.#block
    const { resolution, rotation } = this.#terms.picture.camera
    const { widths, heights } = this.#settle(context)
    const marks = new Room(this.#terms.picture.camera)
    for (let at = 0; at < ids.length; at++) {
      const [x, y] = [this.#points[2 * at], this.#points[2 * at + 1]]
      if (shapes[at] === 0) marks.take([x - 1, y - 1, x + 1, y + 1])
    }
    // From farther away other objects are worth a name.
    const before = shownBefore.get(this.#terms.layer)
    const isNear = before && resolution <= before.resolution && rotation === before.rotation
    this.#placed = placeLabels(
      {
        ids,
        points: this.#points,
        widths,
        heights,
        sizes: extents(this.#block),
        clearance: shapes.map((shape) => (shape === 0 ? clearance : 0)),
      },
      { room, marks },
      isNear ? before.sides : undefined,
    )
    const sides = new Map(this.#placed.map(({ at, side }) => [ids[at], side]))
    shownBefore.set(this.#terms.layer, { resolution, rotation, sides })
  }

  draw(context: Context): void {
    const { style, back, backColor } = this.#label
    const { tone } = this.#terms.picture.look
    const sizeOf = this.#measure(context)
    const form = back === 'none' ? null : backForms[back]
    const ground = toned(backColor, 'fill', tone)
    this.#drawn = []
    for (const { at, x, y } of this.#placed ?? this.#all(context)) {
      const color = toned(this.#colors(at), 'mark', tone)
      if (!color || !this.#words[at]) continue
      const size = sizeOf(at)
      this.#drawn.push({ at, x, y, size })
      context.save()
      context.translate(x, y)
      context.rotate(this.#turn(at))
      if (form && ground) {
        const [width, height] = size
        context.beginPath()
        form.trace(context, width, height)
        context.fillStyle = ground
        context.fill()
        context.translate(0, form.low * height)
      }
      drawText(context, this.#words[at], { ...style, color, angle: 0 }, 0, 0, 0, 'middle')
      context.restore()
    }
  }

  hitsAt(point: ScreenPoint, reach: number): Hit[] {
    const hits: Hit[] = []
    for (const { at, x, y, size } of this.#drawn) {
      const turn = this.#turn(at)
      const [dx, dy] = [point.x - x, point.y - y]
      const across = Math.abs(dx * Math.cos(turn) + dy * Math.sin(turn))
      const down = Math.abs(dy * Math.cos(turn) - dx * Math.sin(turn))
      const beside = Math.hypot(Math.max(0, across - size[0] / 2), Math.max(0, down - size[1] / 2))
      if (beside <= reach) hits.push({ id: this.#block.ids[at], beside, fromMiddle: Math.hypot(dx, dy) })
    }
    return hits
  }

  /** Answers the upright boxes around the labels, which are on the screen now where that can be. */
  #settle(context: Context): { widths: Float32Array; heights: Float32Array } {
    const sizeOf = this.#measure(context)
    const widths = new Float32Array(this.#words.length)
    const heights = new Float32Array(this.#words.length)
    for (let at = 0; at < widths.length; at++) {
      if (!this.#words[at] || !this.#colors(at)) continue
      const [wide, high] = sizeOf(at)
      const turn = this.#turn(at)
      const [cos, sin] = [Math.abs(Math.cos(turn)), Math.abs(Math.sin(turn))]
      widths[at] = wide * cos + high * sin
      heights[at] = wide * sin + high * cos
    }
    keepWithinView(this.#points, widths, heights, this.#block, this.#terms.picture)
    return { widths, heights }
  }

  /** Where labels may cover each other, each stands where it belongs. */
  #all(context: Context): Pick<PlacedLabel, 'at' | 'x' | 'y'>[] {
    this.#settle(context)
    return this.#words.map((_, at) => ({ at, x: this.#points[2 * at], y: this.#points[2 * at + 1] }))
  }

  /** Radians clockwise. Names of lines run along them, from left to right. */
  #turn(at: number): number {
    const { angle } = this.#label.style
    const own = (angle * Math.PI) / 180
    if (this.#block.shapes[at] !== 1) return textTurn(this.#terms.picture, angle) - own
    const along = this.#terms.picture.camera.rotation - direction(this.#block, at)
    return Math.atan(Math.tan(along)) - own
  }

  /** Width and height of a label with all that lies behind its words. */
  #measure(context: Context): (at: number) => [width: number, height: number] {
    const { style, back } = this.#label
    const widths = new TextWidths(context, style)
    const size = style.size * perMillimetre
    const [across, up] = back === 'none' ? [1, 1] : backForms[back].reach
    return (at) => [(widths.of(this.#words[at]) + 0.6 * size) * across, 1.4 * size * up]
  }
}

/** The colours of classes, known by their places; what belongs to none has a colour of its own. */
export const classColors =
  (classes: Int16Array, items: readonly ThemeClass[], other: Color) =>
  (at: number): Color => {
    const item = items[classes[at]]
    return item ? (item.visible ? item.color : null) : other
  }

/** How large objects are on the ground; points are 0. */
function extents({ objects, parts, coordinates, shapes }: ViewBlock): Float64Array {
  const sizes = new Float64Array(shapes.length)
  for (let i = 0; i < shapes.length; i++) {
    if (shapes[i] === 0) continue
    let [left, bottom, right, top] = [Infinity, Infinity, -Infinity, -Infinity]
    for (let n = parts[objects[i]]; n < parts[objects[i + 1]]; n++) {
      left = Math.min(left, coordinates[2 * n])
      right = Math.max(right, coordinates[2 * n])
      bottom = Math.min(bottom, coordinates[2 * n + 1])
      top = Math.max(top, coordinates[2 * n + 1])
    }
    sizes[i] = Math.max(right - left, top - bottom)
  }
  return sizes
}
