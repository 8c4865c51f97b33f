import { separation } from './nearest'
import type { Line, Position } from './types'

export interface Crossing {
  position: Position
  /** On the segment from vertex `after` to the next one, at this way along the line. */
  after: number
  distance: number
}

/** Where a line meets another one, in the order of the line. Segments that end within `slack` of each other meet, too. */
export function crossings(line: Line, other: Line, slack = 0): Crossing[] {
  const found: Crossing[] = []
  let way = 0
  for (let after = 0; after + 1 < line.length; after++) {
    const [a, b] = [line[after], line[after + 1]]
    const here = other.slice(1).flatMap((d, n) => {
      const position = meeting(a, b, other[n], d, 1, slack)
      return position ? [{ position, after, distance: way + separation(a, position) }] : []
    })
    found.push(...here.sort((one, two) => one.distance - two.distance))
    way += separation(a, b)
  }
  return found.filter(({ distance }, n) => n === 0 || distance > found[n - 1].distance)
}

/**
 * Where the segments a–b and c–d meet; `reach` lets a–b go on behind b, that many times its length. Within `slack` beyond their
 * ends they meet, too: computed positions are true to a few digits only.
 */
export function meeting(
  a: Position,
  b: Position,
  c: Position,
  d: Position,
  reach = 1,
  slack = 0,
): Position | null {
  const [ux, uy, vx, vy] = [b[0] - a[0], b[1] - a[1], d[0] - c[0], d[1] - c[1]]
  const cross = ux * vy - uy * vx
  if (cross === 0) return null
  const share = ((c[0] - a[0]) * vy - (c[1] - a[1]) * vx) / cross
  const other = ((c[0] - a[0]) * uy - (c[1] - a[1]) * ux) / cross
  const more = slack && slack / Math.hypot(ux, uy)
  const otherMore = slack && slack / Math.hypot(vx, vy)
  if (share < -more || share > reach + more || other < -otherMore || other > 1 + otherMore) return null
  return [a[0] + share * ux, a[1] + share * uy]
}
