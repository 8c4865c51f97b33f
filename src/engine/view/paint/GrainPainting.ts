import type { ViewBlock } from '../../data/types'
import { type GrainInk, groundTint, overlapOf, regionTint, type Tint, withBorder } from './grainInk'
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
    const tint = this.#isPlain(width) ? this.#tint(width) : undefined
    const { edge } = this.#ink!
    const size = width * (1 + widened * Math.min(1, withBorder(width, edge) ** 2 / ground))
    const overlap = overlapOf(width, edge)
    for (let n = start; n < end; n++) {
      const [x, y] = [points[2 * n] * ratio, points[2 * n + 1] * ratio]
      if (tint) this.#cover(x, y, width, width, tint)
      else this.#frame(x, y, size, size, size, overlap)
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
    if (number > 0) this.#cover(x, y, across, up, this.#tint(width, number, across * up))
    else if (this.#isPlain(width)) this.#cover(x, y, width, width, this.#tint(width))
    else this.#frame(x, y, width, across, up, 1)
  }

  #isPlain(width: number): boolean {
    const { lined, edge } = this.#ink!
    return width < plain || (lined === 1 && width < edge)
  }

  /** A box that covers as much as a square of this width. */
  #frame(x: number, y: number, width: number, across: number, up: number, overlap: number): void {
    const size = width / Math.sqrt(across * up)
    const beyond = withBorder(width, this.#ink!.edge) - width
    this.#sheet.frame(x, y, across * size, up * size, beyond, this.#ink!, overlap)
  }

  #cover(x: number, y: number, width: number, height: number, tint: Tint): void {
    const across = (width + tint.beyond) / 2
    const up = (height + tint.beyond) / 2
    this.#sheet.cover(x - across, y - up, x + across, y + up, tint)
  }

  /** Widths, numbers and grounds that hardly differ share theirs. Without a number it is that of a region by itself. */
  #tint(width: number, number = 0, ground = 1): Tint {
    const wide = Math.round(8 * Math.log2(width)) + 128
    const many = number && Math.round(8 * Math.log2(number)) + 1
    const room = Math.round(8 * Math.log2(ground)) + 128
    const key = (room * 256 + wide) * 256 + many
    const known = this.#known.get(key)
    if (known) return known
    const tint = number ? groundTint(this.#ink!, width, number, ground) : regionTint(this.#ink!, width)
    this.#known.set(key, tint)
    return tint
  }
}
