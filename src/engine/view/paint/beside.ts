/** Where a point lies beside what is drawn, in layout units. */
import type { Trail } from '../../symbols/drawLine'

/**
 * Measures to the nearest point of each segment, pulled back to an end where the foot falls
 * outside; without positions it gives Infinity.
 */
export function awayFromTrail({ points, start, end }: Trail, x: number, y: number): number {
  let away = Infinity
  for (let n = start; n < end; n++) {
    // The last position follows itself, so a single one still counts as a point.
    const next = Math.min(n + 1, end - 1)
    const [left, top] = [points[2 * n], points[2 * n + 1]]
    const [dx, dy] = [points[2 * next] - left, points[2 * next + 1] - top]
    const share = ((x - left) * dx + (y - top) * dy) / (dx * dx + dy * dy || 1)
    const on = Math.max(0, Math.min(1, share))
    away = Math.min(away, Math.hypot(left + dx * on - x, top + dy * on - y))
  }
  return away
}

/** Whether rings, filled even-odd, cover a point. */
export function isWithin(rings: readonly Trail[], x: number, y: number): boolean {
  let inside = false
  for (const { points, start, end } of rings)
    for (let n = start, last = end - 1; n < end; last = n++) {
      const [from, to] = [points[2 * last + 1], points[2 * n + 1]]
      // Counting one end of an edge but not the other keeps shared corners from counting twice,
      // and level edges never reach the division.
      if (from > y === to > y) continue
      const crossing = points[2 * last] + ((points[2 * n] - points[2 * last]) * (y - from)) / (to - from)
      if (crossing > x) inside = !inside
    }
  return inside
}
