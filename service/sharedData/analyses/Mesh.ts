import { DataError } from '@/engine/data/DataError'
import type { Areas, Ring } from './types'

/** More cells are none that somebody could tell apart on a map. */
const most = 200_000
/** Columns and rows are counted from the middle of this many. */
const half = 2 ** 25

/** Squares or hexagons without end. Every cell has a number. */
export class Mesh {
  readonly #corners: Ring
  readonly #width: number
  readonly #height: number
  /** Every other row of hexagons begins half a cell later. */
  readonly #shift: number

  constructor(size: number, isHexagonal: boolean) {
    const side = size / Math.sqrt(3)
    this.#width = size
    this.#height = isHexagonal ? 1.5 * side : size
    this.#shift = isHexagonal ? 0.5 : 0
    const [x, y] = [size / 2, isHexagonal ? side / 2 : size / 2]
    this.#corners = isHexagonal
      ? [0, side, x, y, x, -y, 0, -side, -x, -y, -x, y]
      : [-x, -y, x, -y, x, y, -x, y]
  }

  shapes(cells: ReadonlyMap<number, unknown>): Pick<Areas, 'corners' | 'middles'> {
    const middles: number[] = []
    for (const cell of cells.keys()) {
      const row = Math.floor(cell / (2 * half)) - half
      const column = (cell % (2 * half)) - half
      middles.push((column + 0.5 + this.#shiftOf(row)) * this.#width, (row + 0.5) * this.#height)
    }
    return { corners: this.#corners, middles }
  }

  /** The cell that a place lies in. */
  at(x: number, y: number): number {
    let [found, least] = [0, Infinity]
    this.#rows(x, y, this.#height, this.#width / 2, (cell, distance) => {
      if (distance < least) [found, least] = [cell, distance]
    })
    return found
  }

  /** Calls for each cell whose middle lies no farther away, and for the one that the place lies in. */
  around(x: number, y: number, reach: number, take: (cell: number, distance: number) => void): void {
    if ((4 * reach * reach) / (this.#width * this.#height) > most) throw tooFine()
    const own = this.at(x, y)
    let isOwnNear = false
    this.#rows(x, y, reach, reach, (cell, distance) => {
      if (distance > reach) return
      isOwnNear ||= cell === own
      take(cell, distance)
    })
    if (!isOwnNear) take(own, reach)
  }

  #rows(x: number, y: number, up: number, across: number, take: (cell: number, distance: number) => void) {
    const last = Math.floor((y + up) / this.#height)
    for (let row = Math.floor((y - up) / this.#height); row <= last; row++) {
      const start = this.#shiftOf(row)
      const end = Math.floor((x + across) / this.#width - start)
      for (let column = Math.floor((x - across) / this.#width - start); column <= end; column++) {
        if (Math.max(Math.abs(column), Math.abs(row)) >= half) throw tooFine()
        const [dx, dy] = [(column + 0.5 + start) * this.#width - x, (row + 0.5) * this.#height - y]
        take((row + half) * 2 * half + column + half, Math.sqrt(dx * dx + dy * dy))
      }
    }
  }

  #shiftOf = (row: number) => (row % 2 === 0 ? 0 : this.#shift)
}

const tooFine = () => new DataError('TooManyValues', 'These are too many cells')

/** A value for each cell that has one. */
export class Cells<Value> extends Map<number, Value> {
  override set(cell: number, value: Value): this {
    if (this.size >= most && !this.has(cell)) throw tooFine()
    return super.set(cell, value)
  }
}
