import type { Tint } from './grainInk'

/**
 * A sheet of pixels for thousands of small things: markers, thin lines, tiny regions. It takes a fraction of the time that a
 * canvas does.
 */
export class PixelSheet {
  readonly #image: ImageData
  /** As signed numbers, which are quicker to reckon with. */
  readonly #pixels: Int32Array
  readonly #width: number
  readonly #height: number

  constructor(width: number, height: number) {
    this.#image = new ImageData(width, height)
    this.#pixels = new Int32Array(this.#image.data.buffer)
    this.#width = width
    this.#height = height
  }

  /** Puts the stamp's upper left corner on a pixel, which may lie outside. */
  stamp(stamp: Stamp, left: number, top: number): void {
    const { full, soft, width, height } = stamp
    const across = this.#width
    if (left < 0 || top < 0 || left + width > across || top + height > this.#height) {
      this.#stampPart(stamp, left, top)
      return
    }
    const pixels = this.#pixels
    const start = top * across + left
    for (let n = 0; n < full.length; n += 4) {
      const color = full[n]
      const from = start + full[n + 1] * across + full[n + 2]
      for (let at = from + full[n + 3] - 1; at >= from; at--) pixels[at] = color
    }
    for (let n = 0; n < soft.length; n += 4) {
      const at = start + soft[n + 1] * across + soft[n + 2]
      pixels[at] = over(soft[n], pixels[at])
    }
  }

  #stampPart({ full, soft }: Stamp, left: number, top: number): void {
    for (const runs of [full, soft])
      for (let n = 0; n < runs.length; n += 4) {
        const row = top + runs[n + 1]
        const from = left + runs[n + 2]
        if (row < 0 || row >= this.#height) continue
        const end = row * this.#width + Math.min(this.#width, from + runs[n + 3])
        for (let at = row * this.#width + Math.max(0, from); at < end; at++)
          this.#pixels[at] = over(runs[n], this.#pixels[at])
      }
  }

  /** Adds a colour to what is there, as far as each pixel is covered: things side by side fill it together. */
  add(left: number, top: number, right: number, bottom: number, tint: Tint): void {
    const [from, to] = [Math.max(0, left), Math.min(this.#width, right)]
    const last = Math.min(this.#height, bottom)
    for (let row = Math.floor(Math.max(0, top)); row < last; row++) {
      const share = tint.alpha * (Math.min(bottom, row + 1) - Math.max(top, row))
      for (let column = Math.floor(from), at = row * this.#width + column; column < to; column++, at++)
        this.#pixels[at] = beside(
          tint,
          share * (Math.min(right, column + 1) - Math.max(left, column)),
          this.#pixels[at],
        )
    }
  }

  /** Draws a thin line through positions, x and y in turn, of which `scale` makes pixels. */
  line(points: ArrayLike<number>, start: number, end: number, scale: number, pen: Pen): void {
    const last = Math.max(start, end - 2)
    for (let n = start; n <= last; n++) {
      const next = n + 1 < end ? n + 1 : n
      const x = points[2 * n] * scale
      const y = points[2 * n + 1] * scale
      const across = points[2 * next] * scale - x
      const down = points[2 * next + 1] * scale - y
      if (Math.abs(down) > Math.abs(across))
        this.#segment(y, down, x, across, true, n === start, n === last, pen)
      else this.#segment(x, across, y, down, false, n === start, n === last, pen)
    }
  }

  /** Goes pixel by pixel `along` the axis that the line follows more closely, and covers what it takes `beside` that. */
  #segment(
    along: number,
    way: number,
    beside: number,
    aside: number,
    isSteep: boolean,
    isFirst: boolean,
    isLast: boolean,
    { color, alpha, width }: Pen,
  ): void {
    const slope = way ? aside / way : 0
    const half = (width * Math.sqrt(1 + slope * slope)) / 2
    const cap = way < 0 ? -Math.max(1, width) / 2 : Math.max(1, width) / 2
    const from = along - (isFirst ? cap : 0)
    const to = along + way + (isLast ? cap : 0)
    const length = isSteep ? this.#height : this.#width
    const breadth = isSteep ? this.#width : this.#height
    const step = isSteep ? this.#width : 1
    const stride = isSteep ? 1 : this.#width
    const stop = Math.min(length, Math.round(Math.max(from, to)))
    const solid = color | opaque
    for (let at = Math.max(0, Math.round(Math.min(from, to))); at < stop; at++) {
      const middle = beside + (at + 0.5 - along) * slope
      const low = Math.max(0, middle - half)
      const high = Math.min(breadth, middle + half)
      let place = at * step + Math.floor(low) * stride
      for (let row = Math.floor(low); row < high; row++, place += stride) {
        const below = this.#pixels[place]
        if (below === solid) continue
        const covered = Math.min(high, row + 1) - Math.max(low, row)
        this.#pixels[place] = over(((alpha * covered + 0.5) << 24) | color, below)
      }
    }
  }

  finish(): OffscreenCanvas {
    const canvas = new OffscreenCanvas(this.#width, this.#height)
    canvas.getContext('2d')!.putImageData(this.#image, 0, 0)
    return canvas
  }
}

/** What a line is drawn with: red, green and blue from the lowest byte on, 0 to 255, and pixels. */
export interface Pen {
  color: number
  alpha: number
  width: number
}

/** A small picture as runs of pixels: the colour, the row, the first column and the length of each in turn. */
export interface Stamp {
  width: number
  height: number
  /** Of a colour that hides what is below. */
  full: Int32Array
  /** Pixel by pixel. */
  soft: Int32Array
}

export function cutStamp({ data, width, height }: ImageData): Stamp {
  const pixels = new Int32Array(data.buffer)
  const full: number[] = []
  const soft: number[] = []
  for (let at = 0; at < pixels.length; at++) {
    const color = pixels[at]
    const alpha = color >>> 24
    const column = at % width
    if (alpha === 255 && column > 0 && color === pixels[at - 1]) full[full.length - 1]++
    else if (alpha > 0) (alpha === 255 ? full : soft).push(color, (at - column) / width, column, 1)
  }
  return { width, height, full: Int32Array.from(full), soft: Int32Array.from(soft) }
}

const opaque = 0xff << 24

/** One colour beside another in the same pixel, or over it where there is no room left. */
function beside({ color, most, overlap }: Tint, alpha: number, below: number): number {
  const ground = below >>> 24
  const all = Math.max(ground, Math.min(most, ground + alpha * (1 - (overlap * ground) / 255)))
  if (ground === 0 || ((color ^ below) & 0xffffff) === 0) return ((all + 0.5) << 24) | color
  const share = alpha / all
  const red = (color & 255) * share + (below & 255) * (1 - share)
  const green = ((color >>> 8) & 255) * share + ((below >>> 8) & 255) * (1 - share)
  const blue = ((color >>> 16) & 255) * share + ((below >>> 16) & 255) * (1 - share)
  return ((all + 0.5) << 24) | ((blue + 0.5) << 16) | ((green + 0.5) << 8) | (red + 0.5)
}

/** One see-through pixel over another. Nearly all fall on nothing, the same or a full colour: these go the quick way. */
function over(color: number, below: number): number {
  if ((color | opaque) === below) return below
  const alpha = color >>> 24
  const ground = below >>> 24
  if (ground === 0) return color
  if (((color ^ below) & 0xffffff) === 0)
    return ((alpha + ground - alpha * ground * (1 / 255) + 0.5) << 24) | (color & 0xffffff)
  if (ground === 255) {
    // Two channels at a time, in steps of 1/256.
    const share = alpha + (alpha >>> 7)
    const rest = 256 - share
    const outer = (((color & 0xff00ff) * share + (below & 0xff00ff) * rest) >>> 8) & 0xff00ff
    const middle = (((color & 0xff00) * share + (below & 0xff00) * rest) >>> 8) & 0xff00
    return opaque | outer | middle
  }
  const left = (ground * (255 - alpha)) / 255
  const all = alpha + left
  const red = ((color & 255) * alpha + (below & 255) * left) / all
  const green = (((color >>> 8) & 255) * alpha + ((below >>> 8) & 255) * left) / all
  const blue = (((color >>> 16) & 255) * alpha + ((below >>> 16) & 255) * left) / all
  return ((all + 0.5) << 24) | ((blue + 0.5) << 16) | ((green + 0.5) << 8) | (red + 0.5)
}
