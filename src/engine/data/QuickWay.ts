import type { Bounds, Position } from '../geometry/types'

export type Way = ((position: Position) => Position) | null

/** Steps of the grid to a side, the second for ways that bend more. What bends more still is taken exactly. */
const gridSteps = [16, 64]

/**
 * Takes positions to another coordinate system fast enough to draw by: inside the area it knows the way at the
 * corners of a grid and goes straight between them, wherever that is off by less than `tolerance`.
 */
export class QuickWay {
  x = 0
  y = 0
  readonly #way: Way
  readonly #area: Bounds
  #steps = 0
  #corners = new Float64Array(0)

  constructor(way: Way, area: Bounds, tolerance: number) {
    this.#way = way
    this.#area = area
    if (!way || !(area.right > area.left && area.top > area.bottom)) return
    for (const steps of gridSteps) {
      this.#prepare(way, steps)
      if (this.#isGood(way, tolerance)) return
    }
    this.#steps = 0
  }

  /** Leaves the answer in `x` and `y`. */
  move(x: number, y: number): void {
    if (!this.#way) {
      this.x = x
      this.y = y
      return
    }
    const steps = this.#steps
    const { left, bottom, right, top } = this.#area
    const across = ((x - left) / (right - left)) * steps
    const up = ((y - bottom) / (top - bottom)) * steps
    if (!(across >= 0 && up >= 0 && across < steps && up < steps)) {
      const [a, b] = this.#way([x, y])
      this.x = a!
      this.y = b!
      return
    }
    const column = Math.floor(across)
    const row = Math.floor(up)
    const [u, v] = [across - column, up - row]
    const corners = this.#corners
    const low = (row * (steps + 1) + column) * 2
    const high = low + (steps + 1) * 2
    const [a, b, c, d] = [(1 - u) * (1 - v), u * (1 - v), (1 - u) * v, u * v]
    this.x = corners[low]! * a + corners[low + 2]! * b + corners[high]! * c + corners[high + 2]! * d
    this.y = corners[low + 1]! * a + corners[low + 3]! * b + corners[high + 1]! * c + corners[high + 3]! * d
  }

  #prepare(way: NonNullable<Way>, steps: number): void {
    const { left, bottom, right, top } = this.#area
    this.#steps = steps
    this.#corners = new Float64Array((steps + 1) ** 2 * 2)
    for (let row = 0, at = 0; row <= steps; row++)
      for (let column = 0; column <= steps; column++) {
        const x = left + ((right - left) * column) / steps
        const [a, b] = way([x, bottom + ((top - bottom) * row) / steps])
        this.#corners[at++] = a!
        this.#corners[at++] = b!
      }
  }

  /** Looks at the middle of every cell, where the straight way is farthest off. */
  #isGood(way: NonNullable<Way>, tolerance: number): boolean {
    const { left, bottom, right, top } = this.#area
    const steps = this.#steps
    for (let row = 0; row < steps; row++)
      for (let column = 0; column < steps; column++) {
        const x = left + ((right - left) * (column + 0.5)) / steps
        const y = bottom + ((top - bottom) * (row + 0.5)) / steps
        const [a, b] = way([x, y])
        this.move(x, y)
        if (!(Math.abs(a! - this.x) <= tolerance && Math.abs(b! - this.y) <= tolerance)) return false
      }
    return true
  }
}
