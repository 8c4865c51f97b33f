import { meeting } from './crossings'
import { nearestOnLine, separation } from './nearest'
import type { Line, Position } from './types'

/**
 * Lets the end nearest to `at` run straight on to a base line. Where it would never meet it, or gain no more than `tolerance`,
 * nothing changes.
 */
export function extendLine(line: Line, base: Line, at: Position, tolerance = 0): Line {
  const { distance, length } = nearestOnLine(line, at)
  if (distance < length / 2) return extendEnd(line.toReversed(), base, tolerance).toReversed()
  return extendEnd(line, base, tolerance)
}

function extendEnd(line: Line, base: Line, slack: number): Line {
  const [before, end] = line.slice(-2)
  const meetings = base
    .slice(1)
    .map((d, n) => meeting(before, end, base[n], d, Number.POSITIVE_INFINITY, slack))
    .filter((position) => position !== null)
    .filter((position) => separation(before, position) > separation(before, end) + slack)
    .sort((a, b) => separation(before, a) - separation(before, b))
  return meetings.length > 0 ? [...line, meetings[0]] : line
}
