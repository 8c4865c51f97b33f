import type { ViewBlock } from '../../data/types'
import { GrainStamps } from './GrainStamps'
import { type GrainInk, groundTint, regionTint, type Tint, withBorder } from './grainInk'
import type { PixelSheet } from './PixelSheet'

/** Regions narrower than so many pixels are one colour with their border; so are all that an opaque border covers. */
const plain = 0.9
/** Where houses stand close together, the squares drawn for them reach into each other: so much wider they cover as much. */
const widened = 0.045

/** Draws regions that can hardly be told apart, by the hundred thousand. */
export class GrainPainting {
  readonly #sheet: PixelSheet
  readonly #block: ViewBlock
  /** Pixels in a map unit, along the axes of the picture. */
  readonly #scale: number
  readonly #points: Float32Array
  readonly #ratio: number
  readonly #tints = new Map<GrainInk, Map<number, Tint>>()
  #ink: GrainInk | undefined
  #known = new Map<number, Tint>()
  /** By what they are drawn with and by their width. */
  readonly #stamps = new Map<GrainInk, Map<number, GrainStamps>>()

  /** `points` are where the block's positions lie in the picture, in layout units, of which `resolution` map units make one. */
  constructor(sheet: PixelSheet, block: ViewBlock, points: Float32Array, resolution: number, ratio: number) {
    this.#sheet = sheet
    this.#block = block
    this.#points = points
    this.#ratio = ratio
    this.#scale = ratio / resolution
  }

  draw(i: number, ink: GrainInk): void {
    if (ink !== this.#ink) {
      this.#ink = ink
      this.#known = this.#tints.get(ink) ?? new Map()
      this.#tints.set(ink, this.#known)
    }
    const { objects, parts } = this.#block
    const [start, end] = [parts[objects[i]], parts[objects[i] + 1]]
    const width = this.#block.grains![2 * i] * this.#scale
    const told = this.#block.grains![2 * i + 1]
    if (told > 0) this.#drawEach(start, end, width, told * this.#scale ** 2)
    else this.#drawGround(start, width, -told)
  }

  /** Regions that have a position each, and so much ground. */
  #drawEach(start: number, end: number, width: number, ground: number): void {
    const points = this.#points
    const ratio = this.#ratio
    const taken = this.#isPlain(width) ? 0 : withBorder(width, this.#ink!.edge) ** 2 / ground
    const stamps = this.#stampsOf(width * (1 + widened * Math.min(1, taken)))
    for (let n = start; n < end; n++)
      stamps.stamp(this.#sheet, points[2 * n] * ratio, points[2 * n + 1] * ratio)
  }

  /** One region between two corners, or a number of them that lie there evenly. */
  #drawGround(start: number, width: number, number: number): void {
    const { coordinates } = this.#block
    const points = this.#points
    const at = 2 * start
    const x = ((points[at] + points[at + 2]) / 2) * this.#ratio
    const y = ((points[at + 1] + points[at + 3]) / 2) * this.#ratio
    const across = (coordinates[at + 2] - coordinates[at]) * this.#scale
    const up = (coordinates[at + 3] - coordinates[at + 1]) * this.#scale
    if (number > 0) this.#cover(x, y, across, up, this.#tint(width, number, across * up))
    else if (this.#isPlain(width)) this.#stampsOf(width).stamp(this.#sheet, x, y)
    else this.#frame(x, y, width, across, up)
  }

  #isPlain(width: number): boolean {
    const { lined, edge } = this.#ink!
    return width < plain || (lined === 1 && width < edge)
  }

  /** A box that covers as much as a square of this width. */
  #frame(x: number, y: number, width: number, across: number, up: number, sheet = this.#sheet): void {
    const size = width / Math.sqrt(across * up)
    const beyond = withBorder(width, this.#ink!.edge) - width
    sheet.frame(x, y, across * size, up * size, beyond, this.#ink!)
  }

  #cover(x: number, y: number, width: number, height: number, tint: Tint, sheet = this.#sheet): void {
    const across = (width + tint.beyond) / 2
    const up = (height + tint.beyond) / 2
    sheet.cover(x - across, y - up, x + across, y + up, tint)
  }

  #stampsOf(width: number): GrainStamps {
    const ink = this.#ink!
    const known = this.#stamps.get(ink) ?? new Map<number, GrainStamps>()
    this.#stamps.set(ink, known)
    const key = Math.round(64 * Math.log2(width))
    let stamps = known.get(key)
    if (!stamps) {
      const tint = regionTint(ink, width)
      const draw = this.#isPlain(width)
        ? (sheet: PixelSheet, x: number, y: number) => this.#cover(x, y, width, width, tint, sheet)
        : (sheet: PixelSheet, x: number, y: number) => this.#frame(x, y, width, width, width, sheet)
      stamps = new GrainStamps(width + tint.beyond, draw, tint.overlap)
      known.set(key, stamps)
    }
    return stamps
  }

  /** Widths, numbers and grounds that hardly differ share theirs. */
  #tint(width: number, number: number, ground: number): Tint {
    const wide = Math.round(8 * Math.log2(width)) + 128
    const many = Math.round(8 * Math.log2(number)) + 1
    const room = Math.round(8 * Math.log2(ground)) + 128
    const key = (room * 256 + wide) * 256 + many
    const known = this.#known.get(key)
    if (known) return known
    const tint = groundTint(this.#ink!, width, number, ground)
    this.#known.set(key, tint)
    return tint
  }
}
