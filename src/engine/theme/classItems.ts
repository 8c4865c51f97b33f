/** Classes as pages show them one by one, and take them back. */
import { RangeMode } from '../codes/RangeMode'
import { rgbOf, writtenRgb } from './chosenScheme'
import { rangeTitle, valueTitle } from './classLegend'
import { mostRanges } from './makeClasses'
import type { RangeClasses, ThemeClass, ValueClasses } from './types'

export interface ClassItem {
  visible: boolean
  color: { r: number; g: number; b: number }
  /** Of ranges: the first begins with "min", the last ends with "max". */
  start?: string | number
  end?: string | number
  caption?: string
  /** Of single values. */
  title?: string
}

const itemOf = ({ visible, color }: ThemeClass): ClassItem => ({ visible, color: rgbOf(color) })

export const valueItems = ({ items }: ValueClasses): ClassItem[] =>
  items.map((item) => ({ ...itemOf(item), title: valueTitle(item.value) }))

export const rangeItems = ({ items, breaks }: RangeClasses): ClassItem[] =>
  items.map((item, place) => ({
    ...itemOf(item),
    start: breaks[place - 1] ?? 'min',
    end: breaks[place] ?? 'max',
    caption: item.name ?? rangeTitle(breaks, place),
  }))

const classOf = ({ visible, color }: ClassItem): ThemeClass => ({
  visible: Boolean(visible),
  color: writtenRgb(color),
})

/** Undefined when the items aren't the same values. */
export function withValueItems(classes: ValueClasses, items: readonly ClassItem[]): ValueClasses | undefined {
  const isSame =
    items.length === classes.items.length &&
    items.every(({ title }, place) => title === valueTitle(classes.items[place]!.value))
  if (!isSame) return undefined
  return { ...classes, items: classes.items.map((item, place) => ({ ...item, ...classOf(items[place]!) })) }
}

/** Undefined when the bounds don't rise. */
export function withRangeItems(classes: RangeClasses, items: readonly ClassItem[]): RangeClasses | undefined {
  const breaks = items.slice(0, -1).map(({ end }) => (end === '' ? Number.NaN : Number(end)))
  const isRising = breaks.every((value, place) => Number.isFinite(value) && !(value <= breaks[place - 1]!))
  if (!isRising || items.length < 2 || items.length > mostRanges) return undefined
  const isMoved = String(breaks) !== String(classes.breaks)
  const mode = isMoved ? RangeMode.CUSTOMINTERVAL : classes.mode
  /** A name tells of bounds: it goes with them. */
  const kept = (place: number) => {
    const { name, ...item } = classes.items[place] ?? {}
    return rangeTitle(breaks, place) === rangeTitle(classes.breaks, place) ? { ...item, name } : item
  }
  return {
    ...classes,
    mode,
    breaks,
    items: items.map((item, place) => ({ ...kept(place), ...classOf(item) })),
  }
}
