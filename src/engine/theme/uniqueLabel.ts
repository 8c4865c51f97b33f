/*
 * Writes a label at each object: one field gives the words, the class that has another field's
 * value gives the colour.
 */
import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { classesOfValues } from './classesOf'
import { valueLegend } from './classLegend'
import { valueClasses } from './classShapes'
import { classColors, LabelPainting } from './LabelPainting'
import { labelKind } from './labelShape'
import type { ThemeKind } from './ThemeKind'
import type { UniqueLabelTheme } from './types'

export const uniqueLabel: ThemeKind<UniqueLabelTheme> = {
  code: ThemeType.LABELUNIQUE,
  shape: { field: text, classes: valueClasses, label: labelKind },
  // Both columns have to be in the block: `paint` reads the first itself, and the label takes its
  // words from the second.
  fields: ({ field, label }) => [field, label.field],
  paint({ field, classes, label }, block, terms) {
    const places = classesOfValues(block.values[field]!, classes)
    return new LabelPainting(label, block, terms, classColors(places, classes.items, label.style.color))
  },
  // The entries are those of a plain unique theme, with the sample replaced by text.
  legend: ({ classes }) => valueLegend(classes).map((item) => ({ ...item, sample: 'text' })),
}
