import type { Rgb } from '@/utils/dataUtil'

/** A class of a thematic layer as the engine hands it out and takes it back, with all else that it holds. */
export interface ThemeItem {
  visible: boolean
  color: Rgb
  /** Bounds of a range: numbers, as such or as texts. The first begins with "min", the last ends with "max". */
  start?: string | number
  end?: string | number
  caption?: string
  /** The value of all others. */
  title?: string
}

export const isRange = ({ start }: ThemeItem) => start !== undefined

/** More classes would be told apart by nobody, and a slip of the finger must not ask for millions. */
export const mostRanges = 32

const bounded = (item: ThemeItem, start = item.start, end = item.end): ThemeItem => ({
  ...item,
  start,
  end,
  caption: `${start} <= X < ${end}`,
})

const isWhole = (text: string) => /^\s*-?\d+\s*$/.test(text)

/** To how many decimal places bounds are shown and typed: to none, unless whole numbers would put two of them together. */
export function decimalsOf(items: readonly ThemeItem[]): number {
  const bounds = items.slice(0, -1).map(({ end }) => Number(end))
  const steps = bounds.slice(1).map((bound, place) => bound - bounds[place]!)
  // A bound that stands alone is compared with 0.
  const least = steps.length > 0 ? Math.min(...steps) : Math.abs(bounds[0] ?? 0)
  return least > 0 && least < 1 ? Math.min(100, Math.ceil(-Math.log10(least)) + 1) : 0
}

/** Ends a range at another number, kept between its neighbours. Nothing for other texts. */
export function moveBound(
  items: readonly ThemeItem[],
  place: number,
  text: string,
): readonly ThemeItem[] | undefined {
  const [item, next] = [items[place], items[place + 1]]
  const decimals = decimalsOf(items)
  const typed = text.replace(',', '.')
  const isNumber = decimals > 0 ? typed.trim() !== '' && Number.isFinite(Number(typed)) : isWhole(text)
  if (!item || !next || !isNumber) return undefined
  const rounded = (value: number) => Number(value.toFixed(decimals))
  const step = 10 ** -decimals
  const lowest = rounded(rounded(Number(item.start)) + step)
  const highest = rounded(rounded(Number(next.end)) - step)
  let bound = rounded(Number(typed))
  // "min" and "max" hold nothing back.
  if (bound > highest) bound = highest
  if (bound < lowest) bound = lowest
  return items.with(place, bounded(item, item.start, bound)).with(place + 1, bounded(next, bound))
}

/**
 * Spreads so many ranges evenly between the first and the last one, or as many as there can be. Nothing for a text that
 * is no such number.
 */
export function spreadRanges(items: readonly ThemeItem[], text: string): readonly ThemeItem[] | undefined {
  const count = Math.min(mostRanges, Number(text))
  const [first, last] = [items[0], items.at(-1)]
  if (!isWhole(text) || count < 3 || !first || !last) return undefined
  const lowest = Number(first.end)
  // Two ranges have one bound, and no room between them.
  const highest = Number(last.start) > lowest ? Number(last.start) : lowest + count - 2
  const step = (highest - lowest) / (count - 2)
  const between = Array.from({ length: count - 2 }, (_, place) => {
    const item = (place < items.length - 2 && items[place + 1]) || {
      visible: true,
      color: { r: 0, g: 0, b: 0 },
    }
    return bounded(item, lowest + step * place, lowest + step * (place + 1))
  })
  return [first, ...between, bounded(last, highest)]
}
