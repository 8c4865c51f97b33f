/*
 * Builds a label for a field out of loosely typed words, on top of the default text style.
 */
import { defaultStyle } from '../document/defaultStyle'
import { colorOf } from '../document/lookValues'
import { backShapeWords, chosen } from './themeWords'
import type { Label } from './types'

/** Labels with these words, as whoever makes them says. */
export function newLabel(field: string, terms: Readonly<Record<string, unknown>>): Label {
  // These defaults replace only undefined words. Null passes through.
  const { FontName = 'sans-serif', ForeColor = '#000000', LabelBackShape = 'NONE' } = terms
  // Font and colour come after the spread, so they win over the default style.
  const style = { ...defaultStyle(0).text, font: String(FontName), color: colorOf(String(ForeColor)) }
  return { field, style, back: chosen(backShapeWords, LabelBackShape), backColor: '#FFFFFF' }
}
