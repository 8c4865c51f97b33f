/** An upright rectangle in layout units: left, top, right, bottom. */
export type Box = [left: number, top: number, right: number, bottom: number]

const cell = 64
/** Layout units that stay free around each text. */
const gap = 2

/** Keeps which parts of a picture are taken by texts. */
export class Room {
  readonly #cells = new Map<number, Box[]>()

  /** Takes the box when nothing lies there yet. */
  take(box: Box): boolean {
    const keys = cellsOf(box)
    if (keys.some((key) => this.#cells.get(key)?.some((other) => meet(other, box)))) return false
    for (const key of keys) {
      const boxes = this.#cells.get(key)
      if (boxes) boxes.push(box)
      else this.#cells.set(key, [box])
    }
    return true
  }
}

const meet = (a: Box, b: Box) => a[0] < b[2] && b[0] < a[2] && a[1] < b[3] && b[1] < a[3]

function cellsOf([left, top, right, bottom]: Box): number[] {
  const keys: number[] = []
  for (let row = Math.floor(top / cell); row <= bottom / cell; row++)
    for (let column = Math.floor(left / cell); column <= right / cell; column++)
      keys.push(row * 4096 + column)
  return keys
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
