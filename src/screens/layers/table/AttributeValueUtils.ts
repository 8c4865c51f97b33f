/*
 * Fits a typed value to the type of its field and tells which keyboard that type needs. The type
 * picks one of four ways: whole numbers are clamped as bigints, decimals as plain numbers,
 * booleans go through a word test, and the rest is kept as text of limited length. An empty value
 * gives way to the default, and with neither the answer is an empty string.
 */
import { FieldType } from '@/bridge/EngineBridge'
import { isNumberText } from '@/components/Input/isNumberText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'

export type CellContent = string | number | boolean | null | undefined

/** Exact up to 64 bits, which numbers of the language are not. */
const wholeNumbers: Record<number, { least: bigint; greatest: bigint }> = {
  [FieldType.INT16]: { least: -(2n ** 15n), greatest: 2n ** 15n - 1n },
  [FieldType.INT32]: { least: -(2n ** 31n), greatest: 2n ** 31n - 1n },
  [FieldType.INT64]: { least: -(2n ** 63n), greatest: 2n ** 63n - 1n },
}
/**
 * Slightly below what the formats can hold, so a clamped result stays finite: '1e309' reads as
 * Infinity and becomes 1.7e308.
 */
const greatestDecimals: Record<number, number> = { [FieldType.SINGLE]: 3.4e38, [FieldType.DOUBLE]: 1.7e308 }
const longestText = 255

/**
 * A blank string must be ruled out first, since Number('') would be 0.
 */
const isNumeric = (value: CellContent) =>
  typeof value === 'number' || (typeof value === 'string' && value.trim() !== '' && isNumberText(value))
const isGiven = (value: CellContent) => value !== undefined && value !== null && value !== ''

/** Cut towards zero. Digits that a number can't hold exactly stay a text. */
function whole(value: CellContent, { least, greatest }: { least: bigint; greatest: bigint }) {
  // Plain digits are taken from the text, as Number would already round 9007199254740993. '-3.9'
  // gives '-' and '3'; '1e3' doesn't match and goes through Number.
  const [, sign = '', digits] = /^\s*([+-]?)(\d+)(\.\d*)?\s*$/.exec(String(value)) ?? []
  const number = Number(value)
  const exact = digits
    ? BigInt(`${sign === '-' ? '-' : ''}${digits}`)
    : Number.isFinite(number)
      ? BigInt(Math.trunc(number))
      : number > 0
        ? greatest
        : least
  const limited = exact < least ? least : exact > greatest ? greatest : exact
  return Number.isSafeInteger(Number(limited)) ? Number(limited) : String(limited)
}

function truth(value: CellContent, byDefault: CellContent): string | boolean {
  if (!isGiven(value) && !isGiven(byDefault)) return ''
  if (['1', 'true'].includes(String(value))) return true
  if (['0', 'false'].includes(String(value))) return false
  // Reached by an empty value or an unknown word: 'yes' without a default is true, '' with default
  // '0' is false.
  return !['0', 'false'].includes(String(byDefault))
}

/** How cells of an attribute table take what was typed. */
export const AttributeValueUtils = {
  isNumber: (type?: number) => type !== undefined && (type in wholeNumbers || type in greatestDecimals),

  getKeyboardType: (type?: number) => (AttributeValueUtils.isNumber(type) ? numberKeyboard : 'default'),

  /** What a field of that type keeps of a typed value. The default stands in for a value that says nothing. */
  getValueWithDefault(
    value: CellContent,
    byDefault: CellContent,
    type?: number,
  ): Exclude<CellContent, undefined> {
    const range = wholeNumbers[type ?? -1]
    const greatest = greatestDecimals[type ?? -1]
    if (range) {
      // The default is clamped too: '' with default '40000' gives 32767 for INT16.
      const given = [value, byDefault].find(isNumeric)
      return given === undefined ? (byDefault ?? '') : whole(given, range)
    }
    if (greatest) {
      if (!isNumeric(value)) return byDefault ?? ''
      return Math.max(-greatest, Math.min(greatest, Number(value)))
    }
    if (type === FieldType.BOOLEAN) return truth(value, byDefault)
    const content = isGiven(value) ? value : byDefault
    return typeof content === 'string' ? content.slice(0, longestText) : (content ?? '')
  },
}
