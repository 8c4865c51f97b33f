import type { Growth } from './types'

const ways: Record<Growth, (value: number) => number> = {
  constant: (value) => value,
  // Begins at 0 and rises from there, so that small values are small and not upside down.
  logarithm: Math.log1p,
  squareRoot: Math.sqrt,
}

/** How large a value looks beside the one that has the size 1. Below zero it grows the other way. */
export function grown(value: number, whole: number, growth: Growth): number {
  const way = ways[growth]
  return whole > 0 ? (Math.sign(value) * way(Math.abs(value))) / way(whole) : 0
}
