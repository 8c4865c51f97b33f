import type { Bounds, Position } from '../geometry/types'
import { wkbKind, wkbStart } from './geopackage/geometryBlob'
import type { ViewBlock } from './types'

type Way = ((position: Position) => Position) | null

const growing = (first: number) => ({ data: new Float64Array(first), length: 0 })

/** Gathers stored shapes into one block of numbers, in the map's system and simplified to its pixels. */
export class ViewBlockBuilder {
  readonly #way: Way
  readonly #tolerance: number
  readonly #ids: number[] = []
  readonly #shapes: number[] = []
  readonly #objects = [0]
  readonly #parts = [0]
  #coordinates = growing(4096)

  /** `pixel` is measured in the map's units. */
  constructor(way: Way, pixel: number) {
    this.#way = way
    this.#tolerance = pixel / 2
  }

  get count(): number {
    return this.#ids.length
  }

  add(id: number, blob: Uint8Array): void {
    const view = new DataView(blob.buffer, blob.byteOffset, blob.byteLength)
    const shape = this.#read(view, wkbStart(view)).shape
    if (shape < 0 || this.#parts.length - 1 === this.#objects.at(-1)) return
    this.#ids.push(id)
    this.#shapes.push(shape)
    this.#objects.push(this.#parts.length - 1)
  }

  finish(thinned: boolean): ViewBlock {
    return {
      ids: Float64Array.from(this.#ids),
      objects: Uint32Array.from(this.#objects),
      parts: Uint32Array.from(this.#parts),
      coordinates: this.#coordinates.data.slice(0, this.#coordinates.length),
      shapes: Uint8Array.from(this.#shapes),
      values: {},
      thinned,
    }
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

  /** Takes a run of positions and leaves out those that fall on the one before. */
  #line(view: DataView, start: number, count: number, step: number, little: boolean): void {
    let last: Position | undefined
    let taken = 0
    for (let i = 0; i < count; i++) {
      const at = start + i * step
      let position: Position = [view.getFloat64(at, little), view.getFloat64(at + 8, little)]
      if (this.#way) position = this.#way(position)
      const [x, y] = position as [number, number]
      if (!Number.isFinite(x) || !Number.isFinite(y)) continue
      const near =
        last && Math.abs(x - last[0]!) < this.#tolerance && Math.abs(y - last[1]!) < this.#tolerance
      if (near && i < count - 1) continue
      this.#push(x, y)
      last = position
      taken++
    }
    if (taken > 0) this.#parts.push(this.#coordinates.length / 2)
  }

  #push(x: number, y: number): void {
    const target = this.#coordinates
    if (target.length + 2 > target.data.length) {
      const larger = new Float64Array(target.data.length * 2)
      larger.set(target.data)
      target.data = larger
    }
    target.data[target.length++] = x
    target.data[target.length++] = y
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
