import type { MergeMode } from '../attributePages'

export const pageSize = 30
/** A table holds about so many of its rows at a time, however many there are. */
const mostHeld = 120
/** The next page is asked for when so many rows are left before the end of those that are held. */
const ahead = 15

export interface RowWindow<Row> {
  /** Place of the first row in the whole table; always that of a page. */
  start: number
  rows: readonly Row[]
}

const toPages = (rows: number) => Math.round(rows / pageSize) * pageSize

/** What stays held after a page has joined `rows` at their beginning ("refresh") or their end. */
export function withinLimit<Row>(rows: readonly Row[], start: number, mode: MergeMode): RowWindow<Row> {
  const tooMany = rows.length - mostHeld
  if (tooMany <= 0 || mode === 'reset') return { start, rows }
  if (mode === 'refresh') return { start, rows: rows.slice(0, mostHeld) }
  return { start: start + toPages(tooMany), rows: rows.slice(toPages(tooMany)) }
}

/** The page that is missing around the rows in sight, and how it joins those that are held. */
export function missingPage(
  { start, rows }: RowWindow<unknown>,
  sight: { first: number; last: number },
  total: number,
): { page: number; mode: MergeMode } | undefined {
  const end = start + rows.length
  if (sight.first >= end || sight.last < start) {
    const page = Math.floor(Math.min(sight.first, total - 1) / pageSize)
    return total > 0 ? { page, mode: 'reset' } : undefined
  }
  if (end < total && sight.last + ahead >= end) return { page: end / pageSize, mode: 'loadMore' }
  if (start > 0 && sight.first - ahead < start) return { page: start / pageSize - 1, mode: 'refresh' }
  return undefined
}
