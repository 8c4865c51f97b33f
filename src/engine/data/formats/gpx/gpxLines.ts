import type { Position } from '../../../geometry/types'
import { DataError } from '../../DataError'
import type { Feature, Field, Value } from '../../types'
import { escapeXml } from '../escapeXml'
import { momentsOf } from '../moments'
import { tableNames } from '../tableNames'

export const gpxStart = `<?xml version="1.0" encoding="UTF-8"?>
<gpx version="1.1" creator="Quorvi" xmlns="http://www.topografix.com/GPX/1/1" xmlns:ogr="http://osgeo.org/gdal">
`
export const gpxEnd = '</gpx>\n'

const number = /^-?\d+(?:\.\d+)?$/
const count = /^\d+$/
/** What the format has a place of its own for, and what may stand there. */
const places: Record<string, RegExp> = {
  ...{ time: /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d/, magvar: /^[0-2]?\d?\d(?:\.\d+)?$/, geoidheight: number },
  ...{ name: /./, cmt: /./, desc: /./, src: /./, link: /./, number: count, sym: /./, type: /./ },
  ...{ fix: /^(?:none|2d|3d|dgps|pps)$/, sat: count, hdop: number, vdop: number, pdop: number },
  ...{ ageofdgpsdata: number, dgpsid: /^\d{1,3}$/ },
}
/** The order that it demands. Other values follow as extensions. */
const ofWaypoints = Object.keys(places).filter((name) => name !== 'number')
const ofTracks = ['name', 'cmt', 'desc', 'src', 'link', 'number', 'type']

/** Addresses are several values each: "link1_href", "link1_text" and "link1_type". */
const ofLink = /^link(\d+)_(?:href|text|type)$/i

/** A point in longitude and latitude is a waypoint, a line a track. The format has no place for regions. */
export function gpxObject(feature: Feature, fields: Field[]): string {
  const { geometry } = feature
  const waypoint = (position: Position) =>
    `${point('wpt', position, valuesIn(feature, fields, ofWaypoints))}\n`
  if (geometry?.type === 'Point') return waypoint(geometry.coordinates)
  if (geometry?.type === 'MultiPoint') return geometry.coordinates.map(waypoint).join('')
  if (geometry?.type === 'Polygon' || geometry?.type === 'MultiPolygon')
    throw new DataError('NoPlace', 'This format has no regions', { code: 'regions' })
  if (!geometry) return ''
  const lines = geometry.type === 'LineString' ? [geometry.coordinates] : geometry.coordinates
  if (lines.length === 0) return ''
  const times = momentsOf(feature)
  const begin = times.find(Boolean)
  const moments = times[Symbol.iterator]()
  const trackPoint = (at: Position) => point('trkpt', at, element('time', moments.next().value))
  const parts = lines.map((line) => `<trkseg>${line.map(trackPoint).join('')}</trkseg>\n`)
  return `<trk>${valuesIn(feature, fields, ofTracks, begin)}\n${parts.join('')}</trk>\n`
}

/** `begin` is when a track begins, which its points say. */
function valuesIn({ values, text }: Feature, fields: Field[], own: string[], begin?: string): string {
  const named = new Map(fields.map(({ name }) => [name.toLowerCase(), values[name]]))
  if (text !== undefined) named.set('name', text)
  const isIn = (name: string) => own.includes(name) && places[name]!.test(String(named.get(name) ?? ''))
  const given = own.map((name) =>
    name === 'link' ? links(named) : isIn(name) ? element(name, named.get(name)) : '',
  )
  const names = extensionNames(fields)
  const others = fields.flatMap(({ name }, place) => {
    const isSaid = name.toLowerCase() === 'time' && values[name] === begin
    return isIn(name.toLowerCase()) || isSaid || ofLink.test(name)
      ? []
      : [element(`ogr:${names[place]}`, values[name])]
  })
  const more = others.join('')
  return given.join('') + (more && `<extensions>${more}</extensions>`)
}

function links(named: ReadonlyMap<string, Value | undefined>): string {
  const numbers = new Set([...named.keys()].flatMap((name) => ofLink.exec(name)?.[1] ?? []))
  const all = [...numbers].map((number) => {
    const [href, text, type] = ['href', 'text', 'type'].map((part) => named.get(`link${number}_${part}`))
    const about = element('text', text) + element('type', type)
    return href || about ? `<link href="${escapeXml(String(href ?? ''))}">${about}</link>` : ''
  })
  return all.join('')
}

function element(name: string, value: Value | undefined): string {
  if (value === null || value === undefined || value === '' || value instanceof Uint8Array) return ''
  return `<${name}>${escapeXml(String(value))}</${name}>`
}

function point(name: string, [x, y, height]: Position, content: string): string {
  const ele = height === undefined ? '' : `<ele>${height}</ele>`
  return `<${name} lat="${y}" lon="${x}">${ele}${content}</${name}>`
}

const known = new WeakMap<Field[], string[]>()

/** Elements have fewer signs in their names than fields, and still no two may be alike. */
function extensionNames(fields: Field[]): string[] {
  let names = known.get(fields)
  if (!names) {
    names = tableNames(
      fields.map(({ name }) => xmlName(name)),
      Number.POSITIVE_INFINITY,
    )
    known.set(fields, names)
  }
  return names
}

const xmlName = (name: string) => name.replace(/[^\p{L}\p{N}_.-]/gu, '_').replace(/^(?=[\d.-])/, '_')
