import { nearestOnLine } from './nearest'
import { splitWhereMet } from './splitWhereMet'
import type { Line, Position } from './types'

/** Cuts a line where base lines meet it and drops the part nearest to `at`. Without a crossing it stays whole. */
export function trimLine(line: Line, base: readonly Line[], at: Position, tolerance: number): Line[] {
  const parts = splitWhereMet(line, base, tolerance)
  if (parts.length === 1) return parts
  const away = parts.map((part) => nearestOnLine(part, at).away)
  return parts.toSpliced(away.indexOf(Math.min(...away)), 1)
}
