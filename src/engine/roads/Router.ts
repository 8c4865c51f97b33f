import FlatQueue from 'flatqueue'
import { metresPerDegree } from './metresPerDegree'
import type { Network } from './Network'

/** A place on an edge, as a share of its length. */
export interface EdgePlace {
  edge: number
  share: number
}
export interface Route {
  /** Metres, where nobody has given roads another weight. */
  weight: number
  /** Edges in their order. Those against the direction of their line are −1 − edge. */
  edges: number[]
}

interface Closed {
  nodes: ReadonlySet<number>
  /** Whether somebody gets from one share of an edge to another. */
  isOpen(edge: number, one: number, other: number): boolean
}

/** How the first nodes were reached: from the start along its edge, or back. */
const [forth, back] = [-1, -2]

/** Finds shortest ways through a network, as often as asked with the same memory. */
export class Router {
  readonly #network: Network
  /** Of each edge; metres, unless somebody has set others. */
  readonly #weights: Float64Array
  /** Ways out of each node: twice the edge, plus one against its direction. */
  readonly #starts: Uint32Array
  readonly #ways: Uint32Array
  readonly #far: Float64Array
  readonly #by: Int32Array
  /** In which search a node was reached last: nothing has to be cleared between searches. */
  readonly #seen: Uint32Array
  #search = 0
  readonly #queue = new FlatQueue<number>()
  /** Weight for each unit of the positions, nowhere in the network less for a way that long. */
  readonly #scale: [x: number, y: number]

  constructor(network: Network) {
    this.#network = network
    const { about, from, to, nodes, isOneWay, lengths, weights = lengths } = network
    this.#weights = weights
    const count = nodes.length / 2
    this.#starts = new Uint32Array(count + 1)
    for (let edge = 0; edge < from.length; edge++) {
      this.#starts[from[edge] + 1]++
      if (!isOneWay[edge]) this.#starts[to[edge] + 1]++
    }
    for (let n = 1; n <= count; n++) this.#starts[n] += this.#starts[n - 1]
    this.#ways = new Uint32Array(this.#starts[count])
    const next = this.#starts.slice()
    for (let edge = 0; edge < from.length; edge++) {
      this.#ways[next[from[edge]]++] = 2 * edge
      if (!isOneWay[edge]) this.#ways[next[to[edge]]++] = 2 * edge + 1
    }
    this.#far = new Float64Array(count)
    this.#by = new Int32Array(count)
    this.#seen = new Uint32Array(count)
    const latitudes = [Math.abs(about.bounds.bottom), Math.abs(about.bounds.top)]
    const [acrossPole, acrossEquator] = [Math.max(...latitudes), 0].map(metresPerDegree)
    let least = 1
    if (weights !== lengths)
      for (const [edge, length] of lengths.entries())
        if (length) least = Math.min(least, weights[edge] / length)
    this.#scale = about.isOnEarth ? [least * acrossPole[0], least * acrossEquator[1]] : [least, least]
  }

  /** null when there is no way. Nobody passes a barrier; one at the end of an edge closes the node there. */
  route(start: EdgePlace, end: EdgePlace, barriers: EdgePlace[] = []): Route | null {
    const { from, to, nodes, isOneWay } = this.#network
    const weights = this.#weights
    const closed = this.#close(barriers)
    const isBackwards = end.share < start.share
    const isAlong =
      start.edge === end.edge &&
      !(isBackwards && isOneWay[start.edge]) &&
      closed.isOpen(start.edge, start.share, end.share)
    const along = isAlong ? Math.abs(end.share - start.share) * weights[start.edge] : Infinity
    const goals = [from[end.edge], to[end.edge]]
    const rest = [
      closed.isOpen(end.edge, 0, end.share) ? end.share * weights[end.edge] : Infinity,
      closed.isOpen(end.edge, end.share, 1) && (!isOneWay[end.edge] || end.share === 1)
        ? (1 - end.share) * weights[end.edge]
        : Infinity,
    ]
    const [x, y] = [nodes[2 * goals[0]], nodes[2 * goals[0] + 1]]
    // Never more than the true way: the straight line to one end of the last edge, less that edge.
    const ahead = (node: number) => {
      const across = (nodes[2 * node] - x) * this.#scale[0]
      const up = (nodes[2 * node + 1] - y) * this.#scale[1]
      return Math.max(0, 0.999999 * Math.hypot(across, up) - weights[end.edge])
    }
    const best = { weight: along, goal: -1 }
    this.#explore(start, closed, ahead, (node, far) => {
      for (const [side, goal] of goals.entries())
        if (goal === node && far + rest[side] < best.weight) {
          best.weight = far + rest[side]
          best.goal = side
        }
      return far + ahead(node) >= best.weight
    })
    if (best.weight === Infinity) return null
    if (best.goal < 0) return { weight: along, edges: [isBackwards ? -1 - start.edge : start.edge] }
    // Of the first and last edge nothing may be used.
    const edges = rest[best.goal] ? [best.goal === 0 ? end.edge : -1 - end.edge] : []
    let way = this.#by[goals[best.goal]]
    for (; way >= 0; way = this.#by[way & 1 ? to[way >> 1] : from[way >> 1]])
      edges.push(way & 1 ? -1 - (way >> 1) : way >> 1)
    if (start.share !== (way === forth ? 1 : 0)) edges.push(way === forth ? start.edge : -1 - start.edge)
    return { weight: best.weight, edges: edges.reverse() }
  }

  /** Weights of the ways from one place to many; Infinity where there is none. */
  distances(start: EdgePlace, ends: EdgePlace[], barriers: EdgePlace[] = []): number[] {
    const { from, to, isOneWay } = this.#network
    const weights = this.#weights
    const closed = this.#close(barriers)
    const open = new Set(ends.flatMap(({ edge }) => [from[edge], to[edge]]))
    this.#explore(
      start,
      closed,
      () => 0,
      (node) => open.delete(node) && open.size === 0,
    )
    const reached = (node: number) => (this.#seen[node] === this.#search ? this.#far[node] : Infinity)
    return ends.map(({ edge, share }) => {
      const ways = [Infinity]
      if (closed.isOpen(edge, 0, share)) ways.push(reached(from[edge]) + share * weights[edge])
      if (closed.isOpen(edge, share, 1) && (!isOneWay[edge] || share === 1))
        ways.push(reached(to[edge]) + (1 - share) * weights[edge])
      if (
        edge === start.edge &&
        closed.isOpen(edge, start.share, share) &&
        !(isOneWay[edge] && share < start.share)
      )
        ways.push(Math.abs(share - start.share) * weights[edge])
      return Math.min(...ways)
    })
  }

  #close(barriers: EdgePlace[]): Closed {
    const { from, to } = this.#network
    const nodes = new Set<number>()
    const shares = new Map<number, number[]>()
    for (const { edge, share } of barriers)
      if (share <= 0) nodes.add(from[edge])
      else if (share >= 1) nodes.add(to[edge])
      else shares.set(edge, [...(shares.get(edge) ?? []), share])
    const isOpen = (edge: number, one: number, other: number) =>
      !shares.get(edge)?.some((at) => at >= Math.min(one, other) && at <= Math.max(one, other))
    return { nodes, isOpen }
  }

  #explore(
    start: EdgePlace,
    { nodes: closed, isOpen }: Closed,
    ahead: (node: number) => number,
    isEnough: (node: number, far: number) => boolean,
  ): void {
    const { from, to, isOneWay } = this.#network
    const weights = this.#weights
    const { edge, share } = start
    const queue = this.#queue
    const search = ++this.#search
    queue.clear()
    const reach = (node: number, far: number, way: number) => {
      if (closed.has(node) || (this.#seen[node] === search && this.#far[node] <= far)) return
      this.#seen[node] = search
      this.#far[node] = far
      this.#by[node] = way
      queue.push(node, far + ahead(node))
    }
    if (isOpen(edge, share, 1)) reach(to[edge], (1 - share) * weights[edge], forth)
    if (isOpen(edge, 0, share) && (!isOneWay[edge] || share === 0))
      reach(from[edge], share * weights[edge], back)
    while (queue.length) {
      const expected = queue.peekValue()!
      const node = queue.pop()!
      const far = this.#far[node]
      // It was reached again on a shorter way since.
      if (expected > far + ahead(node)) continue
      if (isEnough(node, far)) return
      for (let n = this.#starts[node]; n < this.#starts[node + 1]; n++) {
        const way = this.#ways[n]
        if (isOpen(way >> 1, 0, 1))
          reach(way & 1 ? from[way >> 1] : to[way >> 1], far + weights[way >> 1], way)
      }
    }
  }
}
