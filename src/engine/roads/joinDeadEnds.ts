import Flatbush from 'flatbush'
import { nearestOnLine, separation } from '../geometry/nearest'
import type { Line, Position } from '../geometry/types'
import { type RoadLine, usualTolerance } from './buildNetwork'
import { metresAround } from './metresAround'
import { metresPerDegree } from './metresPerDegree'

/** Metres from the kerb of a wide street to its middle: there a walk ends, and here the street's line lies. */
const reach = 8
/** Metres over which a road shows where it heads. Who has arrived may turn on the spot. */
const lead = 2 * reach
/** Cosine of 60°. What runs beside a street doesn't head for it. */
const ahead = 0.5

/** Leads roads that end just before another one on to it. */
export function joinDeadEnds(lines: readonly RoadLine[], isOnEarth: boolean): RoadLine[] {
  const nearest = nearestRoad(lines, isOnEarth)
  /** Ends that another road was led to: the gap between the two is closed. */
  const met = new Set<Position>()
  /** Where a road goes on that is told from its end backwards. */
  const goal = (own: number, way: Line): Line => {
    const [end] = way
    const place = met.has(end) ? undefined : nearest(end, own)
    if (!place) return []
    const flat = metresAround(end, isOnEarth)
    const from = way.find((each) => separation(flat(each), [0, 0]) >= lead)
    if (!from || !isAhead(flat(from), flat(place))) return []
    met.add(place)
    return [place]
  }
  return lines.map((line, own) => {
    const { positions } = line
    const [first, last] = [goal(own, positions), goal(own, positions.toReversed())]
    return first.length + last.length ? { ...line, positions: [...first, ...positions, ...last] } : line
  })
}

/** Whether somebody who comes from the one place to [0, 0] goes on to the other one. */
const isAhead = (from: Position, to: Position): boolean =>
  -(from[0] * to[0] + from[1] * to[1]) >= ahead * Math.hypot(...from) * Math.hypot(...to)

/** Finds where another road comes nearest to the end of one. Nothing where they meet already, or where none is near. */
function nearestRoad(lines: readonly RoadLine[], isOnEarth: boolean) {
  const segments = lines.flatMap(({ positions }, line) =>
    positions.slice(1).map((_, n) => [line, n] as const),
  )
  if (!segments.length) return () => undefined
  const endsOf = ([line, n]: (typeof segments)[number]) => lines[line].positions.slice(n, n + 2)
  const index = new Flatbush(segments.length)
  for (const segment of segments) {
    const [[ax, ay], [bx, by]] = endsOf(segment)
    index.add(Math.min(ax, bx), Math.min(ay, by), Math.max(ax, bx), Math.max(ay, by))
  }
  index.finish()
  return (end: Position, own: number): Position | undefined => {
    const [x, y] = end
    const [across, up] = (isOnEarth ? metresPerDegree(y) : [1, 1]).map((metres) => reach / metres)
    const flat = metresAround(end, isOnEarth)
    let best = { away: Infinity, share: 0, ends: [end, end] }
    for (const place of index.search(x - across, y - up, x + across, y + up)) {
      if (segments[place][0] === own) continue
      const ends = endsOf(segments[place])
      const { away, distance, length } = nearestOnLine(ends.map(flat), [0, 0])
      if (away < best.away) best = { away, share: length && distance / length, ends }
    }
    if (best.away <= usualTolerance || best.away > reach) return undefined
    const [a, b] = best.ends
    // The very end of the other road, where that is the place: its own gap is closed by this.
    if (best.share === 0 || best.share === 1) return best.ends[best.share]
    return a.map((value, axis) => value + (b[axis] - value) * best.share)
  }
}
