/*
 * Describes the parts a label must have; of these only `backColor` may be null.
 */
import { color, orNull, record, text, word } from '../document/shape'
import { textShape } from '../document/styleShape'
import { backShapes, type Label } from './types'

export const labelKind = record<Label>({
  field: text,
  back: word(backShapes),
  backColor: orNull(color),
  style: record(textShape),
})
