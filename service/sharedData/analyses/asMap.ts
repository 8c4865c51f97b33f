/*
 * Turns the values and shapes of an analysis into a map that can be drawn. Classes come first,
 * since both the colours and the class number of each value depend on them; the bounds come from
 * the shapes alone. Colours are read as # and six hexadecimal digits, so #ff8000 becomes 255, 128,
 * 0.
 */
import { transformer, webMercator, wgs84 } from '@/engine/geometry/crs'
import { classesOfRanges } from '@/engine/theme/classesOf'
import { colorsOf } from '@/engine/theme/colorSchemes'
import { rangeClassesOf } from '@/engine/theme/makeClasses'
import type { RangeClasses } from '@/engine/theme/types'
import type { AnalysisOrder } from './readOrder'
import type { Areas, ResultMap, Ring } from './types'

/** Divides the values into classes and gives each its colour. */
export function asMap(name: string, { values, ...shapes }: Areas, order: AnalysisOrder): ResultMap {
  const classes = classesFor(values, order)
  return {
    ...{ name, ...shapes, bounds: boundsOf(shapes) },
    colors: classes.items.map(({ color }) =>
      [1, 3, 5].map((at) => Number.parseInt(String(color).slice(at, at + 2), 16)),
    ),
    classes: [...classesOfRanges({ numbers: Float64Array.from(values) }, classes)],
  }
}

/** Few different values make fewer classes, and one value alone makes one. */
function classesFor(values: number[], { mode, scheme, classes }: AnalysisOrder): RangeClasses {
  // Tries one class fewer after each TooFewValues. The values 1, 1, 1, 7 end with two classes.
  for (let count = classes; count > 1; count--)
    try {
      return rangeClassesOf(values, mode, count, scheme)
    } catch (error) {
      const { name } = error as Error
      // Fewer classes can't divide equal values, so the single class below takes them. Errors of
      // other kinds go on to the caller.
      if (name === 'AllEqual') break
      if (name !== 'TooFewValues') throw error
    }
  const items = colorsOf(scheme, 1).map((color) => ({ visible: true, color }))
  return { mode, scheme, breaks: [], items }
}

function boundsOf({ corners = [], middles = [], regions = [] }: Omit<Areas, 'values'>): ResultMap['bounds'] {
  let [left, bottom, right, top] = [Infinity, Infinity, -Infinity, -Infinity]
  // A ring is a flat list of x and y in turn, moved by the given offset.
  const hold = (ring: Ring, x = 0, y = 0) => {
    for (let n = 0; n < ring.length; n += 2) {
      left = Math.min(left, x + ring[n]!)
      right = Math.max(right, x + ring[n]!)
      bottom = Math.min(bottom, y + ring[n + 1]!)
      top = Math.max(top, y + ring[n + 1]!)
    }
  }
  // The corners are relative to a middle: from -10 to 10 around a middle at 30 they reach from 20
  // to 40. Regions have their own coordinates and need no offset.
  for (let n = 0; n < middles.length; n += 2) hold(corners, middles[n], middles[n + 1])
  for (const ring of regions.flat()) hold(ring)
  const toDegrees = transformer(webMercator, wgs84)!
  // Two opposite corners are enough, because web Mercator keeps meridians and parallels straight
  // and in order.
  const [[west, south], [east, north]] = [toDegrees([left, bottom]), toDegrees([right, top])]
  return { left: west!, bottom: south!, right: east!, top: north! }
}
