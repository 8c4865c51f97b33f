import type { DataFile } from '../data/DataFile'
import { decodeGeometry } from '../data/geopackage/geometryBlob'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import type { Geometry } from '../geometry/types'

/**
 * Calls for each object that has a shape; with a field of numbers only for those with a value there. Answers how many
 * shapes are damaged.
 */
export function eachShape(
  { db }: DataFile,
  table: Table,
  take: (geometry: Geometry, key: number, value: number) => void,
  field = table.key,
): number {
  const [key, shape, value] = [table.key, table.geometry!, field].map(quoteName)
  const sql = `SELECT ${key}, ${shape}, ${value} FROM ${quoteName(table.name)}
    WHERE ${shape} IS NOT NULL AND ${value} IS NOT NULL`
  let damaged = 0
  db.each(sql, [], (row) => {
    const geometry = soundShape(row.bytes(1))
    if (geometry) take(geometry, row.number(0), row.number(2))
    else damaged++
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
