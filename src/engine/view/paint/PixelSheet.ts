/**
 * A sheet of pixels on which one small picture is stamped thousands of times, in a fraction of the time that a canvas
 * takes for as many pictures.
 */
export class PixelSheet {
  readonly #image: ImageData
  readonly #pixels: Uint32Array
  readonly #width: number
  readonly #height: number
  /** The stamp's pixels that can be seen: column, row and colour. */
  readonly #columns: Int32Array
  readonly #rows: Int32Array
  readonly #colors: Uint32Array
  readonly #offsets: Int32Array
  readonly #size: { width: number; height: number }

  constructor(width: number, height: number, stamp: ImageData) {
    this.#image = new ImageData(width, height)
    this.#pixels = new Uint32Array(this.#image.data.buffer)
    this.#width = width
    this.#height = height
    this.#size = { width: stamp.width, height: stamp.height }
    const source = new Uint32Array(stamp.data.buffer)
    const seen = Array.from(source.keys()).filter((at) => source[at] >>> 24)
    this.#columns = Int32Array.from(seen, (at) => at % stamp.width)
    this.#rows = Int32Array.from(seen, (at) => Math.floor(at / stamp.width))
    this.#colors = Uint32Array.from(seen, (at) => source[at])
    this.#offsets = Int32Array.from(seen, (_, place) => this.#rows[place] * width + this.#columns[place])
  }

  /** Puts the stamp's upper left corner on a pixel, which may lie outside. */
  stamp(left: number, top: number): void {
    const pixels = this.#pixels
    const colors = this.#colors
    const offsets = this.#offsets
    const start = top * this.#width + left
    const whole =
      left >= 0 &&
      top >= 0 &&
      left + this.#size.width <= this.#width &&
      top + this.#size.height <= this.#height
    for (let n = 0; n < colors.length; n++) {
      if (!whole && !this.#holds(left + this.#columns[n], top + this.#rows[n])) continue
      const color = colors[n]
      const at = start + offsets[n]
      pixels[at] = color >>> 24 === 255 ? color : over(color, pixels[at])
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

/** One see-through pixel over another. */
function over(color: number, below: number): number {
  const alpha = color >>> 24
  const left = ((below >>> 24) * (255 - alpha)) / 255
  const all = alpha + left
  const red = ((color & 255) * alpha + (below & 255) * left) / all
  const green = (((color >>> 8) & 255) * alpha + ((below >>> 8) & 255) * left) / all
  const blue = (((color >>> 16) & 255) * alpha + ((below >>> 16) & 255) * left) / all
  return ((all + 0.5) << 24) | ((blue + 0.5) << 16) | ((green + 0.5) << 8) | (red + 0.5)
}
