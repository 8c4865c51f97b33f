/*
 * Looks first for a vertex of the geometry inside the region, then for overlap without one, and
 * last for edges that meet.
 */
import { meeting } from './crossings'
import { linesOf } from './lines'
import { pointInRegion } from './pointInRegion'
import { isRegion, type Region } from './region'
import type { Geometry } from './types'

/** Whether a geometry and a region have any place in common. */
export function meets(geometry: Geometry, region: Region): boolean {
  const lines = linesOf(geometry)
  if (lines.some((line) => line.some((position) => pointInRegion(position, region)))) return true
  const [outline] = linesOf(region)
  if (isRegion(geometry) && pointInRegion(outline[0], geometry)) return true
  const edges = linesOf(region).flatMap((ring) => ring.slice(1).map((end, n) => [ring[n], end]))
  // A line can run right through the region with both ends outside. Single points have no segments
  // and give false here.
  return lines.some((line) =>
    line.slice(1).some((end, n) => edges.some(([a, b]) => meeting(line[n], end, a, b) !== null)),
  )
}
