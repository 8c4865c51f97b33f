import { PixelSheet } from './PixelSheet'

/** A grain stands in one of eight places to a pixel, both ways: finer steps aren't seen. */
const bits = 3
const steps = 1 << bits

/** A grain that is drawn once for each place among the pixels, and then laid down there by the thousand. */
export class GrainStamps {
  readonly #half: number
  readonly #side: number
  readonly #draw: (sheet: PixelSheet, x: number, y: number) => void
  readonly #sheet: PixelSheet
  readonly #overlap: number
  readonly #pictures: Int32Array[] = []

  /** `width` is all that `draw` covers around a position, in pixels; `overlap` is that of its tint. */
  constructor(width: number, draw: (sheet: PixelSheet, x: number, y: number) => void, overlap: number) {
    this.#overlap = overlap
    this.#half = width / 2
    this.#side = Math.floor(width + (steps - 1) / steps) + 1
    this.#draw = draw
    this.#sheet = new PixelSheet(this.#side, this.#side)
  }

  stamp(sheet: PixelSheet, x: number, y: number): void {
    const left = Math.floor((x - this.#half) * steps + 0.5)
    const top = Math.floor((y - this.#half) * steps + 0.5)
    const place = ((top & (steps - 1)) << bits) | (left & (steps - 1))
    this.#pictures[place] ??= this.#picture(place)
    sheet.lay(this.#pictures[place], this.#side, left >> bits, top >> bits, this.#overlap)
  }

  #picture(place: number): Int32Array {
    const [across, down] = [place & (steps - 1), place >> bits]
    this.#draw(this.#sheet, this.#half + across / steps, this.#half + down / steps)
    return this.#sheet.take()
  }
}
