import Flatbush from 'flatbush'
import { nearestOnLine, separation } from '../geometry/nearest'
import type { Line, Position } from '../geometry/types'
import { type RoadLine, usualTolerance } from './buildNetwork'
import { metresPerDegree } from './metresPerDegree'

/** Metres from the kerb of a wide street to its middle: there a walk ends, and here the street's line lies. */
const reach = 8
/** Metres over which a road shows where it heads. Who has arrived may turn on the spot. */
const lead = 2 * reach
/** Cosine of 60°. What runs beside a street doesn't head for it. */
const ahead = 0.5

/** Leads roads that end just before another one on to it. */
export function joinDeadEnds(lines: readonly RoadLine[], isOnEarth: boolean): RoadLine[] {
  const segments = lines.flatMap(({ positions }, line) =>
    positions.slice(1).map((_, n) => [line, n] as const),
  )
  if (!segments.length) return [...lines]
  const endsOf = ([line, n]: (typeof segments)[number]) => lines[line].positions.slice(n, n + 2)
  const index = new Flatbush(segments.length)
  for (const segment of segments) {
    const [[ax, ay], [bx, by]] = endsOf(segment)
    index.add(Math.min(ax, bx), Math.min(ay, by), Math.max(ax, bx), Math.max(ay, by))
  }
  index.finish()

  /** Ends that another road was led to: the gap between the two is closed. */
  const met = new Set<Position>()
  /** Where a road goes on that comes this way, told from its end backwards. */
  const goal = (own: number, way: Line): Line => {
    const [end] = way
    const [x, y] = end
    const [across, up] = isOnEarth ? metresPerDegree(y) : [1, 1]
    const flat = (place: Position) => [(place[0] - x) * across, (place[1] - y) * up]
    const near = index
      .search(x - reach / across, y - reach / up, x + reach / across, y + reach / up)
      .filter((place) => segments[place][0] !== own)
      .map((place) => {
        const ends = endsOf(segments[place])
        return { ends, ...nearestOnLine(ends.map(flat), [0, 0]) }
      })
    if (!near.length || met.has(end)) return []
    const { ends, away, position, distance, length } = near.reduce((a, b) => (b.away < a.away ? b : a))
    if (away <= usualTolerance || away > reach) return []
    const from = way.map(flat).find((place) => separation(place, [0, 0]) >= lead)
    if (!from) return []
    const turned = (position[0] * from[0] + position[1] * from[1]) / (away * separation(from, [0, 0]))
    if (-turned < ahead) return []
    const [a, b] = ends
    const share = distance / length
    const place = [a, b][share] ?? a.map((value, axis) => value + (b[axis] - value) * share)
    met.add(place)
    return [place]
  }
  return lines.map((line, own) => {
    const { positions } = line
    const [first, last] = [goal(own, positions), goal(own, positions.toReversed())]
    return first.length + last.length ? { ...line, positions: [...first, ...positions, ...last] } : line
  })
}
