import type { DataFile } from '../data/DataFile'
import { decodeGeometry } from '../data/geopackage/geometryBlob'
import { quoteName } from '../data/quoteName'
import type { Table } from '../data/Table'
import type { Geometry } from '../geometry/types'

/** Calls for each object that has a shape. Answers how many shapes are damaged. */
export function eachShape(
  { db }: DataFile,
  table: Table,
  take: (geometry: Geometry, key: number) => void,
): number {
  const [key, shape] = [table.key, table.geometry!].map(quoteName)
  let damaged = 0
  db.each(`SELECT ${key}, ${shape} FROM ${quoteName(table.name)} WHERE ${shape} IS NOT NULL`, [], (row) => {
    const geometry = read(row.bytes(1))
    if (geometry) take(geometry, row.number(0))
    else damaged++
  })
  return damaged
}

function read(stored: Uint8Array): Geometry | null {
  try {
    return decodeGeometry(stored)
  } catch {
    return null
  }
}
