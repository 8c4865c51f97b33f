import type { ThemeLegendItem } from './ThemeKind'
import type { RangeClasses, ValueClasses } from './types'

export const valueLegend = ({ items }: ValueClasses): ThemeLegendItem[] =>
  items
    .filter(({ visible }) => visible)
    .map(({ value, name, color }) => ({ title: name ?? String(value), color }))

export const rangeLegend = ({ items, breaks }: RangeClasses): ThemeLegendItem[] =>
  items.flatMap(({ visible, color }, place) => (visible ? [{ title: rangeTitle(breaks, place), color }] : []))

/** The first class has no lower bound and the last one no upper bound. */
export const rangeTitle = (breaks: readonly number[], place: number) =>
  `${breaks[place - 1] ?? 'min'} <= X < ${breaks[place] ?? 'max'}`

/** What is painted over the objects, whose own look may let the ground through. */
export const plainSample = (title: string, color: string | undefined): ThemeLegendItem => ({
  title,
  look: { fill: { color, opacity: 1 } },
  sample: 'fill',
})
