import { DataError } from '../data/DataError'
import type { Line, Position } from '../geometry/types'
import { type CutLines, cutLines } from './cutLines'
import { metresPerDegree } from './metresPerDegree'
import type { Network } from './Network'

/** A line to go along. Without a floor it lies outdoors. */
export interface RoadLine {
  positions: Line
  road?: string
  floor?: string
  /** Only along the line, never back. */
  isOneWay?: boolean
  /** For how many metres each of its metres counts; 1 where nobody says more. */
  effort?: number
  /** Key of the object that it is. */
  source?: number
}

/** Where people change floors: a lift, stairs, or a door to the outdoors. Its ends lie on lines of their floors. */
export interface FloorLink {
  from: Position
  fromFloor: string
  to: Position
  toFloor: string
  /** Metres of walking that it counts for. */
  length: number
  /** Told like the name of a road. */
  name: string
}

export interface NetworkPlan {
  lines: Iterable<RoadLine>
  links?: FloorLink[]
  /** Positions are longitudes and latitudes, unless this says no: then they are metres. */
  isOnEarth?: boolean
  /** Metres within which ends and crossings are one place. */
  tolerance?: number
  tell?: (share: number) => void
}

/** Less than the width of a footpath, and more than a hand errs that closes a gap on a tablet. */
export const usualTolerance = 0.5

/** Makes lines a network: on the same floor they meet wherever they cross, or end near each other. */
export function buildNetwork(plan: NetworkPlan): Network {
  const { lines, links = [], isOnEarth = true, tolerance = usualTolerance, tell = () => {} } = plan
  const coordinates: number[] = []
  const parts = [0]
  const [roads, floors] = [new Names(), new Names()]
  const [roadOf, floorOf, sources, oneWays, efforts]: number[][] = [[], [], [], [], []]
  const add = (line: RoadLine) => {
    const { positions, road = '', floor = '', isOneWay = false, effort = 1, source = 0 } = line
    for (const [x, y] of positions) coordinates.push(x, y)
    parts.push(coordinates.length / 2)
    roadOf.push(roads.placeOf(road))
    floorOf.push(floors.placeOf(floor))
    sources.push(source)
    oneWays.push(Number(isOneWay))
    efforts.push(effort)
  }
  for (const line of lines) if (line.positions.length > 1) add(line)
  if (!sources.length) throw new DataError('Empty', 'There are no lines to make a network of')
  // Lines without a length are no edges, but they cut others and have a node.
  const firstLink = sources.length
  for (const { from, fromFloor, to, toFloor, name } of links) {
    add({ positions: [from, from], floor: fromFloor, road: name })
    add({ positions: [to, to], floor: toFloor, road: name })
  }

  const bounds = boundsOfAll(coordinates)
  // Where most of it lies, not in the middle between a town and a stray road.
  const latitude =
    coordinates.reduce((sum, value, n) => (n % 2 ? sum + value : sum), 0) / parts[parts.length - 1]
  const scale = isOnEarth ? metresPerDegree(latitude) : [1, 1]
  const origin = [bounds.left, bounds.bottom]
  const flat = coordinates.map((value, n) => (value - origin[n % 2]) * scale[n % 2])
  const block = { coordinates: Float64Array.from(flat), parts: Uint32Array.from(parts) }
  const cut = cutLines({ ...block, floors: Uint8Array.from(floorOf) }, tolerance, tell)
  const firstLinkEdge = cut.from.length
  for (const place of links.keys()) addLink(cut, firstLink + 2 * place)

  const lift = (values: number[]) =>
    Float64Array.from(values, (value, n) => value / scale[n % 2] + origin[n % 2])
  const [points, starts] = [lift(cut.points), Uint32Array.from(cut.starts)]
  const lengths = lengthsOf(points, starts, isOnEarth)
  // Nothing is shorter than the straight way: the search relies on it.
  for (const [place, { length }] of links.entries())
    lengths[firstLinkEdge + place] = Math.max(length, lengths[firstLinkEdge + place])
  const ofLine = (values: number[]) => (line: number) => values[line]
  const weights = lengths.map((length, edge) => length * efforts[cut.source[edge]])
  return {
    about: { isOnEarth, bounds, roads: roads.all, floors: floors.all },
    nodes: lift(cut.nodes),
    floors: Uint8Array.from(cut.floors),
    from: Uint32Array.from(cut.from),
    to: Uint32Array.from(cut.to),
    lengths,
    ...(efforts.some((effort) => effort !== 1) && { weights }),
    roads: Uint32Array.from(cut.source, ofLine(roadOf)),
    source: Uint32Array.from(cut.source, ofLine(sources)),
    isOneWay: Uint8Array.from(cut.source, ofLine(oneWays)),
    starts,
    points,
  }
}

/** Names by the order in which they came. The first is the empty one. */
class Names {
  readonly all = ['']
  readonly #places = new Map([['', 0]])

  placeOf(name: string): number {
    let place = this.#places.get(name)
    if (place === undefined) {
      place = this.all.push(name) - 1
      this.#places.set(name, place)
    }
    return place
  }
}

/** From the node of one line to that of the next. */
function addLink({ begins, nodes, from, to, source, points, starts }: CutLines, line: number): void {
  for (const [ends, node] of [
    [from, begins[line]],
    [to, begins[line + 1]],
  ] as const) {
    ends.push(node)
    points.push(nodes[2 * node], nodes[2 * node + 1])
  }
  source.push(line)
  starts.push(points.length / 2)
}

function boundsOfAll(coordinates: number[]) {
  const bounds = { left: Infinity, bottom: Infinity, right: -Infinity, top: -Infinity }
  for (let n = 0; n < coordinates.length; n += 2) {
    bounds.left = Math.min(bounds.left, coordinates[n])
    bounds.right = Math.max(bounds.right, coordinates[n])
    bounds.bottom = Math.min(bounds.bottom, coordinates[n + 1])
    bounds.top = Math.max(bounds.top, coordinates[n + 1])
  }
  return bounds
}

/** Metres, for each edge. */
function lengthsOf(points: Float64Array, starts: Uint32Array, isOnEarth: boolean): Float64Array {
  const lengths = new Float64Array(starts.length - 1)
  for (let edge = 0; edge < lengths.length; edge++)
    for (let n = starts[edge]; n + 1 < starts[edge + 1]; n++) {
      const [ax, ay, bx, by] = points.subarray(2 * n, 2 * n + 4)
      const [across, up] = isOnEarth ? metresPerDegree((ay + by) / 2) : [1, 1]
      lengths[edge] += Math.hypot((bx - ax) * across, (by - ay) * up)
    }
  return lengths
}
