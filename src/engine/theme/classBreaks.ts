import { RangeMode } from '../codes/RangeMode'
import { DataError } from '../data/DataError'
import type { ClassMethod } from './types'

/**
 * Where the second class begins and each one after it, ascending. NaN stands for no value and counts nowhere. Standard
 * deviations give fewer classes than asked for where the data are not wide enough for more.
 */
export function classBreaks(all: ArrayLike<number>, method: ClassMethod, count: number): number[] {
  const values = Float64Array.from(all).filter(Number.isFinite)
  const [least, most] = endsOf(values)
  if (values.length === 0) throw new DataError('NoValues', 'There are no numbers to divide into classes')
  if (least === most) throw new DataError('AllEqual', `All values are ${least}`)
  if (method === RangeMode.LOGARITHM && least <= 0)
    throw new DataError('NotPositive', `${least} has no logarithm`)
  const at = methods[method](values, least, most, count)
  const found = Array.from({ length: count - 1 }, (_, n) => at(n + 1))
  const inside = method === RangeMode.STDDEVIATION ? found.filter(Number.isFinite) : found
  const gap = Math.min(...inside.map((value, n) => value - (n > 0 ? inside[n - 1]! : least)))
  if (!(gap > 0))
    throw new DataError('TooFewValues', `There are too few different values for ${count} classes`)
  return method === RangeMode.QUANTILE ? inside : inside.map((value) => rounded(value, gap))
}

type Divide = (values: Float64Array, least: number, most: number, count: number) => (n: number) => number

const evenly =
  (to: (value: number) => number, back: (value: number) => number): Divide =>
  (_, least, most, count) =>
  (n) =>
    back(to(least) + ((to(most) - to(least)) * n) / count)

const equally = evenly(
  (value) => value,
  (value) => value,
)

const methods: Record<ClassMethod, Divide> = {
  [RangeMode.EQUALINTERVAL]: equally,
  [RangeMode.CUSTOMINTERVAL]: equally,
  // Below 0 the root is taken of the size, so that both sides spread out from the middle.
  [RangeMode.SQUAREROOT]: evenly(
    (value) => Math.sign(value) * Math.sqrt(Math.abs(value)),
    (root) => Math.sign(root) * root * root,
  ),
  [RangeMode.LOGARITHM]: evenly(Math.log, Math.exp),
  [RangeMode.STDDEVIATION]: (values, least, most, count) => {
    let [sum, squares] = [0, 0]
    for (const value of values) sum += value
    const average = sum / values.length
    for (const value of values) squares += (value - average) ** 2
    const step = Math.sqrt(squares / values.length)
    /** The breaks inside the data that are nearest to the average, which is one of them or lies between two. */
    const breaks = (first: number) =>
      Array.from({ length: 2 * count }, (_, n) => first + n - count)
        .filter((steps) => average + steps * step > least && average + steps * step <= most)
        .sort((one, other) => Math.abs(one) - Math.abs(other))
        .slice(0, count - 1)
        .sort((one, other) => one - other)
    const [usual, other] = [breaks((count % 2) / 2), breaks(((count + 1) % 2) / 2)]
    const chosen = other.length > usual.length ? other : usual
    return (n) => average + (chosen[n - 1] ?? Number.NaN) * step
  },
  [RangeMode.QUANTILE]: (values, _least, _most, count) => {
    const sorted = values.toSorted()
    /** Where each different value begins, and which of them stands at each place. */
    const starts: number[] = []
    const ranks = Uint32Array.from(
      sorted,
      (value, at) => (value === sorted[at - 1] ? starts.length : starts.push(at)) - 1,
    )
    let last = 0
    // A value that many share fills a class of its own; the others divide what is left.
    return (n) => {
      const start = starts[last] ?? sorted.length
      const wanted = start + Math.floor((sorted.length - start) / (count - n + 1))
      last = Math.max(last + 1, Math.min(ranks[wanted]!, starts.length - count + n))
      return sorted[starts[last] ?? sorted.length - 1]!
    }
  },
}

export function endsOf(values: Float64Array): [least: number, most: number] {
  let [least, most] = [Infinity, -Infinity]
  for (const value of values) {
    if (value < least) least = value
    if (value > most) most = value
  }
  return [least, most]
}

/** As short a number as the distance to its neighbours allows: 3.45 in place of 3.4545454545454546. */
function rounded(value: number, gap: number): number {
  const digits = Math.ceil(-Math.log10(gap)) + 2
  return Number(value.toFixed(Math.max(0, Math.min(100, digits))))
}
