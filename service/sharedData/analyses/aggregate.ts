import Flatbush from 'flatbush'
import { DataError } from '@/engine/data/DataError'
import { boundsOf } from '@/engine/geometry/bounds'
import { pointInRegion } from '@/engine/geometry/pointInRegion'
import { piecesOf, type Region } from '@/engine/geometry/region'
import { Cells, Mesh } from './Mesh'
import type { AnalysisOrder, Statistic } from './readOrder'
import { Summary } from './Summary'
import { sizeOnMap } from './stretch'
import type { Areas, Points, Ring } from './types'

/** What the points in each cell come to. */
export function aggregateInMesh(
  points: Points,
  { meshSize, isHexagonal }: AnalysisOrder,
  statistic: Statistic,
): Areas {
  const mesh = new Mesh(sizeOnMap(meshSize, points), isHexagonal)
  const cells = new Cells<Summary>()
  for (const [n, x] of points.x.entries()) {
    const cell = mesh.at(x, points.y[n]!)
    const summary = cells.get(cell) ?? new Summary()
    if (!summary.count) cells.set(cell, summary)
    summary.add(points.values[n]!)
  }
  return { values: Array.from(cells.values(), (summary) => summary[statistic]), ...mesh.shapes(cells) }
}

/**
 * What the points in each region come to; regions without any are left out. Out of several datasets with regions, the one
 * counts that divides the points most coarsely, as districts do, and leaves hardly any of them out.
 */
export function aggregateInRegions(
  points: Points,
  datasets: readonly (readonly Region[])[],
  statistic: Statistic,
): Areas {
  const all = datasets.map((regions) => summarised(points, regions)).filter(({ covered }) => covered)
  const most = Math.max(...all.map(({ covered }) => covered))
  const good = all.filter(({ covered }) => covered > 0.95 * most)
  // A single region divides nothing.
  const sizeOf = ({ found }: (typeof all)[number]) => (found.length === 1 ? Infinity : found.length)
  const [best] = good.sort((one, other) => sizeOf(one) - sizeOf(other))
  if (!best) throw new DataError('NoRegions', 'No point lies in a region')
  return {
    values: best.found.map(({ summary }) => summary[statistic]),
    regions: best.found.map(({ region }) => ringsOf(region)),
  }
}

/** `covered`: how many points lie in any of the regions. */
function summarised({ x, y, values }: Points, regions: readonly Region[]) {
  const all = regions.map((region) => ({ region, summary: new Summary() }))
  const index = new Flatbush(regions.length)
  for (const { left, bottom, right, top } of regions.map(boundsOf)) index.add(left, bottom, right, top)
  index.finish()
  let covered = 0
  for (const [n, value] of values.entries()) {
    const place = [x[n]!, y[n]!]
    const around = index.search(x[n]!, y[n]!, x[n]!, y[n]!).filter((at) => pointInRegion(place, regions[at]!))
    if (around.length) covered++
    for (const at of around) all[at]!.summary.add(value)
  }
  return { covered, found: all.filter(({ summary }) => summary.count) }
}

const ringsOf = (region: Region): Ring[] =>
  piecesOf(region).flatMap((rings) => rings.map((ring) => ring.flatMap(([x, y]) => [x!, y!])))
