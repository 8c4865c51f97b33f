/*
 * Makes the classes of a theme, either one for each distinct value or one for each range between
 * breaks, and gives them new colours later on. Items and colours are matched by place, so both
 * must have the same length and order.
 */
import { DataError } from '../data/DataError'
import type { Column } from '../data/types'
import { classBreaks } from './classBreaks'
import { colorsOf } from './colorSchemes'
import type { ClassMethod, ColorScheme, RangeClasses, ValueClasses } from './types'

/** No legend could tell more colours apart. */
const mostValues = 500
export const mostRanges = 32

export function valueClassesOf({ numbers, texts }: Column, scheme: ColorScheme): ValueClasses {
  // A set holds NaN just once, so a single delete removes all empty cells.
  const found = new Set(numbers)
  found.delete(Number.NaN)
  if (found.size === 0) throw new DataError('NoValues', 'There are no values to tell apart')
  if (found.size > mostValues)
    throw new DataError('TooManyValues', `There are ${found.size} different values`)
  // With `texts`, the numbers are places in it; numeric collation sorts "9" before "10".
  const values = texts
    ? Array.from(found, (place) => texts[place]!).sort(new Intl.Collator('en', { numeric: true }).compare)
    : Array.from(found).sort((a, b) => a - b)
  const colors = colorsOf(scheme, values.length)
  return { scheme, items: values.map((value, place) => ({ value, visible: true, color: colors[place]! })) }
}

export function rangeClassesOf(
  values: ArrayLike<number>,
  mode: ClassMethod,
  count: number,
  scheme: ColorScheme,
): RangeClasses {
  // Rounded, then kept within 2 and 32: 1.4 becomes 2, 40 becomes 32.
  const breaks = classBreaks(values, mode, Math.max(2, Math.min(mostRanges, Math.round(count))))
  // Four breaks part five classes, hence one colour more than breaks.
  const colors = colorsOf(scheme, breaks.length + 1)
  return { scheme, mode, breaks, items: colors.map((color) => ({ visible: true, color })) }
}

/** Hidden classes stay hidden. */
export function recolored<T extends ValueClasses | RangeClasses>(classes: T, scheme: ColorScheme): T {
  const colors = colorsOf(scheme, classes.items.length)
  return {
    ...classes,
    scheme,
    items: classes.items.map((item, place) => ({ ...item, color: colors[place]! })),
  }
}
