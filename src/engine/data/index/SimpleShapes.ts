/** Lines and regions simplified for small scales: their positions moved to a grid and few enough to draw. */
import { wkbKind, wkbStart } from '../geopackage/wellKnown'
import { keepBends } from '../keepBends'

/** Grid steps by which a line may pass a position: less than the grid moves it anyway. */
const bend = 0.4

/**
 * Writes whole numbers: for each object its number of parts, for each part its number of positions and then these,
 * counted in grid steps from the lower left.
 */
export class SimpleShapes {
  #numbers = new Int32Array(1024)
  #length = 0
  /** The line that is being read, in grid steps. */
  #way = new Float64Array(256)
  readonly #bend: number
  readonly #grid: number
  readonly #left: number
  readonly #bottom: number

  /** Lines that are more than their way, as those of plot symbols, aren't plain. */
  constructor(grid: number, left: number, bottom: number, hasPlainLines: boolean) {
    this.#bend = hasPlainLines ? bend : 0
    this.#grid = grid
    this.#left = left
    this.#bottom = bottom
  }

  get length(): number {
    return this.#length
  }

  /** The numbers of the objects that were added between two lengths. */
  part(start: number, end: number): Int32Array {
    return this.#numbers.subarray(start, end)
  }

  add(blob: Uint8Array): void {
    const view = new DataView(blob.buffer, blob.byteOffset, blob.byteLength)
    const at = this.#length
    this.#push(0)
    this.#read(view, wkbStart(view), at)
  }

  #read(view: DataView, start: number, object: number): number {
    const little = view.getUint8(start) === 1
    const { code, numbers } = wkbKind(view.getUint32(start + 1, little))
    let at = start + 5
    const count = () => {
      at += 4
      return view.getUint32(at - 4, little)
    }
    if (code === 1) return at + numbers * 8
    if (code === 2 || code === 3) {
      for (let rings = code === 3 ? count() : 1; rings > 0; rings--) {
        const length = count()
        this.#line(view, at, length, numbers * 8, little, code === 3, object)
        at += length * numbers * 8
      }
      return at
    }
    if (code > 6) return at
    for (let parts = count(); parts > 0; parts--) at = this.#read(view, at, object)
    return at
  }

  #line(
    view: DataView,
    start: number,
    count: number,
    step: number,
    little: boolean,
    closed: boolean,
    object: number,
  ): void {
    const part = this.#length
    this.#push(0)
    const first = this.#length
    if (this.#way.length < 2 * count) this.#way = new Float64Array(4 * count)
    const way = this.#way
    for (let i = 0; i < count; i++) {
      way[2 * i] = (view.getFloat64(start + i * step, little) - this.#left) / this.#grid
      way[2 * i + 1] = (view.getFloat64(start + i * step + 8, little) - this.#bottom) / this.#grid
    }
    const kept = closed ? 2 * count : keepBends(way, 0, 2 * count, this.#bend)
    for (let n = 0; n < kept; n += 2) {
      const x = Math.round(way[n]!)
      const y = Math.round(way[n + 1]!)
      const end = this.#length
      const numbers = this.#numbers
      if (end > first && numbers[end - 2] === x && numbers[end - 1] === y) continue
      // A position on the way straight from the one before to the next says nothing.
      if (end - first >= 4) {
        const [dx, dy] = [x - numbers[end - 2]!, y - numbers[end - 1]!]
        const [ex, ey] = [numbers[end - 2]! - numbers[end - 4]!, numbers[end - 1]! - numbers[end - 3]!]
        if (dx * ey === dy * ex && dx * ex + dy * ey > 0) this.#length = end - 2
      }
      this.#push(x)
      this.#push(y)
    }
    const positions = (this.#length - first) / 2
    // A hole or a part that has shrunk to nothing is left out, unless it is all there is.
    if (positions < (closed ? 4 : 2) && this.#numbers[object]! > 0) {
      this.#length = part
      return
    }
    this.#numbers[part] = positions
    this.#numbers[object]!++
  }

  #push(number: number): void {
    if (this.#length === this.#numbers.length) {
      const larger = new Int32Array(this.#length * 2)
      larger.set(this.#numbers)
      this.#numbers = larger
    }
    this.#numbers[this.#length++] = number
  }
}
