/*
 * Writes features as KML text in pieces that a caller joins: the start with its schema, then for
 * each feature what stands between folders and its placemark, then the end. Nothing is remembered
 * between calls, so the caller passes both neighbours to the folder step and calls it once more
 * after the last feature to close an open folder. A placemark goes out as timed tracks if its
 * lines have times, else as a plain shape. Positions are written as they come.
 */
import { type FieldKind, FieldType } from '../../../codes/FieldType'
import { linesOf } from '../../../geometry/lines'
import type { Geometry, Position } from '../../../geometry/types'
import { isText } from '../../fieldValue'
import { readableNumber } from '../../readableNumber'
import type { Feature, Field, Value } from '../../types'
import { escapeXml } from '../escapeXml'
import { momentsOf } from '../moments'

/**
 * Kinds that are missing here are declared as "string" by kmlStart.
 */
const typeNames: Partial<Record<FieldKind, string>> = {
  [FieldType.BOOLEAN]: 'bool',
  [FieldType.BYTE]: 'short',
  [FieldType.INT16]: 'short',
  [FieldType.INT32]: 'int',
  [FieldType.SINGLE]: 'float',
  [FieldType.DOUBLE]: 'double',
}

/** What stands before the placemarks: it says what their values are. */
export function kmlStart(name: string, fields: Field[]): string {
  const lines = fields.map(
    (field) => `<SimpleField name="${escapeXml(field.name)}" type="${typeNames[field.type] ?? 'string'}"/>\n`,
  )
  // Document stays open until kmlEnd. The id "fields" is what the SchemaData of each placemark
  // points to as "#fields", so both must change together.
  return `<?xml version="1.0" encoding="UTF-8"?>
<kml xmlns="http://www.opengis.net/kml/2.2" xmlns:gx="http://www.google.com/kml/ext/2.2">
<Document>
<name>${escapeXml(name)}</name>
<Schema id="fields" name="${escapeXml(name)}">
${lines.join('')}</Schema>
`
}

export const kmlEnd = '</Document>\n</kml>\n'

/** The value called "folder" is where a placemark lies; neighbours with the same one share it. */
export function betweenFolders(last?: Feature, next?: Feature): string {
  // A missing neighbour and a missing value both count as no folder, "". From "A" to "C" one
  // folder is closed and the next opened. Only neighbours are compared, so a folder whose features
  // lie apart is written several times.
  const [from, to] = [last, next].map((each) => String(each?.values.folder ?? ''))
  if (from === to) return ''
  return (from && '</Folder>\n') + (to && `<Folder>\n<name>${escapeXml(to!)}</name>\n`)
}

/** One object in longitude and latitude. The field called "name", else the first text, is what maps write beside it. */
export function placemark(feature: Feature, fields: Field[]): string {
  const { geometry, values, text } = feature
  // The pattern covers the whole field name in either case: "NAME" fits, "filename" does not.
  const titled = fields.find(({ name }) => /^name$/i.test(name)) ?? fields.find(({ type }) => isText(type))
  const value = titled && values[titled.name]
  const title = text ?? (typeof value === 'number' ? readableNumber(value) : value)
  // An empty value leaves out its element altogether, while 0 and false are written, both as "0".
  const data = fields.flatMap(({ name }) => {
    const value = values[name]
    return isEmpty(value)
      ? []
      : [`<SimpleData name="${escapeXml(name)}">${escapeXml(textOf(value))}</SimpleData>`]
  })
  return `<Placemark>
${isEmpty(title) ? '' : `<name>${escapeXml(String(title))}</name>\n`}<ExtendedData><SchemaData schemaUrl="#fields">${data.join('')}</SchemaData></ExtendedData>
${tracks(feature) ?? (geometry ? shape(geometry) : '')}</Placemark>
`
}

/** GDAL takes only digits for yes and no. */
const textOf = (value: Value | undefined) => String(typeof value === 'boolean' ? Number(value) : value)

/** Bytes have no place in such a file. */
const isEmpty = (value: Value | undefined) =>
  value === null || value === undefined || value === '' || value instanceof Uint8Array

/** Lines of which somebody knows when each position was taken. */
function tracks({ geometry, original }: Feature): string | undefined {
  const moments = momentsOf({ original })
  // The ending covers LineString and MultiLineString. Without a single known time the lines go out
  // through shape instead.
  if (!geometry?.type.endsWith('LineString') || !moments.some(Boolean)) return undefined
  // Counts on across all lines, as the moments are one flat list: after a line of 2 positions the
  // next one begins with moment 2. An unknown time still gets an empty element, which keeps times
  // and places paired.
  let taken = 0
  const parts = linesOf(geometry).map((line) => {
    const times = line.map(() => `<when>${moments[taken++] ?? ''}</when>`)
    const places = line.map((position) => `<gx:coord>${position.join(' ')}</gx:coord>`)
    return `<gx:Track>${height(line)}${times.join('')}${places.join('')}</gx:Track>`
  })
  return parts.length === 1 ? `${parts[0]}\n` : `<gx:MultiTrack>${parts.join('')}</gx:MultiTrack>\n`
}

function shape(geometry: Geometry): string {
  const several = (parts: string[]) => `<MultiGeometry>${parts.join('')}</MultiGeometry>\n`
  if (geometry.type === 'Point') return `${point(geometry.coordinates)}\n`
  if (geometry.type === 'LineString') return `${line(geometry.coordinates)}\n`
  if (geometry.type === 'Polygon') return `${area(geometry.coordinates)}\n`
  if (geometry.type === 'MultiPoint') return several(geometry.coordinates.map(point))
  if (geometry.type === 'MultiLineString') return several(geometry.coordinates.map(line))
  // Whatever was not caught above is taken for a MultiPolygon, so a new type of geometry needs its
  // own line before this one.
  return several(geometry.coordinates.map(area))
}

const coordinates = (positions: Position[]) =>
  `<coordinates>${positions.map((position) => position.join(',')).join(' ')}</coordinates>`
/** Without this word heights are taken for none. */
const height = ([position]: Position[]) =>
  position && position.length > 2 ? '<altitudeMode>absolute</altitudeMode>' : ''

const point = (position: Position) => `<Point>${height([position])}${coordinates([position])}</Point>`
/**
 * The first position alone decides on the altitude mode of the whole line.
 */
const line = (positions: Position[]) =>
  `<LineString>${height(positions)}${coordinates(positions)}</LineString>`
/**
 * The first ring is the outer one, all further ones are holes. The altitude mode is said once for
 * the polygon, not for each ring.
 */
const area = ([outer = [], ...holes]: Position[][]) => {
  const ring = (positions: Position[]) => `<LinearRing>${coordinates(positions)}</LinearRing>`
  const inner = holes.map((hole) => `<innerBoundaryIs>${ring(hole)}</innerBoundaryIs>`)
  return `<Polygon>${height(outer)}<outerBoundaryIs>${ring(outer)}</outerBoundaryIs>${inner.join('')}</Polygon>`
}
