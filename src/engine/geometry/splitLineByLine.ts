/*
 * Follows the line from crossing to crossing and closes a part at each. This relies on `crossings`
 * giving them in order along the line.
 */
import { crossings } from './crossings'
import type { Line } from './types'

/** Cuts a line wherever another one crosses it. Touching at its ends changes nothing. */
export function splitLineByLine(line: Line, knife: Line): Line[] {
  const parts: Line[] = []
  let part: Line = [line[0]]
  let next = 1
  for (const { position, after } of crossings(line, knife)) {
    // `concat` takes the slice as one argument; spreading a very long one into `push` would
    // overflow the stack.
    part = part.concat(line.slice(next, after + 1))
    next = after + 1
    if (!same(part[part.length - 1], position)) part.push(position)
    // A crossing at the very start leaves one position, which is no line yet.
    if (part.length < 2) continue
    parts.push(part)
    part = [position]
    // The new part already begins with this vertex, so it must not come twice.
    if (same(line[next], position)) next++
  }
  part = part.concat(line.slice(next))
  if (part.length > 1) parts.push(part)
  return parts
}

const same = (a: number[], b: number[]) => a[0] === b[0] && a[1] === b[1]
