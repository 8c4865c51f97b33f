import { type FieldKind, FieldType } from '../../../codes/FieldType'
import type { ObjectStyle } from '../../../document/style'
import { wgs84 } from '../../../geometry/crs'
import type { Geometry, Position } from '../../../geometry/types'
import { plainField } from '../../plainField'
import type { Field, Value } from '../../types'
import { aLine } from '../aLine'
import { withMoments } from '../moments'
import { positionOf } from '../positionOf'
import type { ForeignFeatures, Lost } from '../storeFeatures'
import { all, first, textOf, type XmlElement, xmlElements } from '../xmlElements'
import { plainPositions } from './plainPositions'

const names = ['Placemark', 'Schema', 'Style', 'StyleMap']
/** They have names too, which aren't those of the folder around them. */
const others = ['NetworkLink', 'GroundOverlay', 'ScreenOverlay', 'PhotoOverlay', 'Tour']

const declaredTypes: Record<string, FieldKind> = {
  bool: FieldType.BOOLEAN,
  short: FieldType.INT16,
  int: FieldType.INT32,
  float: FieldType.DOUBLE,
  double: FieldType.DOUBLE,
}

/** The placemarks of a KML file. `blocks` gives its text from the beginning each time. */
export function readKml(blocks: () => Iterable<string>): ForeignFeatures {
  const described = new Map<string, Field>()
  const looks = new Map<string, ObjectStyle>()
  const shared = new Map<string, string>()
  const schemas = new Set<string>()
  const lost: Lost = { objects: 0, values: [] }

  /** Schemas say what the fields are, shared styles how objects look that name them. */
  const learn = (name: string, element: XmlElement) => {
    if (name === 'Style') looks.set(`#${element['@id']}`, lookOf(element))
    if (name === 'StyleMap')
      for (const pair of all(element, 'Pair'))
        if (textOf(first(pair, 'key')) === 'normal')
          shared.set(`#${element['@id']}`, textOf(first(pair, 'styleUrl')))
    if (name === 'Schema') schemas.add(String(element['@name']))
    if (name === 'Schema')
      for (const field of all(element, 'SimpleField')) {
        const type = declaredTypes[String(field['@type'])]
        const fieldName = String(field['@name'])
        if (type) described.set(fieldName, plainField(fieldName, type))
      }
  }

  return {
    crs: wgs84,
    described,
    lost,
    *read() {
      let unplaced = 0
      const unkept = new Set<string>()
      /** Names of the folders around a placemark, the outermost first. */
      const folders: string[] = []
      for (const { name, element } of xmlElements(
        blocks(),
        'kml',
        ['name', ...names, ...others],
        ['Folder'],
      )) {
        if (name === 'Folder') folders.push('')
        else if (name === '/Folder') folders.pop()
        else if (name === 'name' && folders.at(-1) === '') folders[folders.length - 1] = textOf(element)
        if (name !== 'Placemark') {
          learn(name, element)
          continue
        }
        const link = textOf(first(element, 'styleUrl'))
        const own = first(element, 'Style')
        const style = { ...looks.get(shared.get(link) ?? link), ...(own && lookOf(own)) }
        // The only folder of many programs is the dataset itself, and called like its schema.
        const folder = folders.filter((each) => each && !(schemas.size === 1 && schemas.has(each))).join('/')
        const values = valuesOf(element)
        if (folder) values.folder ??= folder
        const times = timesIn(element)
        for (const name of pointValuesIn(element)) unkept.add(name)
        const found = [...shapesIn(element)]
        const known = found.filter((shape) => shape !== undefined)
        if (known.length < found.length) {
          unplaced++
          continue
        }
        const shapes = gathered(known)
        for (const geometry of shapes.length > 0 ? shapes : [null])
          yield {
            ...(geometry && isTrack(geometry, times) ? withMoments(geometry, times) : { geometry }),
            ...{ values, ...(Object.keys(style).length > 0 ? { style } : {}) },
          }
      }
      lost.objects = unplaced
      lost.values = [...unkept]
    },
  }
}

function valuesOf(placemark: XmlElement): Record<string, Value> {
  const values: Record<string, Value> = {}
  const data = first(placemark, 'ExtendedData')
  for (const entry of all(data, 'Data')) values[String(entry['@name'])] = textOf(first(entry, 'value'))
  for (const schema of all(data, 'SchemaData'))
    for (const entry of all(schema, 'SimpleData')) values[String(entry['@name'])] = textOf(entry)
  const known = Object.values(values)
  const about: Record<string, Value> = {}
  for (const name of ['name', 'description', 'Snippet', 'address', 'phoneNumber']) {
    const text = textOf(first(placemark, name))
    // A name that repeats a value stands there for people only.
    if (text && !known.includes(text)) about[name] = text
  }
  const [stamp, span] = [first(placemark, 'TimeStamp'), first(placemark, 'TimeSpan')]
  const times = { timestamp: first(stamp, 'when'), begin: first(span, 'begin'), end: first(span, 'end') }
  for (const [name, time] of Object.entries(times)) if (textOf(time)) values[name] ??= textOf(time)
  return { ...about, ...values, ...about }
}

/** The points, lines or regions of one placemark are one object. */
function gathered(shapes: Geometry[]): Geometry[] {
  const points = shapes.flatMap((shape) => (shape.type === 'Point' ? [shape.coordinates] : []))
  const lines = shapes.flatMap((shape) => (shape.type === 'LineString' ? [shape.coordinates] : []))
  const regions = shapes.flatMap((shape) => (shape.type === 'Polygon' ? [shape.coordinates] : []))
  return [
    ...(points.length === 1 ? [{ type: 'Point' as const, coordinates: points[0]! }] : []),
    ...(points.length > 1 ? [{ type: 'MultiPoint' as const, coordinates: points }] : []),
    ...(lines.length > 0 ? [{ type: 'MultiLineString' as const, coordinates: lines }] : []),
    ...(regions.length > 0 ? [{ type: 'MultiPolygon' as const, coordinates: regions }] : []),
  ]
}

/**
 * The simple shapes of a placemark, however deep they are gathered. Undefined stands for one that says a place which is none;
 * only lines go on without it, as tracks do.
 */
function* shapesIn(element: XmlElement): Generator<Geometry | undefined> {
  for (const point of all(element, 'Point'))
    for (const place of placesIn(point)) yield place && { type: 'Point', coordinates: flat([place])[0]! }
  for (const name of ['LineString', 'LinearRing'])
    for (const line of all(element, name)) {
      const places = placesIn(line)
      const coordinates = aLine(known(places))
      if (coordinates.length > 0) yield { type: 'LineString', coordinates }
      else if (places.length > 0) yield undefined
    }
  for (const track of all(element, 'Track')) {
    const coordinates = aLine(flat(pointsOf(track).map(({ place }) => place)))
    if (coordinates.length > 0) yield { type: 'LineString', coordinates }
  }
  for (const polygon of all(element, 'Polygon')) {
    const rings = [...all(polygon, 'outerBoundaryIs'), ...all(polygon, 'innerBoundaryIs')]
    const places = rings.flatMap((side) => all(side, 'LinearRing').map(placesIn))
    if (places.some((ring) => ring.includes(undefined))) yield undefined
    const coordinates = places.map((ring) => closed(known(ring))).filter((ring) => ring.length > 3)
    if (coordinates.length > 0) yield { type: 'Polygon', coordinates }
  }
  for (const name of ['MultiGeometry', 'MultiTrack'])
    for (const several of all(element, name)) yield* shapesIn(several)
}

/** The points of a track that have a place: in a gap it says times alone. */
function pointsOf(track: XmlElement): { place: Position; time: string }[] {
  const times = all(track, 'when')
  return all(track, 'coord').flatMap((each, number) => {
    const place = positionOf(textOf(each).split(/\s+/))
    return place ? [{ place, time: textOf(times[number]) }] : []
  })
}

/** When each position of the tracks was taken. */
const timesIn = (element: XmlElement): string[] => [
  ...all(element, 'Track').flatMap((track) => aLine(pointsOf(track).map(({ time }) => time))),
  ...['MultiGeometry', 'MultiTrack'].flatMap((name) => all(element, name).flatMap(timesIn)),
]

/** Names of what the tracks say of each of their points beside its place and time. */
const pointValuesIn = (element: XmlElement): string[] => [
  ...all(element, 'Track')
    .flatMap((track) => all(first(track, 'ExtendedData'), 'SchemaData'))
    .flatMap((data) => all(data, 'SimpleArrayData').map((values) => String(values['@name']))),
  ...['MultiGeometry', 'MultiTrack'].flatMap((name) => all(element, name).flatMap(pointValuesIn)),
]

const isTrack = ({ type, coordinates }: Geometry, { length }: string[]) =>
  length > 0 && type === 'MultiLineString' && coordinates.flat().length === length

/** The positions that a shape says. */
function placesIn(element: XmlElement): (Position | undefined)[] {
  const text = textOf(first(element, 'coordinates'))
  const plain = plainPositions(text)
  if (plain) return plain
  // Some programs write a comma after each position, others a blank after each comma.
  const apart = text.replace(/,(?=\s|$)/g, '').split(/\s+/)
  const places = apart.every((place) => place.includes(','))
    ? apart
    : text.replace(/\s*,\s*/g, ',').split(/\s+/)
  return places.filter(Boolean).map((place) => positionOf(place.split(',')))
}

/** Some programs leave out the last position of a ring, which is the first one again. */
function closed(ring: Position[]): Position[] {
  const [begin, end] = [ring[0], ring.at(-1)!]
  return begin && (begin[0] !== end[0] || begin[1] !== end[1]) ? [...ring, begin] : ring
}

const known = (places: (Position | undefined)[]): Position[] =>
  flat(places.filter((place) => place !== undefined))

/** Most programs write a height of 0 for "none". */
function flat(line: Position[]): Position[] {
  if (line.every(({ length }) => length === 2)) return line
  return line.every(([, , height = 0]) => height === 0) ? line.map((position) => position.slice(0, 2)) : line
}

function lookOf(style: XmlElement): ObjectStyle {
  const look: ObjectStyle = {}
  const [icon, line, area] = ['IconStyle', 'LineStyle', 'PolyStyle'].map((name) => first(style, name))
  const ink = (element: XmlElement | undefined) => {
    const [, alpha, blue, green, red] =
      /^\s*#?([\da-f]{2})([\da-f]{2})([\da-f]{2})([\da-f]{2})\s*$/i.exec(textOf(first(element, 'color'))) ??
      []
    return alpha
      ? { color: `#${red}${green}${blue}`.toUpperCase(), opacity: Number.parseInt(alpha, 16) / 255 }
      : {}
  }
  if (icon) look.marker = ink(icon)
  if (line) {
    const pixels = Number(textOf(first(line, 'width')))
    look.line = { ...ink(line), ...(pixels > 0 ? { width: pixels * pixelSize } : {}) }
  }
  if (area) look.fill = textOf(first(area, 'fill')) === '0' ? { color: null } : ink(area)
  return look
}

/** Millimetres of a pixel as pages count them. */
const pixelSize = 25.4 / 96
