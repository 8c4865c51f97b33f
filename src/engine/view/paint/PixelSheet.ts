/**
 * A sheet of pixels on which one small picture is stamped thousands of times, in a fraction of the time that a canvas
 * takes for as many pictures.
 */
export class PixelSheet {
  readonly #image: ImageData
  readonly #pixels: Uint32Array
  readonly #width: number
  readonly #height: number

  constructor(width: number, height: number) {
    this.#image = new ImageData(width, height)
    this.#pixels = new Uint32Array(this.#image.data.buffer)
    this.#width = width
    this.#height = height
  }

  /** Makes a stamp for this sheet. */
  cut(stamp: ImageData): Stamp {
    const width = this.#width
    const source = new Uint32Array(stamp.data.buffer)
    const dots = (wanted: (alpha: number) => boolean): Dots => {
      const places = Int32Array.from(source.keys()).filter((at) => wanted(source[at] >>> 24))
      const row = (at: number) => Math.floor(at / stamp.width)
      return {
        colors: Uint32Array.from(places, (at) => source[at]),
        offsets: places.map((at) => row(at) * width + (at % stamp.width)),
        columns: places.map((at) => at % stamp.width),
        rows: places.map(row),
      }
    }
    return {
      width: stamp.width,
      height: stamp.height,
      full: dots((alpha) => alpha === 255),
      soft: dots((alpha) => alpha > 0 && alpha < 255),
    }
  }

  /** Puts the stamp's upper left corner on a pixel, which may lie outside. */
  stamp({ full, soft, width, height }: Stamp, left: number, top: number): void {
    const pixels = this.#pixels
    const start = top * this.#width + left
    const { colors, offsets } = full
    const isWhole = left >= 0 && top >= 0 && left + width <= this.#width && top + height <= this.#height
    if (isWhole) {
      for (let n = 0; n < colors.length; n++) pixels[start + offsets[n]] = colors[n]
      for (let n = 0; n < soft.colors.length; n++) {
        const at = start + soft.offsets[n]
        pixels[at] = over(soft.colors[n], pixels[at])
      }
      return
    }
    for (const dots of [full, soft])
      for (let n = 0; n < dots.colors.length; n++) {
        if (!this.#holds(left + dots.columns[n], top + dots.rows[n])) continue
        const at = start + dots.offsets[n]
        pixels[at] = over(dots.colors[n], pixels[at])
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
    for (let at = Math.max(0, Math.round(Math.min(from, to))); at < stop; at++) {
      const middle = beside + (at + 0.5 - along) * slope
      const low = Math.max(0, middle - half)
      const high = Math.min(breadth, middle + half)
      for (let row = Math.floor(low); row < high; row++) {
        const covered = Math.min(high, row + 1) - Math.max(low, row)
        const place = at * step + row * stride
        this.#pixels[place] = over(((alpha * covered + 0.5) << 24) | color, this.#pixels[place])
      }
    }
  }

  #holds(x: number, y: number): boolean {
    return x >= 0 && y >= 0 && x < this.#width && y < this.#height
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

/** A stamp's pixels that can be seen, as pairs of a colour and how far from its corner: most hide what is below. */
export interface Stamp {
  width: number
  height: number
  full: Dots
  soft: Dots
}

interface Dots {
  colors: Uint32Array
  offsets: Int32Array
  columns: Int32Array
  rows: Int32Array
}

/** One see-through pixel over another. Nearly all fall on nothing, the same or a full colour: these go the quick way. */
function over(color: number, below: number): number {
  const alpha = color >>> 24
  const ground = below >>> 24
  if (ground === 0) return color
  if (((color ^ below) & 0xffffff) === 0)
    return ((alpha + ground - (alpha * ground) / 255 + 0.5) << 24) | (color & 0xffffff)
  if (ground === 255) {
    // Two channels at a time, in steps of 1/256.
    const share = alpha + (alpha >>> 7)
    const rest = 256 - share
    const outer = (((color & 0xff00ff) * share + (below & 0xff00ff) * rest) >>> 8) & 0xff00ff
    const middle = (((color & 0xff00) * share + (below & 0xff00) * rest) >>> 8) & 0xff00
    return 0xff000000 | outer | middle
  }
  const left = (ground * (255 - alpha)) / 255
  const all = alpha + left
  const red = ((color & 255) * alpha + (below & 255) * left) / all
  const green = (((color >>> 8) & 255) * alpha + ((below >>> 8) & 255) * left) / all
  const blue = (((color >>> 16) & 255) * alpha + ((below >>> 16) & 255) * left) / all
  return ((all + 0.5) << 24) | ((blue + 0.5) << 16) | ((green + 0.5) << 8) | (red + 0.5)
}
