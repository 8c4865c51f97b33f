/*
 * Cuts a geometry down to what lies on the wanted side of an area. Points are tested one by one.
 * Lines are split where they cross the area's edges, holes included, and each part is then judged
 * by a single position. Regions whose rings cross an edge go through the overlay engine, which the
 * caller hands in ready, so nothing here has to wait.
 */
import { crossings } from './crossings'
import type { Geos } from './geos'
import { separation } from './nearest'
import { pointInRegion } from './pointInRegion'
import { piecesOf, type Region, regionOf } from './region'
import type { Geometry, Line, Position } from './types'

/** What of a geometry lies inside an area, or outside of it; null when nothing does. The geometry stays of its kind. */
export function clipGeometry(
  geometry: Geometry,
  area: Region,
  side: 'inside' | 'outside',
  engine: Pick<Geos, 'intersection' | 'difference' | 'repair'>,
): Geometry | null {
  const isWanted = (position: Position) => pointInRegion(position, area) === (side === 'inside')
  switch (geometry.type) {
    case 'Point':
      return isWanted(geometry.coordinates) ? geometry : null
    case 'MultiPoint': {
      const coordinates = geometry.coordinates.filter(isWanted)
      return coordinates.length > 0 ? { type: 'MultiPoint', coordinates } : null
    }
    case 'LineString':
    case 'MultiLineString': {
      const lines = geometry.type === 'LineString' ? [geometry.coordinates] : geometry.coordinates
      const edges = piecesOf(area).flat()
      // No part crosses an edge within itself, so one position speaks for the whole part. It is
      // the middle of the first segment, because the ends of a part can lie on an edge, where
      // inside and outside are hard to tell.
      const parts = lines.flatMap((line) => cut(line, edges)).filter(([a, b]) => isWanted(middle(a, b)))
      if (parts.length === 0) return null
      // The type follows the number of parts: a LineString cut in two comes back as a
      // MultiLineString, and a MultiLineString with one part left as a LineString.
      return parts.length === 1
        ? { type: 'LineString', coordinates: parts[0] }
        : { type: 'MultiLineString', coordinates: parts }
    }
    default: {
      // What the edges don't touch stays exactly as it is.
      const rings = piecesOf(geometry).flat()
      const isCut = rings.some((ring) =>
        piecesOf(area)
          .flat()
          .some((edge) => crossings(ring, edge).length > 0),
      )
      if (!isCut && !pointInRegion(piecesOf(area)[0][0][0], geometry))
        return isWanted(rings[0][0]) ? geometry : null
      // The function is called apart from its object, so an engine's methods must not rely on
      // `this`.
      const overlay = side === 'inside' ? engine.intersection : engine.difference
      return regionOf(overlay(engine.repair(piecesOf(geometry)), piecesOf(area)))
    }
  }
}

const middle = ([ax, ay]: Position, [bx, by]: Position): Position => [(ax + bx) / 2, (ay + by) / 2]

/** The parts of a line between the edges that it crosses. */
function cut(line: Line, edges: Line[]): Line[] {
  const places = edges.flatMap((edge) => crossings(line, edge)).sort((a, b) => a.distance - b.distance)
  const parts: Line[] = []
  let part: Line = [line[0]]
  let next = 1
  const add = (position: Position) => {
    // A crossing right on a vertex would repeat that position; a part left with one position is
    // dropped later.
    if (separation(part[part.length - 1], position) > 0) part.push(position)
  }
  for (const { position, after } of places) {
    // Vertices up to the start of the crossed segment come first. A line from 0 to 10 crossed at 4
    // and 6 gives the parts 0–4, 4–6 and 6–10.
    while (next <= after) add(line[next++])
    const at = onSlope(position, line[after], line[after + 1])
    add(at)
    if (part.length > 1) parts.push(part)
    part = [at]
  }
  while (next < line.length) add(line[next++])
  if (part.length > 1) parts.push(part)
  return parts
}

/** A position between two others has its height between theirs. */
function onSlope([x, y]: Position, a: Position, b: Position): Position {
  if (a.length < 3 || b.length < 3) return [x, y]
  // A quarter of the way from height 10 to height 20 gives 12.5. The segment has a length, since
  // `meeting` finds nothing on one without.
  const share = separation(a, [x, y]) / separation(a, b)
  return [x, y, a[2] + (b[2] - a[2]) * share]
}
