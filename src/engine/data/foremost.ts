import type { Bounds } from '../geometry/types'
import type { SpatialIndex } from './index/SpatialIndex'
import { type Keys, placeOfKey } from './Keys'
import type { RecordPages } from './RecordPages'
import type { Table } from './Table'

/** So many can be shown as they are. */
const shownAnyway = 20_000

/**
 * The ids of those who stand for their neighbours: in each square of `cell` the one whose fields hold the most. Undefined when
 * there are few enough for all.
 */
export function foremost(
  { pages, table, index }: { pages: RecordPages; table: Table; index: SpatialIndex },
  { area, cell, fields }: { area: Bounds; cell: number; fields: readonly string[] },
  meeting?: Keys,
): Float64Array | undefined {
  const ids: number[] = []
  const squares: number[] = []
  index.each(area, (id, left, bottom, right, top) => {
    if (meeting && placeOfKey(meeting, id) < 0) return
    ids.push(id)
    // Squares lie fast on the ground: a map that moves on shows the same ones.
    squares.push(Math.floor((left + right) / 2 / cell) + 2 ** 26 * Math.floor((bottom + top) / 2 / cell))
  })
  if (ids.length <= shownAnyway) return undefined
  const amounts = new Float64Array(ids.length)
  for (const field of fields) {
    const { numbers } = pages.values(table, field, ids)
    for (let i = 0; i < amounts.length; i++) amounts[i]! += Math.abs(numbers[i]!) || 0
  }
  const best = new Map<number, number>()
  for (const [i, square] of squares.entries()) {
    const other = best.get(square)
    if (other === undefined || amounts[i]! > amounts[other]!) best.set(square, i)
  }
  return Float64Array.from(best.values(), (i) => ids[i]!).sort()
}
