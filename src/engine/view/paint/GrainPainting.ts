import type { ViewBlock } from '../../data/types'
import { type GrainInk, type Tint, tintOf, withBorder } from './grainInk'
import type { PixelSheet } from './PixelSheet'

/** Regions narrower than so many pixels are one colour with their border; so are all that an opaque border covers. */
const plain = 0.9
/** Pixels around a region that stands by itself. */
const alone = 4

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
    if (told > 0) this.#drawEach(start, end, width, Math.sqrt(told) * this.#scale)
    else this.#drawGround(start, width, -told)
  }

  /** Regions that have a position each, and so much room to all sides. */
  #drawEach(start: number, end: number, width: number, room: number): void {
    const points = this.#points
    const ratio = this.#ratio
    const tint = this.#isPlain(width) ? this.#tint(width, 1, room, room) : undefined
    for (let n = start; n < end; n++) {
      const [x, y] = [points[2 * n] * ratio, points[2 * n + 1] * ratio]
      if (tint) this.#cover(x, y, tint)
      else this.#frame(x, y, width, width, width)
    }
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
    if (number > 0) this.#cover(x, y, this.#tint(width, number, across, up))
    else if (this.#isPlain(width)) this.#cover(x, y, this.#tint(width, 1, alone, alone))
    else this.#frame(x, y, width, across, up)
  }

  #isPlain(width: number): boolean {
    const { lined, edge } = this.#ink!
    return width < plain || (lined === 1 && width < edge)
  }

  /** A box that covers as much as a square of this width. */
  #frame(x: number, y: number, width: number, across: number, up: number): void {
    const size = width / Math.sqrt(across * up)
    const beyond = withBorder(width, this.#ink!.edge) - width
    this.#sheet.frame(x, y, across * size, up * size, beyond, this.#ink!)
  }

  #cover(x: number, y: number, { across, up, color, alpha }: Tint): void {
    this.#sheet.cover(x - across / 2, y - up / 2, x + across / 2, y + up / 2, color, alpha)
  }

  /** Widths, numbers and grounds that hardly differ share theirs. */
  #tint(width: number, number: number, across: number, up: number): Tint {
    const wide = Math.round(8 * Math.log2(width)) + 128
    const many = number === 1 ? 0 : Math.round(8 * Math.log2(number)) + 1
    const ground = Math.round(16 * Math.log2(across)) + 128
    const key = (ground * 256 + wide) * 256 + many
    const known = this.#known.get(key)
    if (known) return known
    const tint = tintOf(this.#ink!, { width, number, across, up })
    this.#known.set(key, tint)
    return tint
  }
}
