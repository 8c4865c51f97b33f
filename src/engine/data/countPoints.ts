/*
 * Sorts the points of a table into the cells of a grid over the bounds of a query. The index
 * answers a box for each object in an area: a box without extent is itself the point and is
 * counted at once, while the ids of the others are gathered and their shapes read afterwards. Each
 * point passes through one shared QuickWay, which leaves the moved place in its x and y.
 */
import { transformer } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { decodeGeometry } from './geopackage/geometryBlob'
import type { SpatialIndex } from './index/SpatialIndex'
import { type Keys, placeOfKey } from './Keys'
import { QuickWay } from './QuickWay'
import { quoteName } from './quoteName'
import type { Table } from './Table'
import type { CountQuery } from './types'

/** How many points lie in each cell, row by row from the top: all of them, where a view may leave some out. */
export function countPoints(
  file: DataFile,
  table: Table,
  index: SpatialIndex,
  { bounds, crs, width, height }: CountQuery,
  areas: readonly Bounds[],
  wanted?: Keys,
): Float32Array {
  // The pattern lets MULTIPOINT through as well.
  if (!/POINT/.test(table.shape)) throw new DataError('WrongKind', `${table.name} holds no points`)
  const cell = (bounds.right - bounds.left) / width
  const way = new QuickWay(transformer(table.crs, crs), areas[0]!, cell / 2)
  const counts = new Float32Array(width * height)
  const perUnit = [width / (bounds.right - bounds.left), height / (bounds.top - bounds.bottom)] as const
  const count = (x: number, y: number) => {
    way.move(x, y)
    // With left 0, right 100 and width 50, perUnit is 0.5 and x = 30 falls in column 15. A point
    // exactly on the right edge gives column 50 and isn't counted.
    const column = Math.floor((way.x - bounds.left) * perUnit[0])
    const row = Math.floor((bounds.top - way.y) * perUnit[1])
    if (column >= 0 && row >= 0 && column < width && row < height) counts[row * width + column]++
  }
  // A set, so that an object found in several areas is read once.
  const several = new Set<number>()
  const add = (id: number, left: number, bottom: number, right: number, top: number) => {
    if (wanted && placeOfKey(wanted, id) < 0) return
    if (left === right && bottom === top) count(left, bottom)
    else several.add(id)
  }
  for (const area of areas) index.each(area, add)
  const sql = `SELECT ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  file.db.eachKey(sql, [...several], (row) => {
    const shape = decodeGeometry(row.bytes(0))
    if (shape?.type === 'MultiPoint') for (const [x, y] of shape.coordinates) count(x!, y!)
  })
  return counts
}
