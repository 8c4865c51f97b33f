import { nearestOnLine } from './nearest'
import { splitLineByLine } from './splitLineByLine'
import type { Line, Position } from './types'

/** Cuts a line at a base line and drops the part nearest to `at`. Without a crossing it stays whole. */
export function trimLine(line: Line, base: Line, at: Position): Line[] {
  const parts = splitLineByLine(line, base)
  if (parts.length === 1) return parts
  const away = parts.map((part) => nearestOnLine(part, at).away)
  return parts.toSpliced(away.indexOf(Math.min(...away)), 1)
}
