import { DataError } from '../data/DataError'
import type { GraphForm, Growth } from './types'

const ways: Record<Growth, (value: number) => number> = {
  constant: (value) => value,
  // Begins at 0 and rises from there, so that small values are small and not upside down.
  logarithm: Math.log1p,
  squareRoot: Math.sqrt,
}

/** Round things are compared by their areas, all others by their heights. */
export const usualGrowth = (form: GraphForm): Growth =>
  /pie|ring|rose/.test(form) ? 'squareRoot' : 'constant'

/** Refuses a growth for symbols that can't show all these values: nothing has a size below zero. */
export function checkGrowth(growth: Growth, values: Float64Array): void {
  const below = growth === 'logarithm' && values.find((value) => value < 0)
  if (below) throw new DataError('Negative', `${below} has no logarithm`)
}

/** How large a value looks beside the one that has the size 1. Below zero it grows the other way. */
export function grown(value: number, whole: number, growth: Growth): number {
  const way = ways[growth]
  return whole > 0 ? (Math.sign(value) * way(Math.abs(value))) / way(whole) : 0
}
