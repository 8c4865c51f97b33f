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

  /** A closed body out of rings, each turned by half a corner against the one below; light and shade melt into each other. */
  round(rings: Position[][], middle: Position, color: string): this {
    const first = this.positions.length / 3
    for (const corner of rings.flat()) {
      const [x, y, z] = corner.map((part, axis) => part - middle[axis]!)
      this.#put(corner, color, lightTowards([x!, y!, z! * 0.8]))
    }
    const count = rings[0]!.length
    const at = (ring: number, n: number) => first + ring * count + (n % count)
    for (let ring = 0; ring + 1 < rings.length; ring++)
      for (let n = 0; n < count; n++) {
        // The upper ring lies half a corner ahead, then half a corner behind.
        const shift = ring % 2
        const [a, b, c, d] = [
          at(ring, n),
          at(ring, n + 1),
          at(ring + 1, n + shift),
          at(ring + 1, n + 1 + shift),
        ]
        this.indices.push(a, b, c, b, d, c)
      }
    for (let n = 2; n < count; n++) {
      this.indices.push(at(0, 0), at(0, n), at(0, n - 1))
      this.indices.push(at(rings.length - 1, 0), at(rings.length - 1, n - 1), at(rings.length - 1, n))
    }
    return this
  }

  /** The format has its second axis up, and its third to the south. */
  #put([east, north, up]: Position, color: string, light: number): void {
    this.positions.push(east!, up!, -north!)
    this.colors.push(...linear(color, light), 255)
  }
}

function lightOn([a, b, c]: Position[]): number {
  const [u, v] = [b!, c!].map((corner) => corner.map((part, axis) => part - a![axis]!))
  return lightTowards([
    u![1]! * v![2]! - u![2]! * v![1]!,
    u![2]! * v![0]! - u![0]! * v![2]!,
    u![0]! * v![1]! - u![1]! * v![0]!,
  ])
}

/** The sun stands in the south-west. */
function lightTowards([x, y, z]: Position): number {
  return 0.62 + (0.38 * z! - 0.14 * x! - 0.2 * y!) / (Math.hypot(x!, y!, z!) || 1)
}
