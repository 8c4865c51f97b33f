import type { Points } from './types'

/** Of the earth as web maps see it, in metres. */
const earth = 6_378_137

/** How many metres of a web map are one of the ground there. */
export const stretchAt = (y: number): number => Math.cosh(y / earth)

/** Cells are all alike on the map, so they have their true size in the middle of the points. */
export function sizeOnMap(size: number, { y }: Points): number {
  let [bottom, top] = [Infinity, -Infinity]
  for (const each of y) [bottom, top] = [Math.min(bottom, each), Math.max(top, each)]
  return size * stretchAt((bottom + top) / 2)
}
