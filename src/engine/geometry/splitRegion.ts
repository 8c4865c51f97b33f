import { geos } from './geos'
import { planeArea } from './planeArea'
import { pointInRegion } from './pointInRegion'
import { piecesOf, type Region, regionOf } from './region'
import type { Line, Rings } from './types'

/**
 * Cuts a region along a line: one region for each part, the largest first. What the line doesn't cut through
 * stays with the largest. A line that cuts nothing off answers the region alone.
 */
export async function splitRegion(region: Region, line: Line): Promise<Region[]> {
  const engine = await geos()
  const uncut: Rings[] = []
  const parts: Rings[] = []
  for (const piece of engine.repair(piecesOf(region))) {
    const whole: Region = { type: 'Polygon', coordinates: piece }
    const found = engine.faces([...piece, line]).filter((face) => pointInRegion(engine.inside(face), whole))
    if (found.length > 1) parts.push(...found)
    else uncut.push(piece)
  }
  if (parts.length === 0) return [region]
  const [largest, ...others] = parts.sort((a, b) => planeArea(b) - planeArea(a))
  return [regionOf([largest, ...uncut])!, ...others.map((part) => regionOf([part])!)]
}
