/*
 * Turns what a caller hands over into the form stored for a field, or throws BadValue. Empty
 * values are settled first, then the field's type picks the conversion; the helpers answer
 * undefined for a refusal, which fieldValue turns into the error. takesValue runs the same path,
 * so the two cannot disagree.
 */
import { type FieldKind, FieldType } from '../codes/FieldType'
import { DataError } from './DataError'
import type { Field, Value } from './types'

/**
 * The bounds are bigints because those of INT64 lie beyond what a number holds exactly. SINGLE and
 * DOUBLE are left out and take the floating-point path in converted.
 */
const wholeNumbers: Partial<Record<FieldKind, [least: bigint, greatest: bigint]>> = {
  [FieldType.BYTE]: [0n, 255n],
  [FieldType.INT16]: [-(2n ** 15n), 2n ** 15n - 1n],
  [FieldType.INT32]: [-(2n ** 31n), 2n ** 31n - 1n],
  [FieldType.INT64]: [-(2n ** 63n), 2n ** 63n - 1n],
}

const truths: Record<string, number> = { true: 1, '1': 1, false: 0, '0': 0 }

/**
 * The value as the file keeps it. Text that says a number, a truth or a date is taken as such; whatever doesn't
 * fit the field's type is refused.
 */
export function fieldValue(field: Field, value: Value): Value {
  // Empty text is a value only in a text field; elsewhere it counts as null, so a required number
  // refuses it.
  if (value === null || value === undefined || (value === '' && !isText(field.type))) {
    if (field.required) throw new DataError('BadValue', `${field.name} needs a value`)
    return null
  }
  const stored = converted(field, value)
  if (stored === undefined) throw new DataError('BadValue', `This does not fit the type of ${field.name}`)
  return stored
}

/** Whether the field can hold the value. */
export function takesValue(field: Field, value: Value): boolean {
  try {
    fieldValue(field, value)
    return true
  } catch {
    return false
  }
}

export const isText = (type: FieldKind) =>
  type === FieldType.TEXT || type === FieldType.WTEXT || type === FieldType.CHAR

function converted({ type, length }: Field, value: NonNullable<Value>): Value | undefined {
  if (type === FieldType.LONGBINARY) return value instanceof Uint8Array ? value : undefined
  if (value instanceof Uint8Array) return undefined
  if (isText(type)) {
    const text = String(value)
    // Code points are counted, not UTF-16 units, so an emoji such as 😀 counts once. A length of 0
    // sets no limit.
    return length > 0 && [...text].length > length ? undefined : text
  }
  if (type === FieldType.BOOLEAN) return truths[String(value).toLowerCase()]
  if (type === FieldType.DATETIME) return typeof value === 'string' ? moment(value) : undefined
  const range = wholeNumbers[type]
  if (range) return whole(value, range)
  const number = typeof value === 'string' && value.trim() === '' ? Number.NaN : Number(value)
  // 1e39 is finite as a double but overflows to Infinity in a SINGLE, so it is refused there. What
  // fits is returned without rounding.
  return Number.isFinite(type === FieldType.SINGLE ? Math.fround(number) : number) ? number : undefined
}

function whole(
  value: string | number | bigint | boolean,
  [least, greatest]: [bigint, bigint],
): Value | undefined {
  let number: bigint
  try {
    // "+12.00" becomes "12". If nothing is left, "none" makes BigInt throw, where an empty text
    // would have given 0n; 12.5 throws as well.
    number = BigInt(typeof value === 'string' ? value.trim().replace(/^\+|\.0*$/g, '') || 'none' : value)
  } catch {
    return undefined
  }
  if (number < least || number > greatest) return undefined
  return Number.isSafeInteger(Number(number)) ? Number(number) : number
}

/** "2026-03-01 9:05" becomes "2026-03-01T09:05:00.000Z", the form that the file format asks for. */
function moment(text: string): string | undefined {
  const parts =
    /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[T ]+(\d{1,2}):(\d{2})(?::(\d{2})(\.\d+)?)?\s*(Z|[+-]\d{2}:?\d{2})?)?\s*$/i
  const found = parts.exec(text)
  if (!found) return undefined
  const [, year, month, day, hour = '0', minute = '00', second = '00', fraction = '.0', zone = 'Z'] = found
  const two = (part: string) => part.padStart(2, '0')
  // The day is kept apart from the zone for the calendar check, as a zone may move it: "2026-03-01
  // 00:30+02:00" becomes "2026-02-28T22:30:00.000Z". Without a zone the time is taken as UTC.
  const date = `${year}-${two(month!)}-${two(day!)}`
  const time = new Date(`${date}T${two(hour)}:${minute}:${second}${fraction.slice(0, 4)}${zone}`)
  // The calendar itself refuses a 30th of February by moving on to March.
  if (Number.isNaN(time.getTime()) || new Date(`${date}T00:00:00Z`).toISOString().slice(0, 10) !== date)
    return undefined
  return time.toISOString()
}
