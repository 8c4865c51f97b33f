import type { ViewBlock } from '../../data/types'
import { type GrainInk, type Tint, tintOf, withBorder } from './grainInk'
import type { PixelSheet } from './PixelSheet'

/** Regions narrower than so many pixels are one colour with their border; so are all that an opaque border covers. */
const plain = 0.9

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
    const { coordinates, objects, parts } = this.#block
    const grains = this.#block.grains!
    const scale = this.#scale
    const width = grains[2 * i] * scale
    const told = grains[2 * i + 1]
    const isPlain = width < plain || (ink.lined === 1 && width < ink.edge)
    const part = objects[i]
    const start = parts[part]
    if (told > 0) {
      if (!isPlain) {
        const beyond = withBorder(width, ink.edge) - width
        for (let n = start; n < parts[part + 1]; n++)
          this.#sheet.frame(
            this.#points[2 * n] * this.#ratio,
            this.#points[2 * n + 1] * this.#ratio,
            width,
            width,
            beyond,
            ink,
          )
        return
      }
      const room = Math.sqrt(told) * scale
      const tint = this.#tint(width, 1, room, room)
      for (let n = start; n < parts[part + 1]; n++)
        this.#cover(this.#points[2 * n] * this.#ratio, this.#points[2 * n + 1] * this.#ratio, tint)
      return
    }
    const at = 2 * start
    const x = ((this.#points[at] + this.#points[at + 2]) / 2) * this.#ratio
    const y = ((this.#points[at + 1] + this.#points[at + 3]) / 2) * this.#ratio
    const across = (coordinates[at + 2] - coordinates[at]) * scale
    const up = (coordinates[at + 3] - coordinates[at + 1]) * scale
    if (told < 0) this.#cover(x, y, this.#tint(width, -told, across, up))
    else if (isPlain) this.#cover(x, y, this.#tint(width, 1, 4, 4))
    else {
      const size = width / Math.sqrt(across * up)
      this.#sheet.frame(x, y, across * size, up * size, withBorder(width, ink.edge) - width, ink)
    }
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
