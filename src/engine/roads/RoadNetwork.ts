import type { Line, Position } from '../geometry/types'
import { metresPerDegree, wayAlong } from './metresPerDegree'
import type { AboutNetwork, Network } from './Network'
import { type EdgePlace, Router } from './Router'

/** Where somebody can stand on a network. */
export interface Place extends EdgePlace {
  position: Position
  /** Metres from the place that was asked for. */
  away: number
  /** Empty where the road has no name. */
  road: string
  /** Empty outdoors. */
  floor: string
}

export interface Path {
  /** Metres. */
  length: number
  /** In their order, one for each edge that is gone along. The positions of one end where those of the next begin. */
  stretches: Stretch[]
}

export interface Stretch {
  edge: number
  /** From the start of the path towards its end. */
  positions: Line
  length: number
  road: string
  /** Where it begins and where it ends: they differ for lifts, stairs and doors. */
  fromFloor: string
  toFloor: string
}

/**
 * Where ways are looked for, outdoors and indoors. Positions are longitude and latitude, lengths are metres. (Of data
 * whose place on the earth nobody knows, positions are metres too.)
 */
export class RoadNetwork {
  readonly #network: Network
  readonly #router: Router

  constructor(network: Network) {
    this.#network = network
    this.#router = new Router(network)
  }

  get about(): AboutNetwork {
    return this.#network.about
  }

  /** The place nearest to a position and at most `within` metres away, or null. With a floor only there. */
  nearest([x, y]: Position, within: number, floor?: string): Place | null {
    const { about, points, starts, from, to, floors, roads } = this.#network
    const [across, up] = about.isOnEarth ? metresPerDegree(y) : [1, 1]
    const wanted = floor === undefined ? -1 : about.floors.indexOf(floor)
    if (floor !== undefined && wanted < 0) return null
    let best = { edge: -1, point: 0, share: 0, away: within }
    for (let edge = 0; edge < from.length; edge++) {
      // Nobody stands between two floors.
      const on = floors[from[edge]]
      if (on !== floors[to[edge]] || (wanted >= 0 && on !== wanted)) continue
      for (let n = starts[edge]; n + 1 < starts[edge + 1]; n++) {
        const [ax, ay] = [(points[2 * n] - x) * across, (points[2 * n + 1] - y) * up]
        const [ux, uy] = [(points[2 * n + 2] - x) * across - ax, (points[2 * n + 3] - y) * up - ay]
        const share = Math.min(1, Math.max(0, -(ax * ux + ay * uy) / (ux * ux + uy * uy || 1)))
        const [dx, dy] = [ax + ux * share, ay + uy * share]
        if (dx * dx + dy * dy > best.away * best.away) continue
        const away = Math.hypot(dx, dy)
        if (away < best.away || best.edge < 0) best = { edge, point: n, share, away }
      }
    }
    const { edge, point, share, away } = best
    if (edge < 0) return null
    const line = this.#line(edge)
    const ways = wayAlong(line, about.isOnEarth)
    const at = point - starts[edge]
    const whole = ways[ways.length - 1]
    return {
      ...{ edge, away, road: about.roads[roads[edge]], floor: about.floors[floors[from[edge]]] },
      position: between(line[at], line[at + 1], share),
      share: whole ? (ways[at] + share * (ways[at + 1] - ways[at])) / whole : 0,
    }
  }

  /** The crossing or end of a road at a place, if one lies within so many metres; otherwise the place itself. */
  atNode(place: Place, within: number): Place {
    const long = this.#network.lengths[place.edge]
    const share = place.share <= 0.5 ? 0 : 1
    if (Math.abs(place.share - share) * long > within) return place
    return this.#atEnd(place.edge, share)
  }

  /** The node at one end of a place's edge: the nearer one. */
  nodeOf({ edge, share }: Place): number {
    return (share <= 0.5 ? this.#network.from : this.#network.to)[edge]
  }

  /** Null when no edge begins or ends there. */
  placeOf(node: number): Place | null {
    const { from, to } = this.#network
    const begins = from.indexOf(node)
    const edge = begins < 0 ? to.indexOf(node) : begins
    return edge < 0 ? null : this.#atEnd(edge, begins < 0 ? 1 : 0)
  }

  /** All edges that hang together with one of these nodes, whatever their direction. */
  connectedEdges(nodes: readonly number[]): number[] {
    const { from, to, floors } = this.#network
    const parents = Uint32Array.from(floors, (_, node) => node)
    const root = (node: number) => {
      let at = node
      while (parents[at] !== at) at = parents[at] = parents[parents[at]]
      return at
    }
    for (let edge = 0; edge < from.length; edge++) parents[root(from[edge])] = root(to[edge])
    const wanted = new Set(nodes.filter((node) => node in parents).map(root))
    return Array.from(from.keys()).filter((edge) => wanted.has(root(from[edge])))
  }

  /**
   * All edges from which the flow comes to a node, or to which it goes on from there. It runs from the first node of an
   * edge to the second.
   */
  edgesAlong(node: number, towards: 'up' | 'down'): number[] {
    const { from, to, floors } = this.#network
    const [near, far] = towards === 'up' ? [to, from] : [from, to]
    const edgesAt = Array.from(floors, (): number[] => [])
    for (const [edge, at] of near.entries()) edgesAt[at]?.push(edge)
    const found = new Set<number>()
    for (const reached = [node]; reached.length; )
      for (const edge of edgesAt[reached.pop()!] ?? [])
        if (!found.has(edge)) {
          found.add(edge)
          reached.push(far[edge])
        }
    return [...found].sort((a, b) => a - b)
  }

  /** Key of the object that shows an edge in the network's dataset. */
  objectOf(edge: number): number {
    const { about, source } = this.#network
    return about.dataset === undefined ? source[edge] : edge + 1
  }

  /** Of all nodes, in their order. */
  get nodes(): Line {
    const { nodes, floors } = this.#network
    return Array.from(floors, (_, node) => [nodes[2 * node], nodes[2 * node + 1]])
  }

  /** How many edges there are. */
  get size(): number {
    return this.#network.from.length
  }

  /** The path that weighs least, or null when there is none. Nobody passes a barrier, and one-way roads lead one way. */
  path(start: Place, end: Place, barriers: Place[] = []): Path | null {
    const route = this.#router.route(start, end, barriers)
    if (!route) return null
    const last = route.edges.length - 1
    const stretches = route.edges.map((way, place) => {
      const isBack = way < 0
      const edge = isBack ? -1 - way : way
      const from = place === 0 && edge === start.edge ? start.share : Number(isBack)
      const to = place === last && edge === end.edge ? end.share : Number(!isBack)
      return this.#stretch(edge, from, to)
    })
    return { length: stretches.reduce((sum, { length }) => sum + length, 0), stretches }
  }

  /** What the way from a place to each of the others weighs: metres, unless roads have other weights. Infinity: no way leads there. */
  distances(start: Place, ends: Place[], barriers: Place[] = []): number[] {
    return this.#router.distances(start, ends, barriers)
  }

  /** The same network, whose objects have other weights; one without any counts for its length. */
  weighed(weightOf: (object: number) => number | undefined): RoadNetwork {
    const { lengths } = this.#network
    const whole = new Map<number, number>()
    for (const [edge, length] of lengths.entries())
      whole.set(this.objectOf(edge), (whole.get(this.objectOf(edge)) ?? 0) + length)
    const weights = lengths.map((length, edge) => {
      const object = this.objectOf(edge)
      const weight = weightOf(object) ?? Number.NaN
      return weight >= 0 && length > 0 ? weight * (length / whole.get(object)!) : length
    })
    return new RoadNetwork({ ...this.#network, weights })
  }

  #atEnd(edge: number, share: 0 | 1): Place {
    const { about, from, to, nodes, floors, roads } = this.#network
    const node = (share ? to : from)[edge]
    return {
      ...{ edge, share, away: 0, road: about.roads[roads[edge]], floor: about.floors[floors[node]] },
      position: [nodes[2 * node], nodes[2 * node + 1]],
    }
  }

  #stretch(edge: number, from: number, to: number): Stretch {
    const { about, lengths, roads, floors, from: starts, to: ends } = this.#network
    const part = this.#part(this.#line(edge), Math.min(from, to), Math.max(from, to))
    const on = [starts[edge], ends[edge]].map((node) => about.floors[floors[node]])
    const isBack = to < from
    const [fromFloor, toFloor] = isBack ? on.reverse() : on
    return {
      ...{ edge, fromFloor, toFloor, road: about.roads[roads[edge]] },
      positions: isBack ? part.reverse() : part,
      length: Math.abs(to - from) * lengths[edge],
    }
  }

  #line(edge: number): Line {
    const { points, starts } = this.#network
    const count = starts[edge + 1] - starts[edge]
    return Array.from({ length: count }, (_, n) => {
      const at = 2 * (starts[edge] + n)
      return [points[at], points[at + 1]]
    })
  }

  /** What lies between two shares of a line's length. */
  #part(line: Line, from: number, to: number): Line {
    const ways = wayAlong(line, this.about.isOnEarth)
    const [first, last] = [from, to].map((share) => share * ways[ways.length - 1])
    const positionAt = (far: number) => {
      const next = Math.max(
        1,
        ways.findIndex((way) => way >= far),
      )
      const long = ways[next] - ways[next - 1]
      return between(line[next - 1], line[next], long ? (far - ways[next - 1]) / long : 0)
    }
    const inner = line.filter((_, n) => ways[n] > first && ways[n] < last)
    return [positionAt(first), ...inner, positionAt(last)]
  }
}

const between = ([ax, ay]: Position, [bx, by]: Position, share: number): Position => [
  ax + (bx - ax) * share,
  ay + (by - ay) * share,
]
