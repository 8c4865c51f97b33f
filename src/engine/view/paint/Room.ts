import { type Camera, toScreen } from '../camera'

/** An upright rectangle in layout units: left, top, right, bottom. */
export type Box = [left: number, top: number, right: number, bottom: number]

const cell = 4
/** Layout units that stay free around each text. */
const gap = 2

/**
 * Keeps which parts of a picture are taken, in small squares. These lie fast on the map, not on the screen: what has room
 * keeps it while the map is moved.
 */
export class Room {
  readonly #left: number
  readonly #top: number
  readonly #columns: number
  readonly #rows: number
  readonly #taken: Uint8Array

  constructor(camera: Camera) {
    const { x, y } = toScreen(camera, [0, 0])
    this.#left = (x % cell) - cell
    this.#top = (y % cell) - cell
    this.#columns = Math.ceil(camera.width / cell) + 2
    this.#rows = Math.ceil(camera.height / cell) + 2
    this.#taken = new Uint8Array(this.#columns * this.#rows)
  }

  /** Takes the box when nothing lies there yet. What can't be seen finds no room. */
  take(box: Box): boolean {
    if (!this.isFree(box)) return false
    this.cover(box)
    return true
  }

  /** Takes the box from all who come later, whoever has it already. */
  cover(box: Box): void {
    const [from, to, first, last] = this.#cells(box)
    for (let row = first; row < last; row++)
      if (from < to) this.#taken.fill(1, row * this.#columns + from, row * this.#columns + to)
  }

  isFree(box: Box): boolean {
    const [from, to, first, last] = this.#cells(box)
    if (from >= to || first >= last) return false
    for (let row = first; row < last; row++)
      for (let at = row * this.#columns + from, end = at + to - from; at < end; at++)
        if (this.#taken[at]) return false
    return true
  }

  #cells([left, top, right, bottom]: Box): [from: number, to: number, first: number, last: number] {
    const from = Math.max(0, Math.floor((left - this.#left) / cell))
    const to = Math.min(this.#columns, Math.ceil((right - this.#left) / cell))
    const first = Math.max(0, Math.floor((top - this.#top) / cell))
    const last = Math.min(this.#rows, Math.ceil((bottom - this.#top) / cell))
    return [from, to, first, last]
  }
}

/** The upright box around a rectangle that is turned about (x, y). */
export function turnedBox(
  x: number,
  y: number,
  [left, top]: [number, number],
  width: number,
  height: number,
  turn: number,
): Box {
  const cos = Math.cos(turn)
  const sin = Math.sin(turn)
  const corners = [
    [left, top],
    [left + width, top],
    [left, top + height],
    [left + width, top + height],
  ].map(([u, v]) => [x + u * cos - v * sin, y + u * sin + v * cos])
  const xs = corners.map((corner) => corner[0])
  const ys = corners.map((corner) => corner[1])
  return [Math.min(...xs) - gap, Math.min(...ys) - gap, Math.max(...xs) + gap, Math.max(...ys) + gap]
}
