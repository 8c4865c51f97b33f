import { wgs84 } from '../../../geometry/crs'
import type { Position } from '../../../geometry/types'
import { DataError } from '../../DataError'
import type { Value } from '../../types'
import { aLine } from '../aLine'
import { withMoments } from '../moments'
import { positionOf } from '../positionOf'
import type { ForeignFeature, ForeignFeatures, Lost } from '../storeFeatures'
import { all, anyName, first, textOf, type XmlElement, xmlElements } from '../xmlElements'

/** Parts of an object that are no plain values: its shape, links, and the part that holds further values. */
const structure = new Set(['ele', 'link', 'extensions'])

/** What is kept of each point of a track; a route's points have as little. */
const keptOfPoints = new Set(['ele', 'time'])

/** A route or track while it is read. Its points are many, so of each only what is kept stays. */
interface Way {
  /** What it says of itself. */
  about: XmlElement
  lines: { place: Position; time: string }[][]
}

/** Waypoints, routes and tracks of a GPX file. `blocks` gives its text from the beginning each time. */
export function readGpx(blocks: () => Iterable<string>): ForeignFeatures {
  const lost: Lost = { objects: 0, values: [] }
  return {
    crs: wgs84,
    lost,
    *read() {
      let unplaced = 0
      const unkept = new Set<string>()
      let way: Way | undefined
      for (const { name, element } of xmlElements(
        blocks(),
        'gpx',
        [anyName],
        ['gpx', 'rte', 'trk', 'trkseg'],
      )) {
        if (name === 'wpt') {
          const place = placeOf(element)
          if (place) yield { geometry: { type: 'Point', coordinates: place }, values: valuesOf(element) }
          else unplaced++
        } else if (name === 'rte' || name === 'trk')
          way = { about: Object.create(null), lines: name === 'rte' ? [[]] : [] }
        else if (name === 'trkseg') way?.lines.push([])
        else if (name === 'rtept' || name === 'trkpt') {
          for (const value of Object.keys(valuesOf(element))) if (!keptOfPoints.has(value)) unkept.add(value)
          // A receiver may have taken it without knowing where.
          const place = placeOf(element)
          if (place) way?.lines.at(-1)?.push({ place, time: textOf(first(element, 'time')) })
        } else if (way && (name === '/rte' || name === '/trk')) {
          yield objectOf(way)
          way = undefined
        } else if (way && !name.startsWith('/')) {
          const same = way.about[name] as XmlElement[] | undefined
          if (same) same.push(element)
          else way.about[name] = [element]
        }
      }
      if (way) throw new DataError('Damaged', 'This file ends in the middle of a way')
      lost.objects = unplaced
      lost.values = [...unkept]
    },
  }
}

function objectOf({ about, lines }: Way): ForeignFeature {
  const whole = lines.filter(({ length }) => length > 0).map(aLine)
  if (whole.length === 0) return { geometry: null, values: valuesOf(about) }
  const points = whole.flat()
  const positions = evenHeights(points.map(({ place }) => place))
  let end = 0
  const coordinates = whole.map(({ length }) => {
    end += length
    return positions.slice(end - length, end)
  })
  const times = points.map(({ time }) => time)
  const begin = times.find(Boolean)
  const values = { ...(begin ? { time: begin } : {}), ...valuesOf(about) }
  return { ...withMoments({ type: 'MultiLineString', coordinates }, times), values }
}

function valuesOf(element: XmlElement): Record<string, Value> {
  const values: Record<string, Value> = {}
  for (const [name, [part]] of partsOf(element)) if (!structure.has(name)) values[name] = textOf(part)
  for (const [place, link] of all(element, 'link').entries()) {
    const about = { href: String(link['@href'] ?? ''), ...textsOf(link, ['text', 'type']) }
    for (const [name, text] of Object.entries(about)) if (text) values[`link${place + 1}_${name}`] = text
  }
  for (const [name, value] of Object.entries(leavesOf(first(element, 'extensions'))))
    values[Object.hasOwn(values, name) ? `${name}_extension` : name] = value
  return values
}

const partsOf = (element: XmlElement | undefined) =>
  Object.entries(element ?? {}).filter((part): part is [string, XmlElement[]] => Array.isArray(part[1]))

const textsOf = (element: XmlElement, names: string[]) =>
  Object.fromEntries(names.map((name) => [name, textOf(first(element, name))]))

/** Extensions may hold further ones, and values only in those. */
function leavesOf(element: XmlElement | undefined): Record<string, Value> {
  const values: Record<string, Value> = {}
  for (const [name, [part]] of partsOf(element))
    Object.assign(values, partsOf(part).length > 0 ? leavesOf(part) : { [name]: textOf(part) })
  return values
}

const placeOf = (point: XmlElement) => positionOf([point['@lon'], point['@lat'], textOf(first(point, 'ele'))])

/** A receiver may not know the height of every point: those between two that have one lie evenly between them. */
function evenHeights(line: Position[]): Position[] {
  const known = line.flatMap((position, place) => (position.length > 2 ? [place] : []))
  if (known.length === 0 || known.length === line.length) return line
  let next = 0
  return line.map((position, place) => {
    if (place === known[next]) next++
    if (position.length > 2) return position
    const [before, after] = [known[next - 1] ?? known[0]!, known[next] ?? known.at(-1)!]
    const [from, to] = [line[before]![2]!, line[after]![2]!]
    const share = after > before ? (place - before) / (after - before) : 0
    return [...position, from + (to - from) * share]
  })
}
