import type { Context } from '../../symbols/paths'
import type { GrainInk, Tint } from './grainInk'

/** What a frame takes of each column, and its hole and its ground. No grain is wider. */
const [outers, inners, fills] = [1, 2, 3].map(() => new Float64Array(1024))

/** Empty pixels for the next sheet: it would take longer to get fresh memory than to draw on it. */
let spare: Uint8ClampedArray<ArrayBuffer> | undefined

/**
 * A sheet of pixels for thousands of small things: markers, thin lines, tiny regions. It takes a fraction of the time that a
 * canvas does.
 */
export class PixelSheet {
  /** At least as many as the image has. */
  readonly #memory: Uint8ClampedArray<ArrayBuffer>
  readonly #image: ImageData
  /** As signed numbers, which are quicker to reckon with. */
  readonly #pixels: Int32Array
  readonly #width: number
  readonly #height: number
  /** Everything that was drawn lies in here. */
  #left = Infinity
  #top = Infinity
  #right = 0
  #bottom = 0

  constructor(width: number, height: number) {
    const length = 4 * width * height
    const isEnough = spare !== undefined && spare.length >= length
    this.#memory = isEnough ? spare! : new Uint8ClampedArray(length)
    if (isEnough) spare = undefined
    this.#image = new ImageData(this.#memory.subarray(0, length), width, height)
    this.#pixels = new Int32Array(this.#memory.buffer, 0, width * height)
    this.#width = width
    this.#height = height
  }

  /** Puts the stamp's upper left corner on a pixel, which may lie outside. */
  stamp(stamp: Stamp, left: number, top: number): void {
    const { full, soft, width, height } = stamp
    const across = this.#width
    this.#touch(left, top, left + width, top + height)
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
    this.#touch(left, top, right, bottom)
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
  ): void {
    const across = (width + beyond) / 2
    const up = (height + beyond) / 2
    const pixels = this.#pixels
    const first = Math.max(0, Math.floor(x - across))
    const end = Math.min(this.#width, first + outers.length, Math.ceil(x + across))
    const last = Math.min(this.#height, Math.ceil(y + up))
    this.#touch(x - across, y - up, x + across, y + up)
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
        pixels[at] = over(color, pixels[at])
      }
    }
  }

  /** Lays a small square picture beside or over what is there; its upper left corner may lie outside. */
  lay(picture: Int32Array, side: number, left: number, top: number, overlap: number): void {
    const pixels = this.#pixels
    const first = left < 0 ? -left : 0
    const end = Math.min(side, this.#width - left)
    const last = Math.min(side, this.#height - top)
    this.#touch(left, top, left + side, top + side)
    for (let row = top < 0 ? -top : 0; row < last; row++) {
      const start = (top + row) * this.#width + left
      for (let column = first; column < end; column++) {
        const color = picture[row * side + column]
        const below = pixels[start + column]
        if (below === 0) pixels[start + column] = color
        else if (color !== 0 && (color | opaque) !== below)
          pixels[start + column] = beside(color, below, overlap)
      }
    }
  }

  /** Hands over what is drawn, and is empty again. */
  take(): Int32Array {
    const taken = this.#pixels.slice()
    this.#pixels.fill(0)
    return taken
  }

  /** Draws a thin line through positions, x and y in turn, of which `scale` makes pixels. A ring gets its corners. */
  line(points: ArrayLike<number>, start: number, end: number, scale: number, pen: Pen): void {
    const last = Math.max(start, end - 2)
    const isRing =
      last > start + 1 &&
      points[2 * start] === points[2 * end - 2] &&
      points[2 * start + 1] === points[2 * end - 1]
    // A round end takes as much ground as a straight one of this length.
    const cap = isRing ? 0 : (Math.max(1, pen.width) * Math.PI) / 8
    // Thousands of lines leave little empty: to look where each goes would take longer.
    this.#touch(0, 0, this.#width, this.#height)
    for (let n = start; n <= last; n++) {
      const next = n + 1 < end ? n + 1 : n
      const x = points[2 * n] * scale
      const y = points[2 * n + 1] * scale
      const across = points[2 * next] * scale - x
      const down = points[2 * next + 1] * scale - y
      const before = n === start ? cap : 0
      let beyond = n === last ? cap : 0
      if (isRing) {
        const after = n === last ? start + 1 : n + 2
        const [aside, up] = [
          points[2 * after] - points[2 * next],
          points[2 * after + 1] - points[2 * next + 1],
        ]
        const lengths = Math.sqrt((across * across + down * down) * (aside * aside + up * up))
        beyond = lengths && ((pen.width / 2) * Math.abs(across * up - down * aside)) / lengths
      }
      if (Math.abs(down) > Math.abs(across)) this.#segment(y, down, x, across, true, before, beyond, pen)
      else this.#segment(x, across, y, down, false, before, beyond, pen)
    }
  }

  /**
   * Goes pixel by pixel `along` the axis that the line follows more closely, and covers what it takes `beside` that. The
   * segment reaches so far `before` its beginning and `beyond` its end.
   */
  #segment(
    along: number,
    way: number,
    beside: number,
    aside: number,
    isSteep: boolean,
    before: number,
    beyond: number,
    { color, alpha, width }: Pen,
  ): void {
    const slope = way ? aside / way : 0
    const stretch = Math.sqrt(1 + slope * slope)
    const half = (width * stretch) / 2
    const unit = (way < 0 ? -1 : 1) / stretch
    const from = along - before * unit
    const to = along + way + beyond * unit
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

  #touch(left: number, top: number, right: number, bottom: number): void {
    if (left < this.#left) this.#left = left
    if (top < this.#top) this.#top = top
    if (right > this.#right) this.#right = right
    if (bottom > this.#bottom) this.#bottom = bottom
  }

  /** Draws the part that isn't empty. `ratio` pixels make one unit of the context. */
  drawOn(context: Context, ratio: number): void {
    const left = Math.max(0, Math.floor(this.#left))
    const top = Math.max(0, Math.floor(this.#top))
    const width = Math.min(this.#width, Math.ceil(this.#right)) - left
    const height = Math.min(this.#height, Math.ceil(this.#bottom)) - top
    if (!(width > 0 && height > 0)) return
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')!.putImageData(this.#image, -left, -top, left, top, width, height)
    context.drawImage(canvas, left / ratio, top / ratio, width / ratio, height / ratio)
    this.#pixels.fill(0, top * this.#width, (top + height) * this.#width)
    spare = this.#memory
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
  if (ground === 255 || overlap === 1) return over(color, below)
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
