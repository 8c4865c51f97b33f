import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { rangeLegend } from './classLegend'
import { rangeClasses } from './classShapes'
import { labelKind } from './labelShape'
import type { ThemeKind } from './ThemeKind'
import type { RangeLabelTheme } from './types'

export const rangeLabel: ThemeKind<RangeLabelTheme> = {
  code: ThemeType.LABELRANGE,
  shape: { field: text, classes: rangeClasses, label: labelKind },
  fields: ({ field, label }) => [field, label.field],
  legend: ({ classes }) => rangeLegend(classes).map((item) => ({ ...item, sample: 'text' })),
}
