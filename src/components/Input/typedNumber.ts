import { isNumberText } from './isNumberText'

const numberKeyboards = ['numeric', 'number-pad', 'decimal-pad', 'numbers-and-punctuation']
export const isForNumbers = (keyboardType = 'default') => numberKeyboards.includes(keyboardType)

/** Arabic keyboards write digits of their own, which no number is read from. */
export const withPlainDigits = (typed: string) =>
  typed.replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - '٠'.charCodeAt(0)))

/**
 * A number as it is meant: number keyboards of many countries have a comma and no point, and whoever wants less than the 0 that
 * stands in a field types the minus behind it.
 */
export const typedNumber = (typed: string) => withPlainDigits(typed).replace(/[,٫]/, '.').replace(/^0-/, '-')

/** Whether a text is a number, or the beginning of one. */
export const isNumberSoFar = (text: string) => /^-?\.?$/.test(text) || isNumberText(text)

/** What stands in a field with this keyboard after something was typed into `before`. */
export function textAfter(before: string, typed: string, keyboardType?: string): string {
  if (!isForNumbers(keyboardType)) return typed
  const next = typedNumber(typed)
  return isNumberSoFar(next) ? next : before
}
