import type { Bounds } from '../geometry/types'
import { encodeGeometry, shapesOf } from './geopackage/geometryBlob'
import { isForeign, wkbKind, wkbStart } from './geopackage/wellKnown'
import type { Found } from './index/SpatialIndex'
import { keepBends } from './keepBends'
import type { QuickWay, Way } from './QuickWay'
import type { ViewBlock } from './types'

/** Steps in which simplified shapes are counted, and where the counting begins. */
export interface Grid {
  step: number
  left: number
  bottom: number
}

/** Pixels by which a line may pass a position: on no screen that is seen. */
const bend = 0.15

/** Gathers shapes into one block of numbers, in the map's system and simplified to its pixels. */
export class ViewBlockBuilder {
  readonly #way: QuickWay
  readonly #tolerance: number
  readonly #bend: number
  #ids: Float64Array
  #shapes: Uint8Array
  #objects: Uint32Array
  #count = 0
  #grains: Float32Array | undefined
  #parts: Uint32Array
  #partCount = 0
  #coordinates: Float64Array
  #length = 0

  /**
   * `pixel` is measured in the map's units, `count` and `marks` say how many objects and marks are to be expected. Lines that
   * are more than their way, as those of plot symbols, aren't plain.
   */
  constructor(way: QuickWay, pixel: number, count: number, hasPlainLines: boolean, marks = 0) {
    this.#way = way
    this.#tolerance = pixel / 2
    this.#bend = hasPlainLines ? pixel * bend : 0
    this.#ids = new Float64Array(count)
    this.#shapes = new Uint8Array(count)
    this.#objects = new Uint32Array(count + 1)
    this.#parts = new Uint32Array(count + 1)
    this.#coordinates = new Float64Array(4 * count + 2 * marks)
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

  /** A small region of this width by two corners of its ground; or so many below 0 that cover it together. */
  grain(id: number, { left, bottom, right, top }: Bounds, width: number, number: number): void {
    this.#push(left, bottom)
    this.#push(right, top)
    this.#endGrain(id, width, number)
  }

  /** Small regions of this width by the middle of each: those that the n-th found one stands for on their ground. */
  marks(
    id: number,
    { left, bottom, right, top }: Bounds,
    width: number,
    { crowds, places }: Found,
    n: number,
  ): void {
    const { marks, starts, numbers } = crowds!
    const [start, number] = [starts[n]!, numbers[n]!]
    const way = this.#way
    way.move(left, bottom)
    const { x, y } = way
    way.move(right, top)
    const [across, up] = [way.x - x, way.y - y]
    if (!Number.isFinite(x + y + across + up)) return
    while (this.#length + 2 * number > this.#coordinates.length)
      this.#coordinates = enlarged(this.#coordinates)
    const coordinates = this.#coordinates
    let at = this.#length
    for (let i = start; i < start + number; i++) {
      const mark = 2 * marks[i]!
      coordinates[at++] = x + places[mark]! * across
      coordinates[at++] = y + places[mark + 1]! * up
    }
    this.#length = at
    this.#endGrain(id, width, (across * up) / number)
  }

  #endGrain(id: number, width: number, ground: number): void {
    this.#endPart()
    const place = this.#count
    this.#end(id, 2)
    if (place === this.#count) return
    this.#grains ??= new Float32Array(2 * this.#ids.length)
    while (2 * place >= this.#grains.length) this.#grains = enlarged(this.#grains)
    this.#grains[2 * place] = Math.max(width, this.#tolerance / 50)
    this.#grains[2 * place + 1] = ground
  }

  simple(id: number, shape: number, numbers: Int32Array, at: number, { step, left, bottom }: Grid): void {
    let next = at + 1
    for (let parts = numbers[at]!; parts > 0; parts--) {
      const first = this.#length
      for (let positions = numbers[next++]!; positions > 0; positions--, next += 2) {
        this.#push(left + numbers[next]! * step, bottom + numbers[next + 1]! * step)
        if (positions > 1) this.#settle(first)
      }
      if (shape === 1) this.#straighten(first)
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
      ids: this.#ids.slice(0, this.#count),
      objects: this.#objects.slice(0, this.#count + 1),
      parts: this.#parts.slice(0, this.#partCount + 1),
      coordinates: this.#coordinates.slice(0, this.#length),
      shapes: this.#shapes.slice(0, this.#count),
      ...(this.#grains && { grains: this.#grains.slice(0, 2 * this.#count) }),
      values: {},
      thinned,
    }
  }

  #endPart(): void {
    if (this.#parts[this.#partCount] === this.#length / 2) return
    if (++this.#partCount === this.#parts.length) this.#parts = enlarged(this.#parts)
    this.#parts[this.#partCount] = this.#length / 2
  }

  /** An object of which nothing can be drawn leaves no trace. */
  #end(id: number, shape: number): void {
    if (shape < 0 || this.#partCount === this.#objects[this.#count]) return
    if (this.#count === this.#ids.length) {
      this.#ids = enlarged(this.#ids)
      this.#shapes = enlarged(this.#shapes)
      this.#objects = enlarged(this.#objects)
    }
    this.#ids[this.#count] = id
    this.#shapes[this.#count] = shape
    this.#objects[++this.#count] = this.#partCount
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
      this.#line(view, at, 1, step, little, false)
      return { shape: 0, at: at + step }
    }
    if (code === 2 || code === 3) {
      for (let rings = code === 3 ? count() : 1; rings > 0; rings--) {
        const length = count()
        this.#line(view, at, length, step, little, code === 2)
        at += length * step
      }
      return { shape: code - 1, at }
    }
    if (code < 4 || code > 6) return { shape: -1, at }
    for (let parts = count(); parts > 0; parts--) at = this.#read(view, at).at
    return { shape: code - 4, at }
  }

  #line(view: DataView, start: number, count: number, step: number, little: boolean, isOpen: boolean): void {
    const first = this.#length
    for (let i = 0; i < count; i++) {
      this.#push(view.getFloat64(start + i * step, little), view.getFloat64(start + i * step + 8, little))
      if (i < count - 1) this.#settle(first)
    }
    if (isOpen) this.#straighten(first)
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

  #straighten(first: number): void {
    this.#length = keepBends(this.#coordinates, first, this.#length, this.#bend)
  }

  #push(x: number, y: number): void {
    this.#way.move(x, y)
    if (!Number.isFinite(this.#way.x) || !Number.isFinite(this.#way.y)) return
    if (this.#length + 2 > this.#coordinates.length) this.#coordinates = enlarged(this.#coordinates)
    this.#coordinates[this.#length++] = this.#way.x
    this.#coordinates[this.#length++] = this.#way.y
  }
}

function enlarged<Numbers extends Float64Array | Float32Array | Uint32Array | Uint8Array>(
  numbers: Numbers,
): Numbers {
  const larger = new (numbers.constructor as new (length: number) => Numbers)(2 * numbers.length + 64)
  larger.set(numbers)
  return larger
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
