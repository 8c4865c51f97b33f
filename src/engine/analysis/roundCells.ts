/**
 * Thiessen polygons on the round earth. Longitudes and latitudes become directions from its middle, on the sphere that shows
 * the ellipsoid without bending angles: there nearer is nearer, next door as much as across an ocean.
 */
import { Delaunay } from 'd3-delaunay'
import { carried } from '../geometry/carried'
import { transformer, wgs84 } from '../geometry/crs'
import type { Bounds, Line, Position } from '../geometry/types'

const earth = 6378137
const mercator = {
  name: '',
  definition: '+proj=merc +lon_0=0 +k=1 +x_0=0 +y_0=0 +datum=WGS84 +units=m +no_defs',
}
const [toMap, fromMap] = [transformer(wgs84, mercator)!, transformer(mercator, wgs84)!]
/** Mercator maps have no place for the poles themselves. */
const highest = 89.9999

/** So near to a pole, as a share of the earth's radius, the pieces of a cell end: each needs a longitude there. */
const atPole = 1e-9

export function directionTo([lon, lat]: Position): Position {
  const [x, y] = toMap([lon, Math.max(-highest, Math.min(highest, lat))])
  const wide = 1 / Math.cosh(y / earth)
  return [Math.cos(x / earth) * wide, Math.sin(x / earth) * wide, Math.tanh(y / earth)]
}

/** Longitude and latitude of a direction of any length. */
const placeAt = ([x, y, z]: Position): Position =>
  fromMap([Math.atan2(y, x) * earth, Math.asinh(z / Math.hypot(x, y)) * earth])

const dot = (a: Position, b: Position) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]

/**
 * The eighths of the earth, as far as they are wanted: none reaches across the edge of the world, or around a pole. Their
 * sides run straight over the earth, so those along a latitude lie a little outside.
 */
function eighthsIn({ left, bottom, right, top }: Bounds): Line[] {
  return [-180, -90, 0, 90].flatMap((edge) =>
    [1, -1].flatMap((up) => {
      const [west, east] = [Math.max(edge, left), Math.min(edge + 90, right)]
      const [low, high] = up > 0 ? [Math.max(0, bottom), top] : [Math.max(0, -top), -bottom]
      if (west >= east || low >= high) return []
      const corner = (lon: number, rise: number) => {
        const angle = (lon * Math.PI) / 180
        return unit([Math.cos(angle), Math.sin(angle), up * rise])
      }
      const inner = riseTo(low) * Math.cos(((east - west) * Math.PI) / 360)
      const outer = high < highest ? riseTo(high) : 1 / atPole
      return [[corner(west, inner), corner(east, inner), corner(east, outer), corner(west, outer)]]
    }),
  )
}

/** Of a direction, for each step outwards. */
function riseTo(lat: number): number {
  const [x, , z] = directionTo([0, lat])
  return z / x
}

/**
 * Answers for each site, by its place in the list, the pieces of its cell: closed rings of longitudes and latitudes that
 * fill the bounds and reach a little beyond. Sites are directions, and no two are the same. The edges of cells miss their
 * true way by no more than `most` degrees.
 */
export function roundCells(sites: Line, bounds: Bounds, most: number): (place: number) => Line[] {
  const neighbours = neighboursOf(sites)
  const eighths = eighthsIn(bounds)
  return (place) => {
    const cuts = neighbours(place).map((other) => between(sites[place], sites[other]))
    return eighths.flatMap((eighth) => {
      const piece = cuts.reduce(beside, eighth)
      if (piece.length < 3) return []
      const ring: Line = [...piece, piece[0]]
      return [carried({ type: 'LineString', coordinates: ring }, placeAt, most).coordinates as Line]
    })
  }
}

/** What is nearer to `a` than to `b` has a positive product with this. */
function between(a: Position, b: Position): Position {
  const [away, middle] = [a.map((value, axis) => value - b[axis]), a.map((value, axis) => value + b[axis])]
  // Of points close together the last digits would move the border.
  const lean = dot(away, middle) / dot(middle, middle)
  return away.map((value, axis) => value - lean * middle[axis])
}

/** The part of a ring of directions on the positive side. */
function beside(ring: Line, side: Position): Line {
  const kept: Line = []
  let before = ring.at(-1)
  let was = before ? dot(before, side) : 0
  for (const corner of ring) {
    const is = dot(corner, side)
    if (is >= 0 !== was >= 0) {
      const share = was / (was - is)
      kept.push(before!.map((value, axis) => value * (1 - share) + corner[axis] * share))
    }
    if (is >= 0) kept.push(corner)
    ;[before, was] = [corner, is]
  }
  return kept
}

const unit = (direction: Position): Position => {
  const length = Math.hypot(...direction)
  return length > 1e-9 ? direction.map((value) => value / length) : [0, 0, 1]
}

/**
 * Seen from one point of the sphere, circles stay circles on a plane, and so do neighbours. Only around that point itself
 * some are missed, of which all lie on the outline of the plane.
 */
function neighboursOf(all: Line): (place: number) => number[] {
  const middle = all.reduce((sum, one) => sum.map((value, axis) => value + one[axis]), [0, 0, 0])
  // A little aside: no site may lie exactly opposite.
  const up = unit(unit(middle).map((value, axis) => value + [0.0123, 0.0271, 0.0345][axis]))
  const right = unit(Math.abs(up[2]) < 0.9 ? [-up[1], up[0], 0] : [0, -up[2], up[1]])
  const ahead = [0, 1, 2].map((axis) => {
    const [b, c] = [(axis + 1) % 3, (axis + 2) % 3]
    return up[b] * right[c] - up[c] * right[b]
  })
  const plane = Delaunay.from(
    all,
    (one) => (earth * dot(one, right)) / (1 + dot(one, up)),
    (one) => (earth * dot(one, ahead)) / (1 + dot(one, up)),
  )
  const outline = new Set(plane.hull)
  return (place) => {
    const near = new Set([...plane.neighbors(place), ...(outline.has(place) ? outline : [])])
    // A single site has itself and nobody beside it.
    return [...near].filter((other) => other >= 0 && other !== place)
  }
}
