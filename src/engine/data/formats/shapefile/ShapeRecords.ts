import { storedBounds } from '../../geopackage/geometryBlob'
import { wkbStart } from '../../geopackage/wellKnown'

/** Types of shape in a shapefile. */
const [point, line, polygon, points] = [1, 3, 5, 8]
/** Codes of well-known binary that shapes of each type have. */
const known: Record<number, number[]> = { [point]: [1], [line]: [2, 5], [polygon]: [3, 6], [points]: [4] }
const [polygonCode, firstCollection] = [3, 4]

const nothing = new Uint8Array(4)

interface Part {
  /** Where its positions begin, and how many there are. */
  at: number
  count: number
  /** Which way a ring must run; absent for a line. */
  clockwise?: boolean
}

/** Turns shapes as a data file keeps them into those of a shapefile, over and over in the same room. */
export class ShapeRecords {
  readonly #type: number
  #bytes = new Uint8Array(1 << 12)
  #view = new DataView(this.#bytes.buffer)
  /** Least x and y, then greatest, of all shapes so far. */
  readonly reach = [Infinity, Infinity, -Infinity, -Infinity]

  constructor(type: number) {
    this.#type = type
  }

  /** Good until the next call; undefined for a shape that has more to it than flat positions. */
  of(shape: Uint8Array): Uint8Array | undefined {
    if (shape.length === 0) return nothing
    const view = new DataView(shape.buffer, shape.byteOffset, shape.byteLength)
    const start = wkbStart(view)
    const code = view.getUint32(start + 1, true)
    if (view.getUint8(start) !== 1 || !known[this.#type]?.includes(code)) return undefined
    const box = storedBounds(shape)
    if (!box) return nothing
    this.#widen(box.left, box.bottom, box.right, box.top)
    // Each part takes less room here than there.
    if (shape.length + 64 > this.#bytes.length) {
      this.#bytes = new Uint8Array(shape.length * 2 + 64)
      this.#view = new DataView(this.#bytes.buffer)
    }
    this.#view.setInt32(0, this.#type, true)
    this.#view.setFloat64(4, box.left, true)
    this.#view.setFloat64(12, box.bottom, true)
    if (this.#type === point) return this.#bytes.subarray(0, 20)
    this.#view.setFloat64(20, box.right, true)
    this.#view.setFloat64(28, box.top, true)
    if (this.#type === points) return this.#points(view, shape, start + 5)
    return this.#parts(view, shape, partsOf(view, start, code))
  }

  #widen(left: number, bottom: number, right: number, top: number): void {
    const { reach } = this
    if (left < reach[0]!) reach[0] = left
    if (bottom < reach[1]!) reach[1] = bottom
    if (right > reach[2]!) reach[2] = right
    if (top > reach[3]!) reach[3] = top
  }

  #points(view: DataView, shape: Uint8Array, start: number): Uint8Array {
    const count = view.getUint32(start, true)
    this.#view.setInt32(36, count, true)
    for (let i = 0; i < count; i++) {
      const from = start + 9 + i * 21
      this.#bytes.set(shape.subarray(from, from + 16), 40 + i * 16)
    }
    return this.#bytes.subarray(0, 40 + count * 16)
  }

  #parts(view: DataView, shape: Uint8Array, parts: Part[]): Uint8Array {
    this.#view.setInt32(36, parts.length, true)
    const first = 44 + parts.length * 4
    let positions = 0
    parts.forEach(({ at, count, clockwise }, n) => {
      this.#view.setInt32(44 + n * 4, positions, true)
      const to = first + positions * 16
      if (clockwise === undefined || runsClockwise(view, at, count) === clockwise)
        this.#bytes.set(shape.subarray(at, at + count * 16), to)
      else
        for (let i = 0; i < count; i++) {
          const from = at + (count - 1 - i) * 16
          this.#bytes.set(shape.subarray(from, from + 16), to + i * 16)
        }
      positions += count
    })
    this.#view.setInt32(40, positions, true)
    return this.#bytes.subarray(0, first + positions * 16)
  }
}

/** The lines of a shape, or its rings: outer ones run clockwise in a shapefile, holes the other way. */
function partsOf(view: DataView, start: number, code: number): Part[] {
  const parts: Part[] = []
  const several = code >= firstCollection
  let at = several ? start + 9 : start
  for (let shapes = several ? view.getUint32(start + 5, true) : 1; shapes > 0; shapes--) {
    const isPolygon = view.getUint32(at + 1, true) === polygonCode
    const lines = isPolygon ? view.getUint32(at + 5, true) : 1
    at += isPolygon ? 9 : 5
    for (let n = 0; n < lines; n++) {
      const count = view.getUint32(at, true)
      if (count > 0) parts.push({ at: at + 4, count, clockwise: isPolygon ? n === 0 : undefined })
      at += 4 + count * 16
    }
  }
  return parts
}

function runsClockwise(view: DataView, at: number, count: number): boolean {
  const [x0, y0] = [view.getFloat64(at, true), view.getFloat64(at + 8, true)]
  let [area, ax, ay] = [0, 0, 0]
  for (let place = at + 16; place < at + count * 16; place += 16) {
    const bx = view.getFloat64(place, true) - x0
    const by = view.getFloat64(place + 8, true) - y0
    area += ax * by - bx * ay
    ax = bx
    ay = by
  }
  return area < 0
}
