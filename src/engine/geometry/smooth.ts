import { isClosed } from './lines'
import type { Line, Position } from './types'

/** Bends a line softly through all its vertices, each edge in `pieces` steps. Surveyed vertices stay. */
export function smooth(line: Line, pieces: number): Line {
  if (line.length < 3) return line
  const last = line.length - 1
  const ring = isClosed(line)
  const before = (n: number) => (n > 0 ? line[n - 1] : ring ? line[last - 1] : line[0])
  const behind = (n: number) => (n < last ? line[n + 1] : ring ? line[1] : line[last])
  const result: Line = [line[0]]
  for (let n = 0; n < last; n++) {
    for (let step = 1; step < pieces; step++)
      result.push(between(before(n), line[n], line[n + 1], behind(n + 1), step / pieces))
    result.push(line[n + 1])
  }
  return result
}

/** The Catmull-Rom curve between `b` and `c`. */
function between(a: Position, b: Position, c: Position, d: Position, share: number): Position {
  const [t, tt, ttt] = [share, share ** 2, share ** 3]
  return b.map(
    (_, i) =>
      (2 * b[i] +
        (c[i] - a[i]) * t +
        (2 * a[i] - 5 * b[i] + 4 * c[i] - d[i]) * tt +
        (3 * b[i] - a[i] - 3 * c[i] + d[i]) * ttt) /
      2,
  )
}
