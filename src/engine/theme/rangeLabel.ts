/*
 * Writes a label at each object: one field gives the words, the range that another field's value
 * falls into gives the colour.
 */
import { ThemeType } from '../codes/ThemeType'
import { text } from '../document/shape'
import { classesOfRanges } from './classesOf'
import { rangeLegend } from './classLegend'
import { rangeClasses } from './classShapes'
import { classColors, LabelPainting } from './LabelPainting'
import { labelKind } from './labelShape'
import type { ThemeKind } from './ThemeKind'
import type { RangeLabelTheme } from './types'

export const rangeLabel: ThemeKind<RangeLabelTheme> = {
  code: ThemeType.LABELRANGE,
  shape: { field: text, classes: rangeClasses, label: labelKind },
  // Both columns have to be in the block: `paint` reads the first itself, and the label takes its
  // words from the second.
  fields: ({ field, label }) => [field, label.field],
  paint({ field, classes, label }, block, terms) {
    const places = classesOfRanges(block.values[field]!, classes)
    return new LabelPainting(label, block, terms, classColors(places, classes.items, label.style.color))
  },
  // The entries are those of a plain range theme, with the sample replaced by text.
  legend: ({ classes }) => rangeLegend(classes).map((item) => ({ ...item, sample: 'text' })),
}
