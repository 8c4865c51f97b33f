import type { DataFile } from '../DataFile'
import { kindOf } from '../geopackage/wellKnown'
import { quoteName } from '../quoteName'
import type { Table } from '../Table'
import { momentsOf } from './moments'

/** What positions have beside their place. Moments are measures that say when a position of a line was taken. */
export type Dimension = 'heights' | 'measures' | 'moments'

/** What each format has a place for. Pictures have nothing of the kind. */
const kept: Record<string, readonly Dimension[]> = {
  shp: ['heights', 'measures', 'moments'],
  kml: ['heights', 'moments'],
  kmz: ['heights', 'moments'],
  gpx: ['heights', 'moments'],
  geojson: ['heights'],
  dxf: ['heights'],
}

const lineCodes = [2, 5]

export function dimensionsOf({ db }: DataFile, { name, geometry }: Table): Set<Dimension> {
  const found = new Set<Dimension>()
  const told = db.value('SELECT z + m FROM gpkg_geometry_columns WHERE table_name = ?', [name])
  if (!geometry || !told) return found
  const shape = quoteName(geometry)
  db.each(`SELECT ${shape} FROM ${quoteName(name)} WHERE ${shape} IS NOT NULL`, [], (row) => {
    const stored = row.bytes(0)
    const { code, height, measure } = kindOf(stored)
    if (height) found.add('heights')
    if (!measure) return
    const isTrack = lineCodes.includes(code) && momentsOf({ original: stored }).some(Boolean)
    found.add(isTrack ? 'moments' : 'measures')
  })
  return found
}

/** What a file of this kind will be without. */
export const lostDimensions = (file: DataFile, table: Table, kind: string): Dimension[] =>
  [...dimensionsOf(file, table)].filter((dimension) => !kept[kind]?.includes(dimension))
