import type { Bounds } from '../geometry/types'
import { encodeGeometry, shapesOf } from './geopackage/geometryBlob'
import { isForeign, wkbKind, wkbStart } from './geopackage/wellKnown'
import type { QuickWay, Way } from './QuickWay'
import type { ViewBlock } from './types'

/** Steps in which simplified shapes are counted, and where the counting begins. */
export interface Grid {
  step: number
  left: number
  bottom: number
}

/** Gathers shapes into one block of numbers, in the map's system and simplified to its pixels. */
export class ViewBlockBuilder {
  readonly #way: QuickWay
  readonly #tolerance: number
  readonly #ids: number[] = []
  readonly #shapes: number[] = []
  readonly #objects = [0]
  readonly #parts = [0]
  #coordinates = new Float64Array(4096)
  #length = 0

  /** `pixel` is measured in the map's units. */
  constructor(way: QuickWay, pixel: number) {
    this.#way = way
    this.#tolerance = pixel / 2
  }

  point(id: number, x: number, y: number): void {
    this.#push(x, y)
    this.#endPart()
    this.#end(id, 0)
  }

  /** Stands for an object too small to have a shape at this scale. */
  box(id: number, shape: number, { left, bottom, right, top }: Bounds): void {
    if (shape === 0) {
      this.point(id, (left + right) / 2, (bottom + top) / 2)
      return
    }
    this.#push(left, bottom)
    if (shape === 2) this.#push(right, bottom)
    this.#push(right, top)
    if (shape === 2) {
      this.#push(left, top)
      this.#push(left, bottom)
    }
    this.#endPart()
    this.#end(id, shape)
  }

  simple(id: number, shape: number, numbers: Int32Array, at: number, { step, left, bottom }: Grid): void {
    let next = at + 1
    for (let parts = numbers[at]!; parts > 0; parts--) {
      const first = this.#length
      for (let positions = numbers[next++]!; positions > 0; positions--, next += 2) {
        this.#push(left + numbers[next]! * step, bottom + numbers[next + 1]! * step)
        if (positions > 1) this.#settle(first)
      }
      this.#endPart()
    }
    this.#end(id, shape)
  }

  stored(id: number, blob: Uint8Array): void {
    if (isForeign(blob)) {
      for (const shape of shapesOf(blob)) this.stored(id, encodeGeometry(shape, 0))
      return
    }
    const view = new DataView(blob.buffer, blob.byteOffset, blob.byteLength)
    this.#end(id, this.#read(view, wkbStart(view)).shape)
  }

  finish(thinned: boolean): ViewBlock {
    return {
      ids: new Float64Array(this.#ids),
      objects: new Uint32Array(this.#objects),
      parts: new Uint32Array(this.#parts),
      coordinates: this.#coordinates.slice(0, this.#length),
      shapes: new Uint8Array(this.#shapes),
      values: {},
      thinned,
    }
  }

  #endPart(): void {
    if (this.#parts.at(-1) !== this.#length / 2) this.#parts.push(this.#length / 2)
  }

  /** An object of which nothing can be drawn leaves no trace. */
  #end(id: number, shape: number): void {
    if (shape < 0 || this.#parts.length - 1 === this.#objects.at(-1)) return
    this.#ids.push(id)
    this.#shapes.push(shape)
    this.#objects.push(this.#parts.length - 1)
  }

  /** Answers the kind of shape (−1: none that can be drawn) and where the next one begins. */
  #read(view: DataView, start: number): { shape: number; at: number } {
    const little = view.getUint8(start) === 1
    const { code, numbers } = wkbKind(view.getUint32(start + 1, little))
    const step = numbers * 8
    let at = start + 5
    const count = () => {
      at += 4
      return view.getUint32(at - 4, little)
    }
    if (code === 1) {
      this.#line(view, at, 1, step, little)
      return { shape: 0, at: at + step }
    }
    if (code === 2 || code === 3) {
      for (let rings = code === 3 ? count() : 1; rings > 0; rings--) {
        const length = count()
        this.#line(view, at, length, step, little)
        at += length * step
      }
      return { shape: code - 1, at }
    }
    if (code < 4 || code > 6) return { shape: -1, at }
    for (let parts = count(); parts > 0; parts--) at = this.#read(view, at).at
    return { shape: code - 4, at }
  }

  #line(view: DataView, start: number, count: number, step: number, little: boolean): void {
    const first = this.#length
    for (let i = 0; i < count; i++) {
      this.#push(view.getFloat64(start + i * step, little), view.getFloat64(start + i * step + 8, little))
      if (i < count - 1) this.#settle(first)
    }
    this.#endPart()
  }

  /** Leaves out the last position when it falls on the one before. */
  #settle(first: number): void {
    const end = this.#length
    if (end - first < 4) return
    const dx = Math.abs(this.#coordinates[end - 2]! - this.#coordinates[end - 4]!)
    const dy = Math.abs(this.#coordinates[end - 1]! - this.#coordinates[end - 3]!)
    if (dx < this.#tolerance && dy < this.#tolerance) this.#length -= 2
  }

  #push(x: number, y: number): void {
    this.#way.move(x, y)
    if (!Number.isFinite(this.#way.x) || !Number.isFinite(this.#way.y)) return
    if (this.#length + 2 > this.#coordinates.length) {
      const larger = new Float64Array(this.#coordinates.length * 2)
      larger.set(this.#coordinates)
      this.#coordinates = larger
    }
    this.#coordinates[this.#length++] = this.#way.x
    this.#coordinates[this.#length++] = this.#way.y
  }
}

/** The box that holds an area after its way into another system: edges may bend, so points along them count. */
export function movedBounds(bounds: Bounds, way: Way): Bounds {
  if (!way) return bounds
  const { left, bottom, right, top } = bounds
  const steps = 8
  const moved = { left: Infinity, bottom: Infinity, right: -Infinity, top: -Infinity }
  for (let i = 0; i <= steps; i++)
    for (let j = 0; j <= steps; j++) {
      const [x, y] = way([left + ((right - left) * i) / steps, bottom + ((top - bottom) * j) / steps]) as [
        number,
        number,
      ]
      if (!Number.isFinite(x) || !Number.isFinite(y)) continue
      moved.left = Math.min(moved.left, x)
      moved.right = Math.max(moved.right, x)
      moved.bottom = Math.min(moved.bottom, y)
      moved.top = Math.max(moved.top, y)
    }
  return moved
}
