/** Looks as map files keep them. */
import { color, flag, type Kind, number, optional, orNull, record, type Shape, text, word } from './shape'
import type { FillStyle, LineStyle, MarkerStyle, ObjectStyle, Style, TextStyle } from './style'

/**
 * Without a colour the attribute is left out and reads back as null. The other four must be there,
 * or reading throws.
 */
const marker: Shape<MarkerStyle> = {
  symbol: number,
  size: number,
  color: orNull(color),
  angle: number,
  opacity: number,
}
const line: Shape<LineStyle> = { symbol: number, width: number, color: orNull(color), opacity: number }
/**
 * `gradient` may be missing, and then the style has no such key; a word outside the three is
 * damaged.
 */
const fill: Shape<FillStyle> = {
  symbol: number,
  color: orNull(color),
  back: orNull(color),
  opacity: number,
  gradient: optional(word(['linear', 'radial', 'square'])),
}
export const textShape: Shape<TextStyle> = {
  font: text,
  size: number,
  color: orNull(color),
  angle: number,
  bold: flag,
  italic: flag,
  underline: flag,
  strikeout: flag,
  shadow: flag,
  outline: flag,
  alignment: optional(number),
}
/**
 * Each of the four is a child element that has to be there exactly once.
 */
export const styleShape: Shape<Style> = {
  marker: record(marker),
  line: record(line),
  fill: record(fill),
  text: record(textShape),
}

/** For looks that say only a part, and leave the rest to others. */
const part = <T extends object>(shape: Shape<T>) =>
  optional(
    record(
      Object.fromEntries(
        Object.entries<Kind<unknown>>(shape).map(([name, kind]) => [name, optional(kind)]),
      ) as Shape<Partial<T>>,
    ),
  )
/**
 * A look of { line: { width: 2 } } writes one `line` element with one attribute, and reads back
 * just as partial. `plot` has no kind here, so it isn't written.
 */
export const ownLook = record<Omit<ObjectStyle, 'plot'>>({
  marker: part(marker),
  line: part(line),
  fill: part(fill),
  text: part(textShape),
})
