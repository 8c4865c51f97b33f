/*
 * Writes one field of each object as text. The same `label` settings name the field, go to the
 * painting and make the single legend entry.
 */
import { ThemeType } from '../codes/ThemeType'
import { LabelPainting } from './LabelPainting'
import { labelKind } from './labelShape'
import type { ThemeKind } from './ThemeKind'
import type { LabelTheme } from './types'

export const label: ThemeKind<LabelTheme> = {
  code: ThemeType.LABEL,
  shape: { label: labelKind },
  fields: ({ label }) => [label.field],
  // The callback gives one colour whatever it is called with.
  paint: ({ label }, block, terms) => new LabelPainting(label, block, terms, () => label.style.color),
  legend: ({ label }) => [{ title: label.field, look: { text: label.style }, sample: 'text' }],
}
