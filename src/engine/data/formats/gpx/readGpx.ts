import { wgs84 } from '../../../geometry/crs'
import type { Position } from '../../../geometry/types'
import type { Value } from '../../types'
import { aLine } from '../aLine'
import { withMoments } from '../moments'
import { positionOf } from '../positionOf'
import type { ForeignFeatures, Lost } from '../storeFeatures'
import { all, first, textOf, type XmlElement, xmlElements } from '../xmlElements'

/** Parts of an object that are no plain values: its shape, links, and the part that holds further values. */
const structure = new Set(['ele', 'rtept', 'trkseg', 'link', 'extensions'])

/** What is kept of each point of a track; a route's points have as little. */
const keptOfPoints = new Set(['ele', 'time'])

/** Waypoints, routes and tracks of a GPX file. `blocks` gives its text from the beginning each time. */
export function readGpx(blocks: () => Iterable<string>): ForeignFeatures {
  const lost: Lost = { objects: 0, values: [] }
  return {
    crs: wgs84,
    lost,
    *read() {
      let unplaced = 0
      const unkept = new Set<string>()
      for (const { name, element } of xmlElements(blocks(), 'gpx', ['wpt', 'rte', 'trk'])) {
        if (name === 'wpt') {
          const place = placeOf(element)
          if (place) yield { geometry: { type: 'Point', coordinates: place }, values: valuesOf(element) }
          else unplaced++
          continue
        }
        const lines = linesOf(name, element)
        for (const { point } of lines.flat())
          for (const value of Object.keys(valuesOf(point))) if (!keptOfPoints.has(value)) unkept.add(value)
        if (lines.length === 0) {
          yield { geometry: null, values: valuesOf(element) }
          continue
        }
        const positions = evenHeights(lines.flat().map(({ place }) => place))
        const coordinates = lines.map(({ length }) => positions.splice(0, length))
        const times = lines.flat().map(({ point }) => textOf(first(point, 'time')))
        const begin = times.find(Boolean)
        const values = { ...(begin ? { time: begin } : {}), ...valuesOf(element) }
        yield { ...withMoments({ type: 'MultiLineString', coordinates }, times), values }
      }
      lost.objects = unplaced
      lost.values = [...unkept]
    },
  }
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

/** The points of a route or of each part of a track. Those that a receiver took without knowing where are none. */
const linesOf = (name: string, element: XmlElement): { point: XmlElement; place: Position }[][] =>
  (name === 'rte' ? [element] : all(element, 'trkseg'))
    .map((part) => {
      const points = all(part, name === 'rte' ? 'rtept' : 'trkpt')
      return aLine(
        points.flatMap((point) => {
          const place = placeOf(point)
          return place ? [{ point, place }] : []
        }),
      )
    })
    .filter((line) => line.length > 0)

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
