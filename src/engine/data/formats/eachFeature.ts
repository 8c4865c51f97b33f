import type { DataFile } from '../DataFile'
import { quoteName } from '../quoteName'
import { readFeatures } from '../readFeatures'
import type { Table } from '../Table'
import type { Feature } from '../types'

const atOnce = 500

/** All objects of a dataset, in the order of their keys. */
export function* eachFeature({ db }: DataFile, table: Table): Generator<Feature> {
  const key = quoteName(table.key)
  const sql = `SELECT ${key} FROM ${quoteName(table.name)} WHERE ${key} > ? ORDER BY ${key} LIMIT ${atOnce}`
  for (let last: number | bigint = -(2n ** 63n); ; ) {
    const ids: number[] = db.rows(sql, [last]).map(([id]) => Number(id))
    if (ids.length === 0) return
    yield* readFeatures(db, table, ids)
    last = ids.at(-1)!
  }
}
