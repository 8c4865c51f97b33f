import type { Line, Position } from '../geometry/types'
import { levelOf } from './levelOf'
import { metresAround } from './metresAround'
import { wayAlong } from './metresPerDegree'
import type { Path, Stretch } from './RoadNetwork'
import type { Way, WayStep } from './types'

/** What is told at the end of a step. */
export const Turn = {
  STRAIGHT: 0,
  HALF_LEFT: 1,
  HALF_RIGHT: 2,
  LEFT: 3,
  RIGHT: 4,
  BACK_LEFT: 5,
  BACK_RIGHT: 6,
  ROUND: 7,
  ARRIVED: 12,
} as const

/** Up and down, by the name of what joins the floors. */
const climbs: Record<string, readonly [up: number, down: number]> = {
  lift: [13, 14],
  escalator: [15, 16],
  stairs: [17, 18],
}

/** How far somebody bends off, in degrees, and what that is called to the left and to the right. */
const bends = [
  [20, Turn.STRAIGHT, Turn.STRAIGHT],
  [60, Turn.HALF_LEFT, Turn.HALF_RIGHT],
  [120, Turn.LEFT, Turn.RIGHT],
  [165, Turn.BACK_LEFT, Turn.BACK_RIGHT],
  [181, Turn.ROUND, Turn.ROUND],
] as const

/** Metres before and after a corner by which a turn is judged: what the last corner alone does may be a kerb. */
const reach = 10
/** Metres that are no stretch of their own at either end. */
const hop = 3
/** On a way without a name, a bend of so many degrees is told. */
const corner = 45

interface Piece extends Stretch {
  climbs: boolean
}

/** Tells a path as people do: in one line for each road, with what to do at its end. */
export function wayOf(path: Path, isOnEarth = true): Way {
  const pieces = path.stretches.flatMap((stretch) => piecesOf(stretch, isOnEarth))
  const steps: WayStep[] = []
  const begin = ({ road, positions, length }: Pick<Piece, 'road' | 'positions' | 'length'>, floor: string) =>
    steps.push({ positions, length, road, ...(floor && { floor }), turn: Turn.ARRIVED })
  for (const [place, piece] of pieces.entries()) {
    const before = pieces[place - 1]
    const next = pieces[place + 1]
    if (piece.climbs) {
      const [here, there] = [piece.positions[0], piece.positions.at(-1)!]
      if (!steps.length) begin({ road: '', length: 0, positions: [here, here] }, piece.fromFloor)
      const isUp = levelOf(piece.toFloor) > levelOf(piece.fromFloor)
      steps.at(-1)!.turn = (climbs[piece.road] ?? climbs.stairs)[isUp ? 0 : 1]
      // Whoever only wants to that floor has arrived with it.
      if (!next || next.climbs) begin({ road: '', length: 0, positions: [there, there] }, piece.toFloor)
      continue
    }
    const step = steps.at(-1)
    if (!step || !before || before.climbs) {
      begin(piece, piece.fromFloor)
      continue
    }
    const bend = bendBetween(around(pieces, place, -1), around(pieces, place, 1), isOnEarth)
    if (piece.road === before.road && (piece.road || Math.abs(bend) < corner)) {
      step.positions = [...step.positions, ...piece.positions.slice(1)]
      step.length += piece.length
      continue
    }
    step.turn = turnOf(bend)
    begin(piece, piece.fromFloor)
  }
  leaveOutHops(steps)
  const length = rounded(steps.reduce((sum, step) => sum + step.length, 0))
  return { length, steps: steps.map((step) => ({ ...step, length: rounded(step.length) })) }
}

/** Whoever stands at a corner, or wants to go there, isn't sent around it for a step or two. */
function leaveOutHops(steps: WayStep[]): void {
  const [first, second] = steps
  if (second && first.length < hop && first.floor === second.floor) {
    steps.shift()
    Object.assign(second, joined(first, second))
  }
  const [before, last] = steps.slice(-2)
  if (last && last.length < hop && last.floor === before.floor) {
    steps.pop()
    Object.assign(before, joined(before, last), { turn: last.turn })
  }
}

const joined = (one: WayStep, next: WayStep) => ({
  positions: [...one.positions, ...next.positions.slice(1)],
  length: one.length + next.length,
})

const rounded = (metres: number) => Math.round(metres * 100) / 100

/** A way without a name can turn anywhere, so each of its segments counts for itself. */
function piecesOf(stretch: Stretch, isOnEarth: boolean): Piece[] {
  const isClimb = stretch.fromFloor !== stretch.toFloor
  if (isClimb || stretch.road) return [{ ...stretch, climbs: isClimb }]
  const ways = wayAlong(stretch.positions, isOnEarth)
  return stretch.positions.slice(1).map((end, n) => ({
    ...{ ...stretch, climbs: false, length: ways[n + 1] - ways[n] },
    positions: [stretch.positions[n], end],
  }))
}

/** Positions from a corner away, before it or behind it, as far as one floor goes. */
function around(pieces: readonly Piece[], place: number, side: 1 | -1): Line {
  const line: Line = []
  let length = 0
  for (let n = side > 0 ? place : place - 1; pieces[n] && length < reach; n += side) {
    const piece = pieces[n]
    if (piece.climbs) break
    line.push(...(side > 0 ? piece.positions : piece.positions.toReversed()))
    length += piece.length
  }
  return line
}

/** Degrees to the right, −180 to 180, between two lines that both lead away from a corner. */
function bendBetween(back: Line, ahead: Line, isOnEarth: boolean): number {
  const from = heading(back, isOnEarth) + 180
  return ((heading(ahead, isOnEarth) - from + 900) % 360) - 180
}

/** Degrees clockwise from north, from the start of a line to where it is after `reach` metres. */
function heading(line: Line, isOnEarth: boolean): number {
  const ways = wayAlong(line, isOnEarth)
  const found = ways.findIndex((way) => way >= reach)
  const n = found < 0 ? line.length - 1 : found
  const [start, end] = [line[0], line[n]]
  const long = ways[n] - (ways[n - 1] ?? 0)
  const share = found > 0 && long ? (reach - ways[n - 1]) / long : 1
  const last: Position = line[n - 1] ?? start
  const there = [last[0] + (end[0] - last[0]) * share, last[1] + (end[1] - last[1]) * share]
  const [x, y] = metresAround(start, isOnEarth)(there)
  return (Math.atan2(x, y) * 180) / Math.PI
}

function turnOf(bend: number): number {
  const [, left, right] = bends.find(([until]) => Math.abs(bend) < until)!
  return bend < 0 ? left : right
}
