/** What a line or a region on the ground measures, up hill and down dale. */
import geodesic from 'geographiclib-geodesic'
import { boundsOf } from '../geometry/bounds'
import { pointInRegion } from '../geometry/pointInRegion'
import { regionArea } from '../geometry/regionArea'
import type { Line, Position } from '../geometry/types'
import { metresPerDegree } from '../roads/metresPerDegree'
import type { Ground } from './groundBelow'

const { WGS84 } = geodesic.Geodesic
/** Pieces of one leg at the most, and samples on each side of a region. */
const [mostPieces, samples] = [2000, 64]

/** Metres along a line of longitudes and latitudes. Without heights the ground is flat. */
export function groundLength(line: Line, ground: Ground | null): number {
  let length = 0
  for (let n = 1; n < line.length; n++) {
    const [[ax, ay], [bx, by]] = [line[n - 1], line[n]]
    const way = WGS84.InverseLine(ay, ax, by, bx)
    const count = ground ? Math.min(mostPieces, Math.max(1, Math.ceil(way.s13 / ground.step))) : 1
    let last = ground?.heightAt([ax, ay]) ?? 0
    for (let piece = 1; piece <= count; piece++) {
      const { lon2, lat2 } = way.Position((way.s13 * piece) / count)
      const height = ground?.heightAt([lon2!, lat2!]) ?? 0
      // Beyond the grid nobody knows a slope.
      length += Math.hypot(way.s13 / count, height - last || 0)
      last = height
    }
  }
  return length
}

/** Square metres of what a line of longitudes and latitudes goes round. */
export function groundArea(line: Line, ground: Ground | null): number {
  if (line.length < 3) return 0
  const region = { type: 'Polygon' as const, coordinates: [[...line, line[0]]] }
  return regionArea(region) * (ground ? steepness(region, ground) : 1)
}

/** How much larger the ground is than its picture on a map, on an average. */
function steepness(region: Parameters<typeof regionArea>[0], { heightAt, step }: Ground): number {
  const { left, bottom, right, top } = boundsOf(region)
  const [across, up] = metresPerDegree((bottom + top) / 2)
  let [sum, count] = [0, 0]
  const rise = ([x, y]: Position, dx: number, dy: number) =>
    (heightAt([x + dx / across, y + dy / up]) - heightAt([x - dx / across, y - dy / up])) / step || 0
  for (let n = 0; n < samples * samples; n++) {
    const x = left + ((right - left) * ((n % samples) + 0.5)) / samples
    const y = bottom + ((top - bottom) * (Math.floor(n / samples) + 0.5)) / samples
    if (!pointInRegion([x, y], region)) continue
    sum += Math.hypot(1, rise([x, y], step / 2, 0), rise([x, y], 0, step / 2))
    count++
  }
  return count ? sum / count : 1
}
