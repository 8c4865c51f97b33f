import { nearestOnLine } from './nearest'
import type { Line, Position } from './types'

/** Cuts a line where it comes nearest to `at`. A cut at either end changes nothing, so it answers the line alone. */
export function splitLine(line: Line, at: Position): Line[] {
  const cut = nearestOnLine(line, at)
  if (cut.distance === 0 || cut.distance === cut.length) return [line]
  const before = line.slice(0, cut.after + 1)
  const behind = line.slice(cut.after + 1)
  return [
    cut.position === line[cut.after] ? before : [...before, cut.position],
    cut.position === line[cut.after + 1] ? behind : [cut.position, ...behind],
  ]
}
