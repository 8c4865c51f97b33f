import type { CellValues } from '../data/types'

/** The value of a grid between its cells. Places are counted in cells; the middle of the first one is 0.5, 0.5. */
export type Sample = (cells: CellValues, width: number, height: number, x: number, y: number) => number

const nearest: Sample = (cells, width, height, x, y) => {
  const [column, row] = [Math.floor(x), Math.floor(y)]
  const isInside = column >= 0 && row >= 0 && column < width && row < height
  return isInside ? cells[row * width + column] : Number.NaN
}

/** `weightsAt` gives the shares of the cells in a row, of which the first lies `before` cells to the left. */
const smooth =
  (before: number, weightsAt: (part: number) => readonly number[]): Sample =>
  (cells, width, height, x, y) => {
    const plain = nearest(cells, width, height, x, y)
    if (Number.isNaN(plain)) return plain
    const [left, top] = [Math.floor(x - 0.5), Math.floor(y - 0.5)]
    const [across, down] = [weightsAt(x - 0.5 - left), weightsAt(y - 0.5 - top)]
    const inside = (place: number, size: number) => Math.min(size - 1, Math.max(0, place))
    let sum = 0
    for (let j = 0; j < down.length; j++) {
      const row = inside(top - before + j, height) * width
      for (let i = 0; i < across.length; i++)
        sum += down[j] * across[i] * cells[row + inside(left - before + i, width)]
    }
    // Beside an empty cell there is nothing to go between.
    return Number.isNaN(sum) ? plain : sum
  }

const bilinear = smooth(0, (t) => [1 - t, t])
const cubic = smooth(1, (t) => [
  ((2 - t) * t - 1) * t * 0.5,
  ((3 * t - 5) * t * t + 2) * 0.5,
  ((4 - 3 * t) * t + 1) * t * 0.5,
  (t - 1) * t * t * 0.5,
])

/** By the number that callers know them by. */
export const samples: readonly Sample[] = [nearest, bilinear, cubic]
