/** What the distances of several zones are made from. Texts are as they were typed. */
export interface RadiusRange {
  start: string
  end: string
  step: string
  count: string
  /** The count rules in place of the step. */
  isCounted: boolean
}

/** More zones than these could not be told apart, and would take for ever. */
const most = 1000

/** The distances from the first to the last; nothing when they can't be made. */
export function radiusList(range: RadiusRange): number[] | undefined {
  const [start, end, step, count] = [range.start, range.end, range.step, range.count].map(Number) as [
    number,
    number,
    number,
    number,
  ]
  if (!(start < end)) return undefined
  if (range.isCounted) {
    if (!Number.isInteger(count) || count < 1 || count > most) return undefined
    const gap = (end - start) / Math.max(1, count - 1)
    return Array.from({ length: count }, (_, place) => clean(end - (count - 1 - place) * gap))
  }
  const steps = Math.ceil(clean((end - start) / step))
  if (!(step > 0) || steps >= most) return undefined
  return [...Array.from({ length: steps }, (_, place) => clean(start + place * step)), end]
}

/** Without the computer's last decimals. */
const clean = (value: number) => Number(value.toPrecision(12))
