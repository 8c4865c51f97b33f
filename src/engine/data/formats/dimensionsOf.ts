import type { DataFile } from '../DataFile'
import { kindOf } from '../geopackage/wellKnown'
import { quoteName } from '../quoteName'
import type { Table } from '../Table'
import { momentsOf } from './moments'

export interface Dimensions {
  heights: boolean
  measures: boolean
  /** Some of the measures say when positions were taken. */
  moments: boolean
}

/** What the shapes of a dataset have beside their places. */
export function dimensionsOf({ db }: DataFile, { name, geometry }: Table): Dimensions {
  const found: Dimensions = { heights: false, measures: false, moments: false }
  const told = db.value('SELECT z + m FROM gpkg_geometry_columns WHERE table_name = ?', [name])
  if (!geometry || !told) return found
  const shape = quoteName(geometry)
  db.each(`SELECT ${shape} FROM ${quoteName(name)} WHERE ${shape} IS NOT NULL`, [], (row) => {
    const stored = row.bytes(0)
    const { height, measure } = kindOf(stored)
    found.heights ||= height
    found.measures ||= measure
    found.moments ||= measure && momentsOf({ original: stored }).some(Boolean)
  })
  return found
}
