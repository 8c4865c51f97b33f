import { readableNumber } from '../data/readableNumber'
import type { ThemeLegendItem } from './ThemeKind'
import type { RangeClasses, ValueClasses } from './types'

/** The single value of a class, in words. */
export const valueTitle = (value: number | string): string =>
  typeof value === 'number' ? readableNumber(value) : value

export const valueLegend = ({ items }: ValueClasses): ThemeLegendItem[] =>
  items
    .filter(({ visible }) => visible)
    .map(({ value, name, color, look }) => ({ title: name ?? valueTitle(value), color, look }))

export const rangeLegend = ({ items, breaks }: RangeClasses): ThemeLegendItem[] =>
  items.flatMap(({ visible, name, color, look }, place) =>
    visible ? [{ title: name ?? rangeTitle(breaks, place), color, look }] : [],
  )

/** The first class has no lower bound and the last one no upper bound. */
export const rangeTitle = (breaks: readonly number[], place: number) =>
  `${breaks[place - 1] ?? 'min'} <= X < ${breaks[place] ?? 'max'}`

/** What is painted over the objects, whose own look may let the ground through. */
export const plainSample = (title: string, color: string | undefined): ThemeLegendItem => ({
  title,
  look: { fill: { color, opacity: 1 } },
  sample: 'fill',
})
