import { isNumberText } from '@/components/Input/isNumberText'

/**
 * What a typed text becomes when its editing ends. In a range such as "[0, 10)" a square bracket puts its bound in the
 * place of what lies beyond, a round one the value `first`. A side without a bound is free, and an empty text stays empty.
 */
export function checkedNumber(text: string, range = '', first = ''): string {
  if (text === '') return ''
  const isNumber = text.trim() !== '' && isNumberText(text)
  const [lowest = '', highest = ''] = range
    .replace(/[[\]()]/g, '')
    .split(',', 2)
    .map((bound) => bound.trim())
  if (!isNumber) return lowest || highest
  if (lowest !== '' && Number(text) <= Number(lowest)) return range.includes('[') ? lowest : first
  if (highest !== '' && Number(text) >= Number(highest)) return range.includes(']') ? highest : first
  return text
}
