import type { Bounds } from '../geometry/types'
import { attributeOf, type Element, inside, textIn } from './xmlDocument'

function boundsOf(numbers: string[]): Bounds | undefined {
  const [left = Number.NaN, bottom = Number.NaN, right = Number.NaN, top = Number.NaN] = numbers.map(
    (text) => (text === '' ? Number.NaN : Number(text)),
  )
  // A single object has no size; of none at all some servers say that it lies at 0, 0.
  const isSomewhere = [left, bottom, right, top].some(Boolean)
  return isSomewhere && right >= left && top >= bottom ? { left, bottom, right, top } : undefined
}

const sides = ['minx', 'miny', 'maxx', 'maxy']
const borders = ['westBoundLongitude', 'southBoundLatitude', 'eastBoundLongitude', 'northBoundLatitude']

/** What a map covers, in degrees, in any of the ways in which services say it. */
export function geographicBounds(element: Element): Bounds | undefined {
  const [box] = inside(element, 'LatLonBoundingBox')
  if (box) return boundsOf(sides.map((side) => attributeOf(box, side)))
  const [area] = inside(element, 'EX_GeographicBoundingBox')
  if (area) return boundsOf(borders.map((border) => textIn(area, border)))
  const [corners] = [...inside(element, 'WGS84BoundingBox'), ...inside(element, 'lonLatEnvelope')]
  if (!corners) return undefined
  const ends = [textIn(corners, 'LowerCorner'), textIn(corners, 'UpperCorner')].filter(Boolean)
  const positions = ends.length ? ends : inside(corners, 'pos').map((_, place) => posAt(corners, place))
  return boundsOf(positions.join(' ').split(/[\s,]+/))
}

const posAt = (element: Element, place: number) =>
  textIn({ pos: [inside(element, 'pos')[place]!] } as Element, 'pos')
