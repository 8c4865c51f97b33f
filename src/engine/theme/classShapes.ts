/** Classes and colour schemes as map files keep them. */
import { RangeMode } from '../codes/RangeMode'
import {
  code,
  color,
  colors,
  flag,
  numbers,
  optional,
  record,
  records,
  type Shape,
  text,
  textOrNumber,
  word,
} from '../document/shape'
import { ownLook } from '../document/styleShape'
import type { ColorScheme, RangeClasses, ThemeClass, ValueClass, ValueClasses } from './types'

const scheme: Shape<ColorScheme> = { kind: word(['ordered', 'opposed', 'distinct']), colors }
/**
 * Shared by both kinds of classes; a class without a name gets its title from its value or bounds.
 */
const rangeItem: Shape<ThemeClass> = { name: optional(text), visible: flag, color, look: optional(ownLook) }
/**
 * The type of a value matters when classes are looked up: 5 and "5" are different keys.
 */
const valueItem: Shape<ValueClass> = { value: textOrNumber, ...rangeItem }

export const schemeKind = record(scheme)
export const valueClasses = record<ValueClasses>({ scheme: schemeKind, items: records(valueItem, 'class') })
/**
 * Items hold no bounds: the second one reaches from breaks[0] up to breaks[1].
 */
export const rangeClasses = record<RangeClasses>({
  mode: code(Object.values(RangeMode)),
  breaks: numbers,
  scheme: schemeKind,
  items: records(rangeItem, 'class'),
})
