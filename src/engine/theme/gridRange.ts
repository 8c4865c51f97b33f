/*
 * Colours grid cells by the range their number falls in. Cells and legend both read the theme's
 * `classes`, so the two agree.
 */
import { ThemeType } from '../codes/ThemeType'
import { cellColors } from './cellColors'
import { classesOfRanges } from './classesOf'
import { rangeLegend } from './classLegend'
import { rangeClasses } from './classShapes'
import type { ThemeKind } from './ThemeKind'
import type { GridRangeTheme } from './types'

export const gridRange: ThemeKind<GridRangeTheme> = {
  code: ThemeType.GRIDRANGE,
  shape: { classes: rangeClasses },
  // Names no field, because `cells` gets its numbers as an argument.
  fields: () => [],
  cells: ({ classes }, numbers) => cellColors(classesOfRanges({ numbers }, classes), classes.items),
  legend: ({ classes }) => rangeLegend(classes),
}
