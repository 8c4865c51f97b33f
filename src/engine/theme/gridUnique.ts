/*
 * Colours grid cells by their exact value instead of by range. Cells and legend both read the
 * theme's `classes`, so the two agree.
 */
import { ThemeType } from '../codes/ThemeType'
import { cellColors } from './cellColors'
import { classesOfValues } from './classesOf'
import { valueLegend } from './classLegend'
import { valueClasses } from './classShapes'
import type { ThemeKind } from './ThemeKind'
import type { GridUniqueTheme } from './types'

export const gridUnique: ThemeKind<GridUniqueTheme> = {
  code: ThemeType.GRIDUNIQUE,
  shape: { classes: valueClasses },
  // Names no field, because `cells` gets its numbers as an argument.
  fields: () => [],
  cells: ({ classes }, numbers) => cellColors(classesOfValues({ numbers }, classes), classes.items),
  legend: ({ classes }) => valueLegend(classes),
}
