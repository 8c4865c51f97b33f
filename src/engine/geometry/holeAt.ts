import { pointInRegion } from './pointInRegion'
import { piecesOf, type Region } from './region'
import type { Position } from './types'

/** The hole of a region that holds a position, as a region of its own; null when it lies in none. */
export function holeAt(region: Region, at: Position): Region | null {
  for (const [, ...holes] of piecesOf(region)) {
    const hole = holes.find((ring) => pointInRegion(at, { type: 'Polygon', coordinates: [ring] }))
    if (hole) return { type: 'Polygon', coordinates: [hole] }
  }
  return null
}
