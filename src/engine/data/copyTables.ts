/*
 * Copies datasets from one file to another, or within one file, with SQL that runs on the target's
 * connection and reads the source under a schema name. Within one define call, copyTables finds a
 * name for each dataset and hands it to copyRaster or copyObjects. Both make the new tables before
 * they fill them with INSERT ... SELECT, and then carry over or correct the notes about them. The
 * source's own connection serves only to look up what its tables are like. Coordinate systems go
 * through systemId, since a system may have another number in each file.
 */
import { freeName } from '@/platform/files/freeName'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { checkNewName, createDataset, deleteDataset, systemId } from './defineDataset'
import { classTable, coverageExtension, digitTable, systemOfHeights } from './geopackage/rasterSchema'
import { ownTables } from './geopackage/schema'
import { inSystem } from './geopackage/wellKnown'
import { type Goal, teachMoving } from './moveDataset'
import { noteMove } from './movedBy'
import { quoteName } from './quoteName'
import { prepareTileTables, tileTable } from './raster/createRaster'
import { describeRaster, isRaster, newBandTable } from './raster/describeRaster'
import type { Database } from './storage/Database'
import { geometryColumn, styleColumn, textColumn } from './systemNames'
import { furtherBand, keyField, type Table } from './Table'
import type { Value } from './types'

/** Where a copy of a single dataset goes: to this name, which must be free, and into another system. */
export interface Move extends Goal {
  name: string
  /** The dataset of that name gives way, as one that was moved by this. */
  replacedBy?: string
}

/** Copies datasets with everything they hold and answers their names in the target, where no name is taken twice. */
export function copyTables(
  source: DataFile,
  datasets: string[],
  target: DataFile,
  move?: Move,
  wanted?: string,
): string[] {
  // Throws before the source is attached or anything is written.
  if (wanted !== undefined) checkNewName(wanted)
  const tables = datasets.map((name) => source.table(name))
  // schema is where the source's tables are read: main within one file, source when another file
  // is attached.
  const copyAll = (schema: string) =>
    target.define('', (db) => {
      // The old dataset goes first, because createDataset refuses a name that sqlite_master still
      // holds.
      if (move?.replacedBy !== undefined) deleteDataset(target, target.table(move.name))
      const names = tables.map((table) => {
        // Read anew for each table, since the copies made just before have taken names too.
        const taken = db.rows('SELECT name FROM main.sqlite_master').flat().map(String)
        const name = move?.name ?? freeName(wanted ?? table.name, taken)
        if (isRaster(table)) copyRaster(source.db, table, db, schema, name)
        else copyObjects(source.db, table, target, schema, name, move)
        return name
      })
      if (move?.replacedBy) noteMove(db, move.name, move.replacedBy)
      return names
    })
  if (source === target) return copyAll('main')
  if (target.readOnly) throw new DataError('ReadOnly', `${target.path} is open for reading only`)
  // ATTACH and DETACH stand outside the define call, because SQLite can't detach a database in the
  // middle of a transaction.
  target.db.run('ATTACH ? AS source', [source.db.name])
  try {
    return copyAll('source')
  } finally {
    // Runs after a failed copy as well; otherwise the name source would still be in use at the
    // next ATTACH.
    target.db.run('DETACH source')
  }
}

/** Whether a file says which of its tables go beyond the core of the format. */
const hasExtensions = (db: Database) =>
  db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkg_extensions'") !== undefined

/**
 * Makes an empty dataset, then gathers pairs of a target column and an SQL expression over the
 * source, from which one INSERT ... SELECT is built. Rows of a view go in without a key, so SQLite
 * numbers them.
 */
function copyObjects(
  source: Database,
  table: Table,
  target: DataFile,
  schema: string,
  name: string,
  move?: Move,
): void {
  const { kind, description, fields, geometry } = table
  const crs = move?.crs ?? table.crs
  // The source's own word for its shapes is passed on, so a table of POLYGON stays one instead of
  // becoming MULTIPOLYGON.
  createDataset(target, { name, type: kind, crs, description, fields }, table.shape)
  const { db } = target
  const columns: [to: string, from: string][] = []
  // Rows of a view may share a key.
  if (!table.isView) columns.push([keyField.name, quoteName(table.key)])
  const values: Value[] = []
  // This has to come before the INSERT, which calls moved_shape. The function it answers is called
  // only after the INSERT, when the shapes have gone through, and gives the new bounds.
  const reach = geometry && move && teachMoving(db, table, move)
  if (geometry && move) columns.push([geometryColumn, `moved_shape(${quoteName(geometry)})`])
  else if (geometry) {
    // Each shape names its system by the number that this has in its own file.
    const srsId = systemId(db, crs)
    // Bytes 5 to 8 of a GeoPackage shape, counted from 1 as substr does, hold the number of its
    // system. For 4326 they are E6 10 00 00 in little-endian order. Shapes with just these bytes
    // are copied as they are; others, big-endian ones among them, go through in_this_file.
    const number = new Uint8Array(4)
    new DataView(number.buffer).setInt32(0, srsId, true)
    // A missing shape makes the comparison in CASE NULL, so it ends up in ELSE and comes here,
    // where it stays null.
    db.define('in_this_file', (shape) => (shape instanceof Uint8Array ? inSystem(shape, srsId) : null))
    const shape = quoteName(geometry)
    columns.push([
      geometryColumn,
      `CASE WHEN substr(${shape}, 5, 4) = ? THEN ${shape} ELSE in_this_file(${shape}) END`,
    ])
    values.push(number)
  }
  if (table.hasText) columns.push([textColumn, textColumn])
  if (table.hasStyle) columns.push([styleColumn, styleColumn])
  for (const field of fields) columns.push([field.name, quoteName(field.name)])
  const to = columns.map(([column]) => quoteName(column)).join(', ')
  const from = columns.map(([, value]) => value).join(', ')
  db.run(
    `INSERT INTO main.${quoteName(name)} (${to}) SELECT ${from} FROM ${schema}.${quoteName(table.name)}`,
    values,
  )
  // createDataset sets z by the kind and m to 0; what the source says about its own shapes
  // replaces both.
  if (geometry)
    db.run(
      `UPDATE main.gpkg_geometry_columns SET (z, m) =
         (SELECT z, m FROM ${schema}.gpkg_geometry_columns WHERE table_name = ?)
       WHERE table_name = ?`,
      [table.name, name],
    )
  // Only entries about types of geometry come along, under the copy's own column name. One for a
  // spatial index would be untrue, as no index is copied here.
  if (geometry && hasExtensions(source))
    db.run(
      `INSERT INTO main.gpkg_extensions SELECT ?, ?, extension_name, definition, scope
       FROM ${schema}.gpkg_extensions WHERE table_name = ? AND extension_name LIKE 'gpkg_geom_%'`,
      [name, geometryColumn, table.name],
    )
  // Without known bounds the four columns stay empty, as createDataset left them.
  const bounds = reach ? reach() : table.bounds
  if (!bounds) return
  const { left, bottom, right, top } = bounds
  db.run('UPDATE main.gpkg_contents SET min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?', [
    ...[left, bottom, right, top],
    name,
  ])
}

function copyRaster(source: Database, table: Table, db: Database, schema: string, name: string): void {
  const { tables, values, bands, classes, hasDigits } = describeRaster(source, table)
  db.script(ownTables)
  prepareTileTables(db, values !== undefined)
  // Classes belong to the name of the dataset and not to a band, so they are copied once, before
  // the loop.
  if (classes) {
    db.script(classTable)
    db.run(
      `INSERT INTO main.gpkgext_quorvi_classes
       SELECT ?, value, color, name FROM ${schema}.gpkgext_quorvi_classes WHERE dataset = ?`,
      [name, table.name],
    )
  }
  if (hasDigits) db.script(digitTable)
  const srsId = systemId(db, table.crs)
  // Called for its effect alone: the system of the heights has to be noted in the target.
  if (values) systemId(db, systemOfHeights)
  tables.forEach((from, band) => {
    const to = newBandTable(db, name, band)
    db.run(tileTable(to))
    // SELECT * needs both tables to have their columns in the same order. It brings the ids of the
    // tiles along, to which tpudt_id in the notes below refers.
    db.run(`INSERT INTO main.${quoteName(to)} SELECT * FROM ${schema}.${quoteName(from)}`)
    const copyNotes = (place: string, columns: string, named: string) =>
      db.run(
        `INSERT INTO main.${place} (${named}, ${columns}) SELECT ?1, ${columns} FROM ${schema}.${place} WHERE ${named} = ?2`,
        [to, from],
      )
    copyNotes('gpkg_contents', 'data_type, description, min_x, min_y, max_x, max_y', 'table_name')
    // copyNotes left these two columns out: the identifier must be unique in a file, and the
    // number of the system is the target's.
    db.run('UPDATE main.gpkg_contents SET identifier = ?1, srs_id = ?2 WHERE table_name = ?1', [to, srsId])
    copyNotes('gpkg_tile_matrix_set', 'srs_id, min_x, min_y, max_x, max_y', 'table_name')
    db.run('UPDATE main.gpkg_tile_matrix_set SET srs_id = ? WHERE table_name = ?', [srsId, to])
    copyNotes(
      'gpkg_tile_matrix',
      'zoom_level, matrix_width, matrix_height, tile_width, tile_height, pixel_x_size, pixel_y_size',
      'table_name',
    )
    // This comes before the coverage entry is inserted below, where OR IGNORE then passes over one
    // that came along. The other way round, this plain INSERT could meet a double.
    if (hasExtensions(source))
      copyNotes('gpkg_extensions', 'column_name, extension_name, definition, scope', 'table_name')
    if (hasDigits) copyNotes('gpkgext_quorvi_digits', 'zoom_level, tile_column, tile_row, cells', 'dataset')
    if (values) {
      // Copies that earlier versions made lack it.
      db.run('INSERT OR IGNORE INTO gpkg_extensions VALUES (?, ?, ?, ?, ?)', [...coverageExtension(to)])
      copyNotes(
        'gpkg_2d_gridded_coverage_ancillary',
        'datatype, scale, offset, precision, data_null',
        'tile_matrix_set_name',
      )
      copyNotes(
        'gpkg_2d_gridded_tile_ancillary',
        'tpudt_id, scale, offset, min, max, mean, std_dev',
        'tpudt_name',
      )
    }
    db.run('INSERT INTO gpkgext_quorvi_datasets VALUES (?, ?, ?)', [
      to,
      band === 0 ? table.kind : furtherBand,
      bands,
    ])
  })
}
