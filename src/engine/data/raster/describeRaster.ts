import { DatasetType } from '../../codes/DatasetType'
import type { Bounds } from '../../geometry/types'
import { DataError } from '../DataError'
import type { Database } from '../storage/Database'
import { furtherBand, type Table } from '../Table'
import type { RasterClass } from '../types'

/** One resolution of a raster. Tiles are counted from the upper left corner. */
export interface Level {
  zoom: number
  tileWidth: number
  tileHeight: number
  cellWidth: number
  cellHeight: number
  /** The data file itself holds tiles of this level. */
  isStored: boolean
}

export interface RasterDescription {
  /** Table of each band with real values; a picture has all its bands in one. */
  tables: string[]
  bands: number
  /** Upper left corner of the first tile. */
  left: number
  top: number
  bounds: Bounds
  width: number
  height: number
  /** Coarsest first. */
  levels: Level[]
  /** How stored numbers become values; undefined for pictures. */
  values?: { scale: number; offset: number; empty: number | null }
  /** Some of its values have more digits than its tiles hold. */
  hasDigits: boolean
  /** What its values stand for, when it is a classified grid. */
  classes?: RasterClass[]
}

/** Where the values of a further band can lie. Some tools of other programs stumble over blanks, but old files have them. */
const namesOfBand = (name: string, band: number) => [`${name}_band_${band + 1}`, `${name} band ${band + 1}`]

/** A name for the table of a band that is to be made. Another dataset may have the usual one. */
export function newBandTable(db: Database, name: string, band: number): string {
  if (band === 0) return name
  const isTaken = (one: string) =>
    db.value('SELECT 1 FROM main.sqlite_master WHERE name = ? COLLATE NOCASE', [one]) !== undefined
  return namesOfBand(name, band).find((one) => !isTaken(one)) ?? namesOfBand(name, band)[0]!
}

/** The tables with the values of a dataset: one for each band of a grid. */
export function bandTables(db: Database, name: string): string[] {
  const tables = [name]
  const marks = 'gpkgext_quorvi_datasets'
  if (db.value('SELECT 1 FROM sqlite_master WHERE name = ?', [marks]) === undefined) return tables
  for (;;) {
    const isFurther = (one: string) =>
      db.value(`SELECT kind FROM ${marks} WHERE name = ?`, [one]) === furtherBand
    const next = namesOfBand(name, tables.length).find(isFurther)
    if (!next) return tables
    tables.push(next)
  }
}

export function isRaster({ kind }: Table): boolean {
  const kinds: number[] = [DatasetType.IMAGE, DatasetType.MBImage, DatasetType.GRID, DatasetType.DEM]
  return kinds.includes(kind)
}

export function describeRaster(db: Database, table: Table): RasterDescription {
  const { name, bounds } = table
  const [corner] = db.rows('SELECT min_x, max_y FROM gpkg_tile_matrix_set WHERE table_name = ?', [name])
  const levels = db
    .rows(
      `SELECT zoom_level, tile_width, tile_height, pixel_x_size, pixel_y_size FROM gpkg_tile_matrix
       WHERE table_name = ? ORDER BY zoom_level`,
      [name],
    )
    .map((row): Level => {
      const [zoom, tileWidth, tileHeight, cellWidth, cellHeight] = row as [
        number,
        number,
        number,
        number,
        number,
      ]
      return { zoom, tileWidth, tileHeight, cellWidth, cellHeight, isStored: hasTiles(db, name, zoom) }
    })
  const finest = levels.findLast(({ isStored }) => isStored) ?? levels.at(-1)
  if (!corner || !finest || !bounds) throw new DataError('Damaged', `${name} says nothing about its tiles`)
  const has = (wanted: string) =>
    db.value('SELECT 1 FROM sqlite_master WHERE name = ?', [wanted]) !== undefined
  const [values] = has('gpkg_2d_gridded_coverage_ancillary')
    ? db.rows(
        'SELECT scale, offset, data_null FROM gpkg_2d_gridded_coverage_ancillary WHERE tile_matrix_set_name = ?',
        [name],
      )
    : []
  const tables = values ? bandTables(db, name) : [name]
  return {
    tables,
    bands: values ? tables.length : table.bands || 3,
    left: Number(corner[0]),
    top: Number(corner[1]),
    bounds,
    width: Math.max(1, Math.round((bounds.right - bounds.left) / finest.cellWidth)),
    height: Math.max(1, Math.round((bounds.top - bounds.bottom) / finest.cellHeight)),
    levels: levels.filter(({ zoom }) => zoom <= finest.zoom),
    hasDigits:
      has('gpkgext_quorvi_digits') &&
      tables.some(
        (band) => db.value('SELECT 1 FROM gpkgext_quorvi_digits WHERE dataset = ?', [band]) !== undefined,
      ),
    ...(has('gpkgext_quorvi_classes') ? classesOf(db, name) : {}),
    values: values && {
      scale: Number(values[0]),
      offset: Number(values[1]),
      empty: values[2] as number | null,
    },
  }
}

function classesOf(db: Database, name: string): Pick<RasterDescription, 'classes'> {
  const rows = db.rows(
    'SELECT value, color, name FROM gpkgext_quorvi_classes WHERE dataset = ? ORDER BY value',
    [name],
  ) as [number, string | null, string][]
  return rows.length > 0
    ? { classes: rows.map(([value, color, named]) => ({ value, color, name: named })) }
    : {}
}

function hasTiles(db: Database, name: string, zoom: number): boolean {
  return (
    db.value(`SELECT 1 FROM "${name.replaceAll('"', '""')}" WHERE zoom_level = ? LIMIT 1`, [zoom]) !==
    undefined
  )
}
