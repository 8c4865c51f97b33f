import type { Geometry, Line } from './types'

/** All runs of positions in their order: points one by one, lines, rings. Vertices are addressed by them. */
export function linesOf(geometry: Geometry): Line[] {
  switch (geometry.type) {
    case 'Point':
      return [[geometry.coordinates]]
    case 'MultiPoint':
      return geometry.coordinates.map((position) => [position])
    case 'LineString':
      return [geometry.coordinates]
    case 'MultiLineString':
    case 'Polygon':
      return geometry.coordinates
    case 'MultiPolygon':
      return geometry.coordinates.flat()
  }
}

/** The same kind of geometry with other lines, as `linesOf` gave them. */
export function withLines(geometry: Geometry, lines: Line[]): Geometry {
  switch (geometry.type) {
    case 'Point':
      return { type: 'Point', coordinates: lines[0][0] }
    case 'MultiPoint':
      return { type: 'MultiPoint', coordinates: lines.map(([position]) => position) }
    case 'LineString':
      return { type: 'LineString', coordinates: lines[0] }
    case 'MultiLineString':
    case 'Polygon':
      return { type: geometry.type, coordinates: lines }
    case 'MultiPolygon': {
      const rest = [...lines]
      return {
        type: 'MultiPolygon',
        coordinates: geometry.coordinates.map(({ length }) => rest.splice(0, length)),
      }
    }
  }
}

export function isClosed(line: Line): boolean {
  const last = line[line.length - 1]
  return line.length > 3 && line[0][0] === last[0] && line[0][1] === last[1]
}
