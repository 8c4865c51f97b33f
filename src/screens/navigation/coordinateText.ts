import { typedNumber } from '@/components/Input/typedNumber'

/** What of a typed text can stand for a coordinate: digits, one point, and a minus in front. */
export function clearNoNum(typed: string): string {
  const text = typedNumber(typed)
  const sign = text.trimStart().startsWith('-') ? '-' : ''
  const [whole = '', ...rest] = text.replace(/[^\d.]/g, '').split(/\.+/)
  if (rest.length) return `${sign}${whole}.${rest.join('')}`
  if (whole) return sign + Number(whole)
  return sign || '0'
}

/** A field in which no number stands yet counts as 0. */
export const coordinateOf = (text: string): number => Number(text) || 0
