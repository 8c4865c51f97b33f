import { lineLength } from '../../geometry/lineLength'
import type { Position } from '../../geometry/types'
import type { Way, WayStep } from '../types'

/** A piece of a way between two of its positions. `from` and `to` are metres from the start of the way. */
export interface Stretch {
  a: Position
  b: Position
  from: number
  to: number
  floor?: string
}

/** A way with its metres counted: what guidance measures against. */
export interface Course {
  length: number
  stretches: Stretch[]
  /** Where each step ends, in metres from the start. */
  ends: { at: number; step: WayStep }[]
}

export function courseOf({ steps }: Way): Course {
  const stretches: Stretch[] = []
  const ends: Course['ends'] = []
  let at = 0
  for (const step of steps) {
    const pairs = step.positions.slice(1).map((b, n) => ({ a: step.positions[n], b }))
    const drawn = pairs.map(({ a, b }) => lineLength([a, b]))
    const whole = drawn.reduce((sum, length) => sum + length, 0)
    pairs.forEach((pair, n) => {
      // The metres are those that the list tells. A lift has some, and goes nowhere on the map.
      const share = whole > 0 ? drawn[n] / whole : 1 / pairs.length
      const from = at
      at += share * step.length
      stretches.push({ ...pair, from, to: at, floor: step.floor })
    })
    ends.push({ at, step })
  }
  return { length: at, stretches, ends }
}

export interface Progress {
  /** Longitude and latitude. */
  position: Position
  /** The two ends of the stretch that leads on from there. */
  along: [Position, Position]
  /** Metres to the end of the way. */
  rest: number
  /** The next thing to do, the place of its step among all, and how many metres from here. */
  turn: number
  step: number
  toTurn: number
  /** The road after the turn; empty where it has no name. */
  road: string
  floor?: string
}

/** Where somebody is who has gone `at` metres of the way, and what comes next. */
export function progressAt({ stretches, ends, length }: Course, at: number): Progress {
  const { a, b, from, to, floor } = stretches.find((stretch) => at < stretch.to) ?? stretches.at(-1)!
  const share = to > from ? Math.min(1, Math.max(0, (at - from) / (to - from))) : 0
  // Where a road only changes its name, there is nothing to do.
  const next = ends.findIndex((end) => end.at > at && end.step.turn !== 0)
  const step = next < 0 ? ends.length - 1 : next
  const end = ends[step]
  return {
    position: [a[0] + share * (b[0] - a[0]), a[1] + share * (b[1] - a[1])],
    along: [a, b],
    rest: Math.max(0, length - at),
    turn: end.step.turn,
    step,
    toTurn: Math.max(0, end.at - at),
    road: ends[step + 1]?.step.road ?? '',
    floor,
  }
}
