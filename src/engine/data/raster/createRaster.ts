/*
 * Lays out an empty tiled raster as rows and tables of a GeoPackage, without writing any tile.
 * Sizes are checked before the first write; then come the shared tables, the classes, and for each
 * band table its extent and its levels. A picture keeps its bands in one table, while a grid gets
 * a table for each band and a note on how stored numbers become values.
 */
import { DatasetType } from '../../codes/DatasetType'
import { DataError } from '../DataError'
import { classTable, coverageExtension, emptyCell, gridTables, tileTables } from '../geopackage/rasterSchema'
import { quoteName } from '../quoteName'
import type { Database } from '../storage/Database'
import type { RasterSpec } from '../types'
import { newBandTable } from './describeRaster'

/** Cells to a side of a tile. */
export const usualSide = 256
/** Cells of one raster: a million by a million. What the device has room for is far less. */
const mostCells = 1e12

/**
 * One row at most for each place, so a tile can be looked up by level, column and row; the notes
 * on grid tiles point to its id.
 */
export const tileTable = (name: string) => `CREATE TABLE main.${quoteName(name)} (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  zoom_level INTEGER NOT NULL,
  tile_column INTEGER NOT NULL,
  tile_row INTEGER NOT NULL,
  tile_data BLOB NOT NULL,
  UNIQUE (zoom_level, tile_column, tile_row)
)`

/** Tables that say where tiles lie, and what their numbers mean when they are values. */
export function prepareTileTables(db: Database, withValues: boolean): void {
  db.script(tileTables)
  const known = "SELECT 1 FROM main.sqlite_master WHERE name = 'gpkg_2d_gridded_coverage_ancillary'"
  if (withValues && db.value(known) === undefined) db.script(gridTables)
}

/**
 * Makes the tables of an empty raster, whose cells have no value yet, and answers them, one for each band that has its own.
 * Runs within the caller's transaction.
 */
export function createRaster(db: Database, spec: RasterSpec, srsId: number): string[] {
  const { name, type, width, height, bounds, bands, description = '', classes = [] } = spec
  const { tileSide = usualSide } = spec
  const isPicture = type === DatasetType.IMAGE
  const sizes = [width, height, bands].every((size) => Number.isInteger(size) && size > 0)
  const area = bounds.right > bounds.left && bounds.top > bounds.bottom
  // Bounds that are NaN are refused too, since no comparison with NaN holds.
  if (!sizes || !area || width * height > mostCells || (isPicture && bands !== 1 && bands !== 3))
    throw new DataError('BadValue', `${width} × ${height} cells in ${bands} bands make no raster`)
  prepareTileTables(db, !isPicture)
  if (classes.length > 0) db.script(classTable)
  for (const { value, color, name: named } of classes)
    db.run('INSERT INTO gpkgext_quorvi_classes VALUES (?, ?, ?, ?)', [name, value, color, named])

  const cellWidth = (bounds.right - bounds.left) / width
  const cellHeight = (bounds.top - bounds.bottom) / height
  // Each coarser level halves the resolution until one tile covers everything: 1000 × 600 cells
  // with a side of 256 give finest 2 and a reach of 1024 cells, so 4 × 4 tiles at level 2 and one
  // at level 0.
  const finest = Math.max(0, Math.ceil(Math.log2(Math.max(width, height) / tileSide)))
  const reach = tileSide * 2 ** finest
  const tables: string[] = []
  for (let band = 0; band < (isPicture ? 1 : bands); band++) {
    const table = newBandTable(db, name, band)
    tables.push(table)
    db.run(tileTable(table))
    db.run(
      `INSERT INTO gpkg_contents (table_name, data_type, identifier, description, min_x, min_y, max_x, max_y, srs_id)
       VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)`,
      [
        ...[table, isPicture ? 'tiles' : '2d-gridded-coverage', table, description],
        ...[bounds.left, bounds.bottom, bounds.right, bounds.top, srsId],
      ],
    )
    // The square of whole tiles grows right and down from the upper left corner, past the raster's
    // own bounds, which stay in gpkg_contents.
    db.run('INSERT INTO gpkg_tile_matrix_set VALUES (?, ?, ?, ?, ?, ?)', [
      ...[table, srsId, bounds.left, bounds.top - reach * cellHeight],
      ...[bounds.left + reach * cellWidth, bounds.top],
    ])
    for (let zoom = 0; zoom <= finest; zoom++)
      db.run('INSERT INTO gpkg_tile_matrix VALUES (?, ?, ?, ?, ?, ?, ?, ?)', [
        ...[table, zoom, 2 ** zoom, 2 ** zoom, tileSide, tileSide],
        ...[cellWidth * 2 ** (finest - zoom), cellHeight * 2 ** (finest - zoom)],
      ])
    if (isPicture) continue
    db.run('INSERT INTO gpkg_extensions VALUES (?, ?, ?, ?, ?)', [...coverageExtension(table)])
    // The empty number must be the one that packing writes in place of NaN, or cells without a
    // value would come back as numbers.
    db.run(
      `INSERT INTO gpkg_2d_gridded_coverage_ancillary (tile_matrix_set_name, datatype, data_null)
       VALUES (?, 'float', ${emptyCell})`,
      [table],
    )
  }
  return tables
}
