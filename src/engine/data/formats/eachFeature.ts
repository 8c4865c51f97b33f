import type { DataFile } from '../DataFile'
import { shapesOf } from '../geopackage/geometryBlob'
import { isForeign } from '../geopackage/wellKnown'
import { quoteName } from '../quoteName'
import { readFeatures } from '../readFeatures'
import type { Table } from '../Table'
import type { Feature } from '../types'

const atOnce = 500

/** All objects of a dataset, in the order of their keys. A collection of several kinds of shape comes as several objects. */
export function* eachFeature({ db }: DataFile, table: Table): Generator<Feature> {
  const key = quoteName(table.key)
  const sql = `SELECT ${key} FROM ${quoteName(table.name)} WHERE ${key} > ? ORDER BY ${key} LIMIT ${atOnce}`
  for (let last: number | bigint = -(2n ** 63n); ; ) {
    const ids: number[] = db.rows(sql, [last]).map(([id]) => Number(id))
    if (ids.length === 0) return
    for (const feature of readFeatures(db, table, ids)) {
      const { original, ...plain } = feature
      const shapes = original && isForeign(original) ? shapesOf(original) : []
      if (shapes.length === 0) yield feature
      for (const geometry of shapes) yield { ...plain, geometry }
    }
    last = ids.at(-1)!
  }
}
