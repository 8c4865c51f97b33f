import earcut from 'earcut'
import type { Position } from '@/engine/geometry/types'

/** Colours as the format counts them: by light, not by what the eye sees. */
const linear = (color: string, light: number) =>
  [1, 3, 5].map((at) =>
    Math.min(255, 255 * ((Number.parseInt(color.slice(at, at + 2), 16) * light) / 255) ** 2.2),
  )

/** Coloured surfaces in metres east, north and up. Light and shade are in the colours. */
export class Mesh {
  readonly positions: number[] = []
  readonly colors: number[] = []
  readonly indices: number[] = []

  /** A flat shape with its corners to the left round, seen from outside. */
  add(corners: Position[], color: string, light = lightOn(corners)): this {
    const first = this.positions.length / 3
    for (const corner of corners) this.#put(corner, color, light)
    for (let n = 2; n < corners.length; n++) this.indices.push(first, first + n - 1, first + n)
    return this
  }

  /** A region that lies on the ground or water. */
  cover(ring: Position[], color: string): this {
    const first = this.positions.length / 3
    for (const corner of ring) this.#put(corner, color, 1)
    for (const corner of earcut(ring.flat(), [], 3)) this.indices.push(first + corner)
    return this
  }

  /** A body between two outlines with as many corners each. */
  body(below: Position[], above: Position[], color: string, top = color): this {
    below.forEach((from, n) => {
      const next = (n + 1) % below.length
      this.add([from, below[next]!, above[next]!, above[n]!], color)
    })
    return this.add(above, top)
  }

  /** The format has its second axis up; models look along the third, which is east here. */
  #put([east, north, up]: Position, color: string, light: number): void {
    this.positions.push(north!, up!, east!)
    this.colors.push(...linear(color, light), 255)
  }
}

export function lightOn([a, b, c]: Position[]): number {
  const [u, v] = [b!, c!].map((corner) => corner.map((part, axis) => part - a![axis]!))
  const [x, y, z] = [
    u![1]! * v![2]! - u![2]! * v![1]!,
    u![2]! * v![0]! - u![0]! * v![2]!,
    u![0]! * v![1]! - u![1]! * v![0]!,
  ]
  const length = Math.hypot(x, y, z) || 1
  return 0.62 + (0.38 * z - 0.14 * x - 0.2 * y) / length
}
