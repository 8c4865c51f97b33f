import type { GrainInk, Tint } from './grainInk'

/** What a frame takes of each column, and its hole and its ground. No grain is wider. */
const [outers, inners, fills] = [1, 2, 3].map(() => new Float64Array(1024))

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

  /** Covers a rectangle, at its edges as far as it takes each pixel. */
  cover(left: number, top: number, right: number, bottom: number, { color, alpha, overlap }: Tint): void {
    const from = Math.max(0, left)
    const to = Math.min(this.#width, right)
    const last = Math.min(this.#height, bottom)
    if (from >= to) return
    const first = Math.floor(from)
    const end = Math.ceil(to)
    const atFirst = Math.min(to, first + 1) - from
    const atEnd = to - end + 1
    // Of two numbers up to 255, in steps of 1/65536.
    const common = Math.round(overlap * 257)
    for (let row = Math.floor(Math.max(0, top)); row < last; row++) {
      const share = alpha * (Math.min(bottom, row + 1) - Math.max(top, row))
      const start = row * this.#width
      this.#add(start + first, color, (share * atFirst + 0.5) | 0, common)
      const full = (share + 0.5) | 0
      for (let at = start + first + 1; at < start + end - 1; at++) this.#add(at, color, full, common)
      if (end - first > 1) this.#add(start + end - 1, color, (share * atEnd + 0.5) | 0, common)
    }
  }

  /** Nearly all fall on nothing or on their own colour. */
  #add(at: number, color: number, alpha: number, common: number): void {
    const below = this.#pixels[at]
    if (below === 0) this.#pixels[at] = (alpha << 24) | color
    else if (((below ^ color) & 0xffffff) === 0) {
      const ground = below >>> 24
      const all = alpha + ground - ((alpha * ground * common + 0x8000) >> 16)
      this.#pixels[at] = (Math.min(255, all) << 24) | color
    } else this.#pixels[at] = beside((alpha << 24) | color, below, common / 257)
  }

  /** Draws a small rectangle with its border, which reaches `beyond` it on both sides together. */
  frame(
    x: number,
    y: number,
    width: number,
    height: number,
    beyond: number,
    { filled, lined, edge, colors }: GrainInk,
    overlap: number,
  ): void {
    const across = (width + beyond) / 2
    const up = (height + beyond) / 2
    const pixels = this.#pixels
    const first = Math.max(0, Math.floor(x - across))
    const end = Math.min(this.#width, first + outers.length, Math.ceil(x + across))
    const last = Math.min(this.#height, Math.ceil(y + up))
    for (let column = first; column < end; column++) {
      outers[column - first] = covered(column - x, across)
      inners[column - first] = covered(column - x, (width - edge) / 2)
      fills[column - first] = covered(column - x, width / 2)
    }
    for (let row = Math.max(0, Math.floor(y - up)); row < last; row++) {
      const outer = lined * covered(row - y, up)
      const inner = lined * covered(row - y, (height - edge) / 2)
      // Below a border that hides it there is no fill to be seen.
      const fill = filled * (1 - lined) * covered(row - y, height / 2)
      for (let n = 0, at = row * this.#width + first; n < end - first; n++, at++) {
        const hole = inner * inners[n]
        const border = outer * outers[n] - hole
        const both = border + filled * hole + fill * fills[n]
        if (both <= 0.002) continue
        const color = ((255 * both + 0.5) << 24) | colors[((255 * border) / both) | 0]
        pixels[at] = beside(color, pixels[at], overlap)
      }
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
    const stretch = Math.sqrt(1 + slope * slope)
    const half = (width * stretch) / 2
    // A round end takes as much ground as a straight one of this length.
    const cap = (Math.max(1, width) * Math.PI) / (way < 0 ? -8 : 8) / stretch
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

/** How much a stretch that reaches so far from 0 both ways takes of the pixel that begins here. */
function covered(start: number, reach: number): number {
  return Math.max(0, Math.min(reach, start + 1) - Math.max(-reach, start))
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
  return mixed(color, below, (ground * (255 - alpha)) / 255)
}

/** As `over`, but side by side as far as there is room: with an `overlap` of 1 as much falls on what is below as by chance. */
function beside(color: number, below: number, overlap: number): number {
  const alpha = color >>> 24
  const ground = below >>> 24
  if (ground === 0) return color
  if (ground === 255) return over(color, below)
  return mixed(color, below, Math.min(255 - alpha, ground - (overlap * alpha * ground) / 255))
}

/** `left` is how much is still seen of the pixel below, 0 to 255. */
function mixed(color: number, below: number, left: number): number {
  const alpha = color >>> 24
  const all = alpha + left
  const share = alpha / all
  const rest = 1 - share
  const red = (color & 255) * share + (below & 255) * rest
  const green = ((color >>> 8) & 255) * share + ((below >>> 8) & 255) * rest
  const blue = ((color >>> 16) & 255) * share + ((below >>> 16) & 255) * rest
  return ((all + 0.5) << 24) | ((blue + 0.5) << 16) | ((green + 0.5) << 8) | (red + 0.5)
}
