/*
 * Draws each object in the look of the class that has its field's value, and lists those values in
 * the legend.
 */
import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { classesOfValues } from './classesOf'
import { valueLegend } from './classLegend'
import { valueClasses } from './classShapes'
import { objectLooks } from './objectLooks'
import type { ThemeKind } from './ThemeKind'
import type { UniqueTheme } from './types'

export const unique: ThemeKind<UniqueTheme> = {
  code: ThemeType.UNIQUE,
  shape: { field: text, classes: valueClasses },
  // `looks` reads this column without checking that it is there, so it has to be named here.
  fields: ({ field }) => [field],
  looks: ({ field, classes }, block) =>
    objectLooks(block, classesOfValues(block.values[field]!, classes), classes.items),
  legend: ({ classes }) => valueLegend(classes),
}
