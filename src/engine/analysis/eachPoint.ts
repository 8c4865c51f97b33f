import type { DataFile } from '../data/DataFile'
import { decodeGeometry } from '../data/geopackage/geometryBlob'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import { linesOf } from '../geometry/lines'
import type { Geometry, Position } from '../geometry/types'

/**
 * Calls for each point of a dataset; with a field of numbers only for those with a value there. Other shapes of a drawing are
 * passed over. Answers how many are damaged.
 */
export function eachPoint(
  { db }: DataFile,
  table: Table,
  take: (position: Position, key: number, value: number) => void,
  field = table.key,
): number {
  const [key, shape, value] = [table.key, table.geometry!, field].map(quoteName)
  const sql = `SELECT ${key}, ${shape}, ${value} FROM ${quoteName(table.name)}
    WHERE ${shape} IS NOT NULL AND ${value} IS NOT NULL`
  let damaged = 0
  db.each(sql, [], (row) => {
    const geometry = soundShape(row.bytes(1))
    if (!geometry) damaged++
    else if (geometry.type === 'Point' || geometry.type === 'MultiPoint')
      for (const [position] of linesOf(geometry)) take(position, row.number(0), row.number(2))
  })
  return damaged
}

/** Null when it is damaged. */
export function soundShape(stored: Uint8Array): Geometry | null {
  try {
    return decodeGeometry(stored)
  } catch {
    return null
  }
}
