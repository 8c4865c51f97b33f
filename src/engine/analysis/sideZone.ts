import type { Shapes } from './Shapes'
import { regionOfRing } from './storedShape'

/**
 * Everything within `distance` of a line on its left (below 0: on its right), with flat ends: a strip along each segment
 * and a sector at each corner, united. The library's own one-sided zone loses parts beside tracks that tremble.
 */
export function sideZone(shapes: Shapes, line: Float64Array, distance: number, segments: number): number {
  const pieces: number[] = []
  const put = (...ring: number[]) => pieces.push(shapes.read(regionOfRing([...ring, ring[0], ring[1]])))
  const last = line.length - 2
  const isClosed = line[0] === line[last] && line[1] === line[last + 1]
  let before = isClosed
    ? Math.atan2(line[last + 1] - line[last - 1], line[last] - line[last - 2]) + Math.PI / 2
    : Number.NaN
  for (let n = 0; n < last; n += 2) {
    const [ax, ay, bx, by] = line.subarray(n, n + 4)
    if (ax === bx && ay === by) continue
    const angle = Math.atan2(by - ay, bx - ax) + Math.PI / 2
    const [x, y] = [distance * Math.cos(angle), distance * Math.sin(angle)]
    put(ax, ay, bx, by, bx + x, by + y, ax + x, ay + y)
    const turn = Math.atan2(Math.sin(angle - before), Math.cos(angle - before))
    // A corner leaves a gap on its outer side.
    if (turn * distance < 0) {
      const steps = Math.max(1, Math.ceil((Math.abs(turn) / Math.PI) * segments))
      const arc = Array.from({ length: steps + 1 }, (_, step) => before + (turn * step) / steps)
      put(ax, ay, ...arc.flatMap((way) => [ax + distance * Math.cos(way), ay + distance * Math.sin(way)]))
    }
    before = angle
  }
  return shapes.united(pieces.filter(Boolean))
}
