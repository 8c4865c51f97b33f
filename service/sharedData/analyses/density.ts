/*
 * Spreads the value of each point over the mesh cells around it and adds up what overlaps. The
 * mesh size and the radius are both turned from ground metres into map metres before cells are
 * sought.
 */
import { Cells, Mesh } from './Mesh'
import type { AnalysisOrder } from './readOrder'
import { sizeOnMap, stretchAt } from './stretch'
import type { Areas, Points } from './types'

/** How much there is around each cell, by area. */
export function density(points: Points, order: AnalysisOrder, tell: (progress: number) => void): Areas {
  const { radius, area, isBell, isHexagonal, meshSize } = order
  const mesh = new Mesh(sizeOnMap(meshSize, points), isHexagonal)
  // The bell holds as much as the flat circle.
  const weigh = isBell ? (share: number) => 3 * (1 - share * share) ** 2 : () => 1
  // With a flat circle, a radius of 300 and an area of 1,000,000, one counted point adds about
  // 3.54 to each cell.
  const unit = area / (Math.PI * radius * radius)
  const cells = new Cells<number>()
  for (const [n, x] of points.x.entries()) {
    const [y, value] = [points.y[n]!, points.values[n]! * unit]
    const reach = radius * stretchAt(y)
    mesh.around(x, y, reach, (cell, distance) =>
      cells.set(cell, (cells.get(cell) ?? 0) + value * weigh(distance / reach)),
    )
    if (n % 256 === 0) tell(n / points.x.length)
  }
  return { values: [...cells.values()], ...mesh.shapes(cells) }
}
