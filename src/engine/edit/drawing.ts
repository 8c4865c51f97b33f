import { separation } from '../geometry/nearest'
import { regionOf } from '../geometry/region'
import type { Geometry, Line, Position } from '../geometry/types'

export type DrawnKind = 'point' | 'line' | 'region'

/** What one touch, one stroke or one fix adds to a drawing. */
export interface DrawnStep {
  positions: Line
  /** Begins a new part of the drawing, as a stroke elsewhere does. */
  apart?: boolean
  /** When the device told this position, in ms since 1970, and how many metres around it the device may have been. */
  heard?: { time: number; accuracy: number }
  /** The way to here is unknown: no position came on it. */
  gap?: boolean
}

/** A step in another coordinate system; without a way there it stays as it is. */
export function movedStep(step: DrawnStep, way: ((position: Position) => Position) | null): DrawnStep {
  return way ? { ...step, positions: step.positions.map(way) } : step
}

/** The object that a drawing makes, or null while it isn't one yet. */
export function drawnGeometry(kind: DrawnKind, steps: readonly DrawnStep[]): Geometry | null {
  const parts = drawnParts(steps)
  if (kind === 'point') {
    const last = parts.at(-1)?.at(-1)
    return last ? { type: 'Point', coordinates: last } : null
  }
  if (kind === 'line') {
    const lines = parts.filter((part) => part.length > 1)
    if (lines.length < 2) return lines[0] ? { type: 'LineString', coordinates: lines[0] } : null
    return { type: 'MultiLineString', coordinates: lines }
  }
  return regionOf(
    parts
      .map(closed)
      .filter((ring) => ring.length > 3)
      .map((ring) => [ring]),
  )
}

/**
 * All that a drawing makes. A finger moves its one point from tap to tap; each position that the device told is a point of
 * its own.
 */
export function drawnObjects(kind: DrawnKind, steps: readonly DrawnStep[]): Geometry[] {
  const told = kind === 'point' ? steps.filter(({ heard }) => heard) : []
  if (told.length > 0) return told.map(({ positions }) => ({ type: 'Point', coordinates: positions[0] }))
  const geometry = drawnGeometry(kind, steps)
  return geometry ? [geometry] : []
}

function closed(part: Line): Line {
  const isClosed = part.length > 1 && separation(part[0], part[part.length - 1]) === 0
  return isClosed ? part : [...part, part[0]]
}

/** Each part as it runs; a position on the one before it counts once. */
export function drawnParts(steps: readonly DrawnStep[]): Line[] {
  const parts: Line[] = []
  for (const { positions, apart } of steps) {
    let part = parts.at(-1)
    if (!part || apart) {
      part = []
      parts.push(part)
    }
    for (const position of positions) {
      const last = part.at(-1)
      if (!last || separation(last, position) > 0) part.push(position)
    }
  }
  return parts
}
