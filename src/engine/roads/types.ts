import type { Position } from '../geometry/types'

/** A way that was found, from its start to its end: the map draws it, the list tells it, and guidance follows it. */
export interface Way {
  /** Metres, rounded to centimetres. */
  length: number
  /** In their order. The positions of one end where those of the next begin. */
  steps: WayStep[]
}

/** A stretch that is told in one line: along one road, on one floor. */
export interface WayStep {
  /** Longitude and latitude. */
  positions: Position[]
  /** Metres. */
  length: number
  /** Of the road; empty where it has none. */
  road: string
  /** Inside a building. */
  floor?: string
  /** What to do at its end; 12 where the way ends. */
  turn: number
}

/** The ways that were found last, one for each kind. Guidance follows the one that it is asked for. */
export interface FoundWays {
  indoor: Way | null
  outdoor: Way | null
}

/**
 * Finds another way to where the last one of its kind leads, from the longitude and latitude where somebody is now. It takes
 * the place of the last one, also on the map. Null: there is none, and all stays as it was.
 */
export type FindAnew = (kind: keyof FoundWays, from: Position) => Promise<Way | null>
