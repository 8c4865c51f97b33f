import type { Geometry, Rings } from './types'

export type Region = Extract<Geometry, { type: 'Polygon' | 'MultiPolygon' }>

export function isRegion(geometry: Geometry): geometry is Region {
  return geometry.type === 'Polygon' || geometry.type === 'MultiPolygon'
}

/** Each separate area with its holes. */
export function piecesOf(region: Region): Rings[] {
  return region.type === 'Polygon' ? [region.coordinates] : region.coordinates
}

/** One region of all these areas, or null when there are none. */
export function regionOf(pieces: Rings[]): Region | null {
  if (pieces.length === 0) return null
  return pieces.length === 1
    ? { type: 'Polygon', coordinates: pieces[0] }
    : { type: 'MultiPolygon', coordinates: pieces }
}
