/*
 * Draws each object in the look of the range that its field's value falls into, and lists those
 * ranges in the legend.
 */
import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { classesOfRanges } from './classesOf'
import { rangeLegend } from './classLegend'
import { rangeClasses } from './classShapes'
import { objectLooks } from './objectLooks'
import type { ThemeKind } from './ThemeKind'
import type { RangeTheme } from './types'

export const range: ThemeKind<RangeTheme> = {
  code: ThemeType.RANGE,
  shape: { field: text, classes: rangeClasses },
  // `looks` reads this column without checking that it is there, so it has to be named here.
  fields: ({ field }) => [field],
  looks: ({ field, classes }, block) =>
    objectLooks(block, classesOfRanges(block.values[field]!, classes), classes.items),
  legend: ({ classes }) => rangeLegend(classes),
}
