import { wgs84 } from '../../../geometry/crs'
import type { Geometry, Position } from '../../../geometry/types'
import type { Value } from '../../types'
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
        const geometry = shapeOf(name, element)
        if (geometry) yield { geometry, values: valuesOf(element) }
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

function shapeOf(name: string, element: XmlElement): Geometry | null {
  if (name === 'wpt') return { type: 'Point', coordinates: positionOf(element) }
  const lines = (name === 'rte' ? [element] : all(element, 'trkseg'))
    .map((part) => all(part, name === 'rte' ? 'rtept' : 'trkpt').map(positionOf))
    .filter((line) => line.length > 1)
  return lines.length > 0 ? { type: 'MultiLineString', coordinates: lines.map(evenHeights) } : null
}

function positionOf(point: XmlElement): Position {
  const height = textOf(first(point, 'ele'))
  const place = [Number(point['@lon']), Number(point['@lat'])]
  return height === '' ? place : [...place, Number(height)]
}

/** A receiver may not know the height of every point: then the line has none. */
function evenHeights(line: Position[]): Position[] {
  return line.every((position) => position.length > 2) ? line : line.map((position) => position.slice(0, 2))
}
