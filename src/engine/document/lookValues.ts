/** Values of a look as callers give them, checked before a map or an object keeps them. */
import { TextAlignment } from '../codes/TextAlignment'
import type { Color } from './style'

/**
 * Text such as "12" comes out as the number 12; undefined, NaN and infinities throw.
 */
export function number(value: number): number {
  const known = Number(value)
  if (!Number.isFinite(known)) throw new Error(`${value} is no number`)
  return known
}

export function positive(value: number): number {
  if (!(number(value) > 0)) throw new Error('A size is greater than nothing')
  return Number(value)
}

export const held = (value: number, least: number, greatest: number) =>
  Math.max(least, Math.min(greatest, number(value)))

/**
 * 30 percent transparency gives an opacity of 0.7; values outside 0 to 100 are held at the nearer
 * end.
 */
export const opacityOf = (percent: number) => 1 - held(percent, 0, 100) / 100
/**
 * Rounding removes the floating-point remainder, so 0.7 reads as 30 again.
 */
export const transparencyOf = (opacity: number) => Math.round((1 - opacity) * 100)

export function alignmentOf(code: number): number {
  if (!(Object.values(TextAlignment) as number[]).includes(code)) throw new Error(`${code} is no alignment`)
  return code
}

/**
 * "NULL", in capitals only, means no colour. Capitals in the result make equal colours equal
 * strings.
 */
export function colorOf(color: string): Color {
  if (color === 'NULL') return null
  if (!/^#[0-9a-f]{6}$/i.test(color)) throw new Error(`"${color}" is no colour`)
  return color.toUpperCase()
}
