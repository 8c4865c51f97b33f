import type { Position } from '../../../geometry/types'
import { DataError } from '../../DataError'
import type { Feature, Field, Value } from '../../types'
import { escapeXml } from '../escapeXml'
import { momentsOf } from '../moments'

export const gpxStart = `<?xml version="1.0" encoding="UTF-8"?>
<gpx version="1.1" creator="Quorvi" xmlns="http://www.topografix.com/GPX/1/1" xmlns:ogr="http://osgeo.org/gdal">
`
export const gpxEnd = '</gpx>\n'

/** Values that the format has a place of its own for, in the order that it demands. Others follow as extensions. */
const known = ['time', 'name', 'cmt', 'desc', 'src', 'sym', 'type']

/** A point in longitude and latitude is a waypoint, a line a track. The format has no place for regions. */
export function gpxObject(feature: Feature, fields: Field[]): string {
  const { geometry, values, text } = feature
  const named = new Map(fields.map(({ name }) => [name.toLowerCase(), values[name]]))
  if (text !== undefined) named.set('name', text)
  const given = known.flatMap((name) => element(name, named.get(name)))
  const others = fields
    .filter(({ name }) => !known.includes(name.toLowerCase()))
    .flatMap(({ name }) => element(`ogr:${xmlName(name)}`, values[name]))
  const more = others.length > 0 ? `<extensions>${others.join('')}</extensions>` : ''
  const waypoint = (position: Position) => `${point('wpt', position, given.join('') + more)}\n`
  if (geometry?.type === 'Point') return waypoint(geometry.coordinates)
  if (geometry?.type === 'MultiPoint') return geometry.coordinates.map(waypoint).join('')
  if (geometry?.type === 'Polygon' || geometry?.type === 'MultiPolygon')
    throw new DataError('NoPlace', 'This format has no regions', { code: 'regions' })
  if (!geometry) return ''
  const lines = geometry.type === 'LineString' ? [geometry.coordinates] : geometry.coordinates
  if (lines.length === 0) return ''
  // Tracks have no time, but each of their points has.
  const about = known.slice(1).flatMap((name) => element(name, named.get(name)))
  const moments = momentsOf(feature)[Symbol.iterator]()
  const trackPoint = (at: Position) => point('trkpt', at, element('time', moments.next().value).join(''))
  const parts = lines.map((line) => `<trkseg>${line.map(trackPoint).join('')}</trkseg>\n`)
  return `<trk>${about.join('')}${more}\n${parts.join('')}</trk>\n`
}

function element(name: string, value: Value | undefined): string[] {
  if (value === null || value === undefined || value === '' || value instanceof Uint8Array) return []
  return [`<${name}>${escapeXml(String(value))}</${name}>`]
}

function point(name: string, [x, y, height]: Position, content: string): string {
  const ele = height === undefined ? '' : `<ele>${height}</ele>`
  return `<${name} lat="${y}" lon="${x}">${ele}${content}</${name}>`
}

const xmlName = (name: string) => name.replace(/[^\p{L}\p{N}_.-]/gu, '_').replace(/^(?=[\d.-])/, '_')
