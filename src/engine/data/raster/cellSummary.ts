import type { CellValues } from '../types'

/** Least, greatest and mean value and their deviation, as the file notes them for each tile; nulls without values. */
export function cellSummary(cells: CellValues): (number | null)[] {
  let [count, sum, squares] = [0, 0, 0]
  let [least, greatest] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const value of cells) {
    if (Number.isNaN(value)) continue
    count++
    sum += value
    squares += value * value
    if (value < least) least = value
    if (value > greatest) greatest = value
  }
  if (count === 0) return [null, null, null, null]
  const mean = sum / count
  return [least, greatest, mean, Math.sqrt(Math.max(0, squares / count - mean * mean))]
}
