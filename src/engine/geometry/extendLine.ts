import { meeting } from './crossings'
import { nearestOnLine, separation } from './nearest'
import type { Line, Position } from './types'

/** Lets the end nearest to `at` run straight on to a base line. Where it would never meet it, nothing changes. */
export function extendLine(line: Line, base: Line, at: Position): Line {
  const { distance, length } = nearestOnLine(line, at)
  if (distance < length / 2) return extendEnd(line.toReversed(), base).toReversed()
  return extendEnd(line, base)
}

function extendEnd(line: Line, base: Line): Line {
  const [before, end] = line.slice(-2)
  const meetings = base
    .slice(1)
    .map((d, n) => meeting(before, end, base[n], d, Number.POSITIVE_INFINITY))
    .filter((position) => position !== null)
    .filter((position) => separation(before, position) > separation(before, end))
    .sort((a, b) => separation(before, a) - separation(before, b))
  return meetings.length > 0 ? [...line, meetings[0]] : line
}
