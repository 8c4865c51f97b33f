import { isNumberText } from './isNumberText'

const numberKeyboards = ['numeric', 'number-pad', 'decimal-pad', 'numbers-and-punctuation']
export const isForNumbers = (keyboardType = 'default') => numberKeyboards.includes(keyboardType)

/** Arabic keyboards write digits of their own, which no number is read from. */
export const withPlainDigits = (typed: string) =>
  typed.replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - '٠'.charCodeAt(0)))

/** What copied numbers may bear: a minus of their own, and marks for the direction of writing, which nobody sees. */
const withPlainSigns = (typed: string) =>
  withPlainDigits(typed)
    .replace(/[\u061C\u200E\u200F\u2066-\u2069]/g, '')
    .replace(/[−–]/g, '-')

/** A comma with another mark behind it parts thousands, and so does a point before a comma. */
function withoutThousands(text: string): string {
  if (/,.*[,.]/.test(text)) return text.replaceAll(',', '')
  return /\.\d{3},\d/.test(text) ? text.replaceAll('.', '') : text
}

/**
 * A number as it is meant: number keyboards of many countries have a comma and no point, and whoever wants less than the 0 that
 * stands in a field types the minus behind it.
 */
export const typedNumber = (typed: string) =>
  withoutThousands(withPlainSigns(typed)).replace(/[,٫]/, '.').replace(/^0-/, '-')

/** Whether a text is a number, or the beginning of one. */
export const isNumberSoFar = (text: string) => /^-?\.?$/.test(text) || isNumberText(text)

/** What stands in a field with this keyboard after something was typed into `before`. */
export function textAfter(before: string, typed: string, keyboardType?: string): string {
  if (!isForNumbers(keyboardType)) return typed
  const next = typedNumber(typed)
  return isNumberSoFar(next) ? next : before
}
