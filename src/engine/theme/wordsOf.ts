import { readableNumber } from '../data/readableNumber'
import type { Column } from '../data/types'

/** Values as labels show them: numbers as tables do, without the digits that only their storage adds, nothing for empty cells. */
export function wordsOf({ numbers, texts }: Column): string[] {
  const words = texts?.map((text) => text.replace(/\s+/g, ' ').trim())
  return Array.from(numbers, (number) => {
    if (Number.isNaN(number)) return ''
    if (words) return words[number]!
    const isShort = Math.fround(number) === number && !Number.isInteger(number)
    return readableNumber(isShort ? Number(number.toPrecision(7)) : number)
  })
}
