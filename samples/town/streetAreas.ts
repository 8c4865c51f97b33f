/*
 * Turns the centre line of each road into a polygon: every point, taken in metres, becomes a left
 * and a right one half the width away, and the two sides are joined into a ring in degrees.
 */
import type { Feature } from '@/engine/data/types'
import type { Position } from '@/engine/geometry/types'
import { metres, positionsOf } from './plane'

/** The ground that each road takes, to its true width. */
export function streetAreas(roads: Omit<Feature, 'id'>[]): Omit<Feature, 'id'>[] {
  return roads.map(({ geometry, values }) => {
    const half = Number(values.width) / 2
    const line = positionsOf(geometry).map(metres.from)
    const edge = line.map((at, place): [Position, Position] => {
      const before = line[Math.max(0, place - 1)]!
      const after = line[Math.min(line.length - 1, place + 1)]!
      const length = Math.hypot(after[0] - before[0], after[1] - before[1])
      // A road 6 wide that runs east has east 3 and up 0, so its sides lie 3 north and 3 south.
      const [east, up] = [((after[0] - before[0]) / length) * half, ((after[1] - before[1]) / length) * half]
      // Roads reach into each other where they meet.
      const along = place === 0 ? -1 : place === line.length - 1 ? 1 : 0
      const [x, y] = [at[0] + along * east, at[1] + along * up]
      return [
        [x - up, y + east],
        [x + up, y - east],
      ]
    })
    // Reversed, the right side leads back to the start, so the ring doesn't cross itself.
    const ring = [...edge.map(([left]) => left), ...edge.map(([, right]) => right).reverse()]
    const coordinates = [[...ring, ring[0]!].map(metres.to)]
    return { geometry: { type: 'Polygon', coordinates }, values: { class: values.class ?? null } }
  })
}
