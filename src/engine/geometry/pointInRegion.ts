import { piecesOf, type Region } from './region'
import type { Line, Position } from './types'

/** Whether a region covers a position; its edge belongs to it, and so do the edges of its holes. */
export function pointInRegion(at: Position, region: Region): boolean {
  return piecesOf(region).some(([outer, ...holes]) => {
    const sides = [side(at, outer), ...holes.map((hole) => -side(at, hole))]
    return sides.includes(0) || sides.every((inside) => inside > 0)
  })
}

/** 1 inside the ring, −1 outside, 0 on it. */
function side([x, y]: Position, ring: Line): number {
  let inside = false
  for (let i = 1; i < ring.length; i++) {
    const [[ax, ay], [bx, by]] = [ring[i - 1], ring[i]]
    const turn = (bx - ax) * (y - ay) - (x - ax) * (by - ay)
    const between =
      x >= Math.min(ax, bx) && x <= Math.max(ax, bx) && y >= Math.min(ay, by) && y <= Math.max(ay, by)
    if (turn === 0 && between) return 0
    if (ay > y !== by > y && turn > 0 === by > ay) inside = !inside
  }
  return inside ? 1 : -1
}
