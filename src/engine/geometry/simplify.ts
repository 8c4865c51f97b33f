/*
 * Simplifies by the Douglas–Peucker method: a span between two kept vertices is split at its
 * farthest vertex until none lies beyond the tolerance. Open spans wait on a list instead of in
 * recursive calls, so a long line can't exhaust the call stack.
 */
import type { Line, Position } from './types'

/**
 * Leaves out positions that the line can do without: nothing moves by more than `tolerance`. The ends stay,
 * and a ring keeps three corners.
 */
export function simplify(line: Line, tolerance: number): Line {
  const kept = new Uint8Array(line.length)
  const last = line.length - 1
  kept[0] = kept[last] = 1
  const spans = [[0, last]]
  for (let span = spans.pop(); span; span = spans.pop()) {
    const [from, to] = span
    const far = farthest(line, from, to)
    // A span with nothing between its ends has `away` 0 and stops here, even at tolerance 0.
    if (far.away <= tolerance) continue
    kept[far.vertex] = 1
    spans.push([from, far.vertex], [far.vertex, to])
  }
  const result = line.filter((_, n) => kept[n])
  const isRing = line.length > 3 && line[0][0] === line[last][0] && line[0][1] === line[last][1]
  // A closed ring needs four positions, the first one twice. With fewer left, the given line
  // itself is returned, not a copy.
  return isRing && result.length < 4 ? line : result
}

function farthest(line: Line, from: number, to: number): { vertex: number; away: number } {
  let best = { vertex: from, away: 0 }
  for (let n = from + 1; n < to; n++) {
    const away = awayFromSegment(line[n], line[from], line[to])
    if (away > best.away) best = { vertex: n, away }
  }
  return best
}

function awayFromSegment([x, y]: Position, [ax, ay]: Position, [bx, by]: Position): number {
  const [dx, dy] = [bx - ax, by - ay]
  // The first span of a ring has equal ends: 0 / 0 is NaN, and `|| 0` turns it into the distance
  // from that one point.
  const share = Math.min(1, Math.max(0, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy) || 0))
  return Math.hypot(ax + share * dx - x, ay + share * dy - y)
}
