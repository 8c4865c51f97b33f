import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { valueLegend } from './classLegend'
import { valueClasses } from './classShapes'
import { labelKind } from './labelShape'
import type { ThemeKind } from './ThemeKind'
import type { UniqueLabelTheme } from './types'

export const uniqueLabel: ThemeKind<UniqueLabelTheme> = {
  code: ThemeType.LABELUNIQUE,
  shape: { field: text, classes: valueClasses, label: labelKind },
  fields: ({ field, label }) => [field, label.field],
  legend: ({ classes }) => valueLegend(classes).map((item) => ({ ...item, sample: 'text' })),
}
