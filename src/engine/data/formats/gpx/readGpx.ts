import { wgs84 } from '../../../geometry/crs'
import type { Position } from '../../../geometry/types'
import type { Value } from '../../types'
import { withMoments } from '../moments'
import type { ForeignFeatures } from '../storeFeatures'
import { all, first, textOf, type XmlElement, xmlElements } from '../xmlElements'

/** Parts of an object that are no values: its shape, links, and the parts that hold further values. */
const structure = new Set(['ele', 'rtept', 'trkseg', 'link', 'extensions', '#text'])

/** Waypoints, routes and tracks of a GPX file. `blocks` gives its text from the beginning each time. */
export function readGpx(blocks: () => Iterable<string>): ForeignFeatures {
  return {
    crs: wgs84,
    *read() {
      for (const { name, element } of xmlElements(blocks(), 'gpx', ['wpt', 'rte', 'trk'])) {
        if (name === 'wpt') {
          yield { geometry: { type: 'Point', coordinates: positionOf(element) }, values: valuesOf(element) }
          continue
        }
        const lines = linesOf(name, element)
        if (lines.length === 0) continue
        const coordinates = lines.map((line) => evenHeights(line.map(positionOf)))
        const times = lines.flat().map((point) => textOf(first(point, 'time')))
        const begin = times.find(Boolean)
        const values = { ...(begin ? { time: begin } : {}), ...valuesOf(element) }
        yield { ...withMoments({ type: 'MultiLineString', coordinates }, times), values }
      }
    },
  }
}

function valuesOf(element: XmlElement): Record<string, Value> {
  const values: Record<string, Value> = {}
  const take = (from: XmlElement | undefined) => {
    for (const [name, parts] of Object.entries(from ?? {}))
      if (!name.startsWith('@') && !structure.has(name)) values[name] = textOf((parts as XmlElement[])[0])
  }
  take(element)
  take(first(element, 'extensions'))
  return values
}

/** The points of a route or of each part of a track. */
const linesOf = (name: string, element: XmlElement): XmlElement[][] =>
  (name === 'rte' ? [element] : all(element, 'trkseg'))
    .map((part) => all(part, name === 'rte' ? 'rtept' : 'trkpt'))
    .filter((line) => line.length > 1)

function positionOf(point: XmlElement): Position {
  const height = textOf(first(point, 'ele'))
  const place = [Number(point['@lon']), Number(point['@lat'])]
  return height === '' ? place : [...place, Number(height)]
}

/** A receiver may not know the height of every point: then the line has none. */
function evenHeights(line: Position[]): Position[] {
  return line.every((position) => position.length > 2) ? line : line.map((position) => position.slice(0, 2))
}
