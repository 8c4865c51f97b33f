import { type Box, surest } from './Box'

/** Each cell of a grid says how likely each class is, then how far away each of the four sides is. */
const classes = 80
const steps = 11
const cellSize = classes + 4 * steps

interface Limits {
  /** Below this score nothing counts. */
  least?: number
  /** Boxes that share more than this are one thing. */
  overlap?: number
}

const sigmoid = (x: number) => 1 / (1 + Math.exp(-x))

/** What the built-in model has found, the surest first. */
export function readThings(
  grids: readonly Float32Array[],
  { least = 0.4, overlap = 0.5 }: Limits = {},
): Box[] {
  const floor = Math.log(least / (1 - least))
  const found = grids.flatMap((grid) => {
    const size = Math.sqrt(grid.length / cellSize)
    const boxes: Box[] = []
    for (let cell = 0; cell < size * size; cell++) {
      const values = grid.subarray(cell * cellSize, (cell + 1) * cellSize)
      let label = 0
      for (let i = 1; i < classes; i++) if (values[i]! > values[label]!) label = i
      if (values[label]! < floor) continue
      const x = ((cell % size) + 0.5) / size
      const y = (Math.floor(cell / size) + 0.5) / size
      const [left, top, right, bottom] = [0, 1, 2, 3].map((side) => distance(values, side) / size) as Sides
      boxes.push({
        ...{ label, score: sigmoid(values[label]!) },
        ...{ left: x - left, top: y - top, right: x + right, bottom: y + bottom },
      })
    }
    return boxes
  })
  return surest(found, overlap)
}

type Sides = [number, number, number, number]

/** In cells: the mean of the steps, each as heavy as it is likely. */
function distance(values: Float32Array, side: number): number {
  const start = classes + side * steps
  const weights = Array.from(values.subarray(start, start + steps), Math.exp)
  const sum = weights.reduce((total, weight) => total + weight)
  return weights.reduce((total, weight, step) => total + weight * step, 0) / sum
}
