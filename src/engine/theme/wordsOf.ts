import type { Column } from '../data/types'

/** Values as labels show them: numbers without the digits that only their storage adds, nothing for empty cells. */
export function wordsOf({ numbers, texts }: Column): string[] {
  const words = texts?.map((text) => text.replace(/\s+/g, ' ').trim())
  return Array.from(numbers, (number) => {
    if (Number.isNaN(number)) return ''
    if (words) return words[number]!
    if (Number.isInteger(number)) return String(number)
    return String(Number(number.toPrecision(Math.fround(number) === number ? 7 : 14)))
  })
}
