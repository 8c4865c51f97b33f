import type { Bounds } from '../../../geometry/types'

/** Codes of well-known binary; heights add a thousand, measures two. */
const wkb = { Point: 1, LineString: 2, Polygon: 3, MultiPoint: 4, MultiLineString: 5, MultiPolygon: 6 }

/** Positions as plain numbers. Part i has the positions `starts[i]` to `starts[i + 1]`. */
export interface Positions {
  count: number
  xy: Float64Array
  /** Absent: the shape is flat. */
  heights?: Float64Array
  /** Absent: there are none. NaN: no measure at this position. */
  measures?: Float64Array
  starts: ArrayLike<number>
}

/** Writes shapes as a data file keeps them, over and over into the same room. */
export class ShapePacker {
  #bytes = new Uint8Array(1 << 12)
  #view = new DataView(this.#bytes.buffer)
  #at = 0
  #positions: Positions = { count: 0, xy: new Float64Array(0), starts: [] }
  /** How far all shapes reach that were written so far; null before the first. */
  reach: Bounds | null = null

  point(positions: Positions, srsId: number): Uint8Array {
    this.#begin(positions, srsId, false)
    this.#point(0)
    return this.#bytes.subarray(0, this.#at)
  }

  points(positions: Positions, srsId: number): Uint8Array {
    this.#begin(positions, srsId, true)
    this.#kind(wkb.MultiPoint, positions.count)
    for (let place = 0; place < positions.count; place++) this.#point(place)
    return this.#bytes.subarray(0, this.#at)
  }

  lines(positions: Positions, srsId: number): Uint8Array {
    const count = positions.starts.length - 1
    this.#begin(positions, srsId, true)
    this.#kind(wkb.MultiLineString, count)
    for (let part = 0; part < count; part++) {
      this.#kind(wkb.LineString)
      this.#part(part)
    }
    return this.#bytes.subarray(0, this.#at)
  }

  /** Each area names its rings, the outer one first. */
  areas(positions: Positions, areas: number[][], srsId: number): Uint8Array {
    this.#begin(positions, srsId, true)
    this.#kind(wkb.MultiPolygon, areas.length)
    for (const rings of areas) {
      this.#kind(wkb.Polygon, rings.length)
      for (const ring of rings) this.#part(ring)
    }
    return this.#bytes.subarray(0, this.#at)
  }

  /** The header: "GP", version 0, little-endian, with or without the shape's box. */
  #begin(positions: Positions, srsId: number, hasBox: boolean): void {
    const most = 64 + (positions.starts.length + 1) * 32 + positions.count * 40
    if (most > this.#bytes.length) {
      this.#bytes = new Uint8Array(most * 2)
      this.#view = new DataView(this.#bytes.buffer)
    }
    this.#positions = positions
    this.#bytes.set([0x47, 0x50, 0, hasBox ? 3 : 1])
    this.#view.setInt32(4, srsId, true)
    this.#at = 8
    const { left, right, bottom, top } = boxOf(positions)
    if (hasBox) for (const side of [left, right, bottom, top]) this.#real(side)
    const reach = this.reach ?? { left, right, bottom, top }
    if (left < reach.left) reach.left = left
    if (right > reach.right) reach.right = right
    if (bottom < reach.bottom) reach.bottom = bottom
    if (top > reach.top) reach.top = top
    this.reach = reach
  }

  #kind(code: number, count?: number): void {
    this.#bytes[this.#at] = 1
    const { heights, measures } = this.#positions
    this.#view.setUint32(this.#at + 1, code + (heights ? 1000 : 0) + (measures ? 2000 : 0), true)
    this.#at += 5
    if (count !== undefined) this.#whole(count)
  }

  #whole(number: number): void {
    this.#view.setUint32(this.#at, number, true)
    this.#at += 4
  }

  #real(number: number): void {
    this.#view.setFloat64(this.#at, number, true)
    this.#at += 8
  }

  #point(place: number): void {
    this.#kind(wkb.Point)
    this.#copy(place, place + 1)
  }

  #part(part: number): void {
    const { starts } = this.#positions
    this.#whole(starts[part + 1]! - starts[part]!)
    this.#copy(starts[part]!, starts[part + 1]!)
  }

  #copy(from: number, to: number): void {
    const { xy, heights, measures } = this.#positions
    if (heights || measures)
      for (let i = from; i < to; i++) {
        this.#real(xy[2 * i]!)
        this.#real(xy[2 * i + 1]!)
        if (heights) this.#real(heights[i]!)
        if (measures) this.#real(measures[i]!)
      }
    else {
      this.#bytes.set(new Uint8Array(xy.buffer, xy.byteOffset + from * 16, (to - from) * 16), this.#at)
      this.#at += (to - from) * 16
    }
  }
}

function boxOf({ xy, count }: Positions): Bounds {
  let [left, right, bottom, top] = [Infinity, -Infinity, Infinity, -Infinity]
  for (let i = 0; i < count; i++) {
    const x = xy[2 * i]!
    const y = xy[2 * i + 1]!
    if (x < left) left = x
    if (x > right) right = x
    if (y < bottom) bottom = y
    if (y > top) top = y
  }
  return { left, right, bottom, top }
}
