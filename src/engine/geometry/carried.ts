import { linesOf, withLines } from './lines'
import type { Geometry, Line, Position } from './types'

/** A line is halved so many times at most. */
const deepest = 10

/**
 * A geometry laid elsewhere. Lines that are straight where they come from may bend there: they get vertices until they
 * miss their true way by no more than `most`.
 */
export function carried(geometry: Geometry, way: (position: Position) => Position, most: number): Geometry {
  return withLines(
    geometry,
    linesOf(geometry).map((line) => bent(line, way, most)),
  )
}

function bent(line: Line, way: (position: Position) => Position, most: number): Line {
  const laid = line.map(way)
  const all: Line = laid.slice(0, 1)
  const fill = (a: Position, laidA: Position, b: Position, laidB: Position, depth: number) => {
    const middle = a.map((value, axis) => (value + b[axis]) / 2)
    const there = way(middle)
    const miss = Math.hypot(there[0] - (laidA[0] + laidB[0]) / 2, there[1] - (laidA[1] + laidB[1]) / 2)
    if (!(miss > most) || depth === deepest) return
    fill(a, laidA, middle, there, depth + 1)
    all.push(there)
    fill(middle, there, b, laidB, depth + 1)
  }
  for (let n = 1; n < line.length; n++) {
    fill(line[n - 1], laid[n - 1], line[n], laid[n], 0)
    all.push(laid[n])
  }
  return all
}
