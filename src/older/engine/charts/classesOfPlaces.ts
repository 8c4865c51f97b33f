/*
 * Makes the classes by which a chart colours its values. Given bounds are taken as breaks;
 * otherwise the range of the values is split into equal intervals.
 */
import { RangeMode } from '@/engine/codes/RangeMode'
import { endsOf } from '@/engine/theme/classBreaks'
import { rangeClassesOf } from '@/engine/theme/makeClasses'
import type { RangeClasses } from '@/engine/theme/types'
import type { ChartColors } from './types'

/** One class for each colour. Values that are all alike have the last one. */
export function classesOfPlaces(values: Float64Array, { colors, bounds }: ChartColors): RangeClasses {
  const scheme = { kind: 'distinct', colors } as const
  const mode = RangeMode.EQUALINTERVAL
  const items = colors.map((color) => ({ visible: true, color }))
  // Breaks are one fewer than classes: three colours with the bounds [5] give two classes, and
  // bounds beyond the colours are dropped.
  if (bounds.length)
    return {
      ...{ scheme, mode },
      items: items.slice(0, bounds.length + 1),
      breaks: bounds.slice(0, colors.length - 1),
    }
  // Equal intervals need a range, so values that are all alike get a single class without breaks.
  const [least, most] = endsOf(values)
  return least < most && colors.length > 1
    ? rangeClassesOf(values, mode, colors.length, scheme)
    : { scheme, mode, items: items.slice(-1), breaks: [] }
}
