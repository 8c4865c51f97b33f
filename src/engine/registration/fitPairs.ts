/** Finds the way that takes data to where control points say they belong. */
import { type TransformationKind, TransformationMode } from '../codes/TransformationMode'
import { DataError } from '../data/DataError'
import type { Position } from '../geometry/types'
import { leastSquares } from './leastSquares'

/** A place in the data, and where it belongs. */
export interface PointPair {
  original: Position
  target: Position
}

export interface Fit {
  move(position: Position): Position
  /** How far each pair ends beside its target; null when there are just enough pairs, which then say nothing of it. */
  errors: number[] | null
}

interface Kind {
  /** Pairs without which there is no answer. */
  least: number
  /** Which of the terms make the x and the y of a result. */
  terms: readonly [readonly number[], readonly number[]]
  /** How much of its own each term must have, or the points lie in one line, or on one curve. */
  own: number
}

const termsOf = ([x, y]: Position) => [1, x, y, x * x, x * y, y * y]
const all = [0, 1, 2, 3, 4, 5]
const flat = [0, 1, 2]

const kinds: Record<TransformationKind, Kind> = {
  [TransformationMode.OFFSET]: { least: 1, terms: [[0], [0]], own: 0 },
  [TransformationMode.RECTANGLE]: {
    least: 2,
    terms: [
      [0, 1],
      [0, 2],
    ],
    own: 1e-4,
  },
  [TransformationMode.LINE]: { least: 3, terms: [flat, flat], own: 1e-4 },
  [TransformationMode.QUADRATIC]: { least: 6, terms: [all, all], own: 1e-6 },
}

/** Rejects pairs that leave it open where data belong, or that would press them into one line. */
export function fitPairs(mode: TransformationKind, pairs: readonly PointPair[]): Fit {
  const { least, terms, own } = kinds[mode]
  if (pairs.length < least)
    throw new DataError('BadValue', `${least} control points are needed`, { code: 'too-few' })
  const from = frameOf(pairs.map(({ original }) => original))
  const to = frameOf(pairs.map(({ target }) => target))
  const isOffset = mode === TransformationMode.OFFSET
  if (isOffset) from.size = to.size = 1
  const inside = pairs.map(({ original }) => termsOf(entered(from, original)))
  const wanted = pairs.map(({ target }) => entered(to, target))

  const [across, up] = terms.map((used, axis) => {
    const factors = all.map(() => 0)
    // An offset keeps the size of things.
    const kept = axis + 1
    if (isOffset) factors[kept] = 1
    const found = leastSquares(
      inside.map((each) => used.map((term) => each[term])),
      wanted.map((place, n) => place[axis] - factors[kept] * inside[n][kept]),
      own,
    )
    if (!found) throw inLine()
    for (const [place, term] of used.entries()) factors[term] = found[place]
    return factors
  })
  if (isPressedFlat(mode, wanted)) throw inLine()

  const sum = ([a, b, c, d, e, f]: number[], x: number, y: number) =>
    a + b * x + c * y + (d * x + e * y) * x + f * y * y
  const move = (position: Position): Position => {
    const x = (position[0] - from.x) / from.size
    const y = (position[1] - from.y) / from.size
    return [sum(across, x, y) * to.size + to.x, sum(up, x, y) * to.size + to.y]
  }
  const beside = ({ original, target }: PointPair) => {
    const [x, y] = move(original)
    return Math.hypot(x - target[0], y - target[1])
  }
  return { move, errors: pairs.length > least ? pairs.map(beside) : null }
}

const inLine = () =>
  new DataError('BadValue', 'The control points lie in one line or too near to each other', {
    code: 'in-line',
  })

interface Frame {
  x: number
  y: number
  size: number
}

/** Large coordinates would drown what matters: here they are counted from their middle, in their own size. */
function frameOf(points: readonly Position[]): Frame {
  const middle = (axis: number) => {
    const first = points[0][axis]
    return first + points.reduce((sum, point) => sum + (point[axis] - first), 0) / points.length
  }
  const [x, y] = [middle(0), middle(1)]
  const size = Math.max(...points.flatMap((point) => [Math.abs(point[0] - x), Math.abs(point[1] - y)]))
  return { x, y, size: size || 1 }
}

const entered = ({ x, y, size }: Frame, point: Position): Position => [
  (point[0] - x) / size,
  (point[1] - y) / size,
]

/** Targets in one line would take all data there, and nothing would bring them back. */
function isPressedFlat(mode: TransformationKind, targets: readonly Position[]): boolean {
  if (mode === TransformationMode.OFFSET) return false
  const { terms, own } = kinds[mode === TransformationMode.RECTANGLE ? mode : TransformationMode.LINE]
  const places = targets.map(termsOf)
  const nothing = targets.map(() => 0)
  return terms.some(
    (used) =>
      !leastSquares(
        places.map((each) => used.map((term) => each[term])),
        nothing,
        own,
      ),
  )
}
