import type { Bounds } from '../geometry/types'
import { storedBounds, united } from './geopackage/geometryBlob'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import type { Table } from './Table'

/** How far the objects of a dataset reach, found by looking at each; null when none has a shape that can be read. */
export function reachOf(db: Database, { name, geometry }: Table): Bounds | null {
  if (!geometry) return null
  let reach: Bounds | null = null
  const shape = quoteName(geometry)
  db.each(`SELECT ${shape} FROM ${quoteName(name)} WHERE ${shape} IS NOT NULL`, [], (row) => {
    const box = boxOf(row.bytes(0))
    if (box) reach = united(reach, box)
  })
  return reach
}

/** A damaged shape reaches nowhere, and costs no other object. */
function boxOf(shape: Uint8Array): Bounds | null {
  try {
    return storedBounds(shape)
  } catch {
    return null
  }
}
