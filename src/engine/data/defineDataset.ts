/** Making and removing datasets and their fields. Each call is one transaction. */
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import type { CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { fieldValue } from './fieldValue'
import { columnType } from './geopackage/columnTypes'
import { systemOfHeights } from './geopackage/rasterSchema'
import { ownTables } from './geopackage/schema'
import { placeText, systemText } from './geopackage/systemText'
import { quoteName } from './quoteName'
import { createRaster } from './raster/createRaster'
import { bandTables, isRaster } from './raster/describeRaster'
import type { Database } from './storage/Database'
import { geometryColumn, isSystemName, styleColumn, textColumn } from './systemNames'
import { furtherBand, keyField, refuseView, type Table } from './Table'
import type { DatasetSpec, Field, FieldChanges, RasterSpec } from './types'

/** What GeoPackage calls the shapes of each kind that has any. */
const shapeNames: Partial<Record<DatasetKind, string>> = {
  [DatasetType.POINT]: 'POINT',
  [DatasetType.LINE]: 'MULTILINESTRING',
  [DatasetType.Network]: 'GEOMETRY',
  [DatasetType.REGION]: 'MULTIPOLYGON',
  [DatasetType.TEXT]: 'POINT',
  [DatasetType.POINT3D]: 'POINT',
  [DatasetType.PointZ]: 'POINT',
  [DatasetType.LINE3D]: 'MULTILINESTRING',
  [DatasetType.LineZ]: 'MULTILINESTRING',
  [DatasetType.REGION3D]: 'MULTIPOLYGON',
  [DatasetType.RegionZ]: 'MULTIPOLYGON',
  [DatasetType.CAD]: 'GEOMETRY',
  [DatasetType.NETWORK3D]: 'GEOMETRY',
}
/**
 * These get z = 1 in gpkg_geometry_columns, by which GeoPackage demands heights; the others get 0,
 * which forbids them.
 */
const withHeight = new Set<DatasetKind>([
  DatasetType.POINT3D,
  DatasetType.PointZ,
  DatasetType.LINE3D,
  DatasetType.LineZ,
  DatasetType.REGION3D,
  DatasetType.RegionZ,
  DatasetType.NETWORK3D,
])

/** Beginnings that the file format and SQLite keep for themselves. */
const reserved = /^(v?gpkg|gpkgext|sqlite|rtree)_/i

/** Other names that SQLite has for the key, and gives to no column that comes later. */
const rowNumber = /^(rowid|oid|_rowid_)$/i

/** Codes of systems that only one file knows begin here, beyond all that are given out. */
const firstOwnSystem = 900001

/** A table can't have more, some of them ours. */
const mostColumns = 2000

/** `shapeOfCopy`: what the file that the objects come from calls their shapes. It may be anybody's file. */
export function createDataset(file: DataFile, spec: DatasetSpec, shapeOfCopy = ''): void {
  const { name, type, crs, fields = [], description = '', multiPoint } = spec
  const ownShape = multiPoint && shapeNames[type] === 'POINT' ? 'MULTIPOINT' : shapeNames[type]
  // This text becomes part of CREATE TABLE, where nothing can be bound, so only plain letters
  // pass. `POLYGON` is taken as it is, while `POINT Z`, with its space, gives way to the shape of
  // the kind.
  const shape = /^[a-z]+$/i.test(shapeOfCopy) ? shapeOfCopy : ownShape
  // A tabular dataset goes on without a shape and gets neither a geometry column nor a row in
  // gpkg_geometry_columns.
  if (!shape && type !== DatasetType.TABULAR)
    throw new DataError('WrongKind', `A dataset of kind ${type} can't be made so`)
  checkNewTable(file.db, name)
  // A field named like the key is dropped without an error, since the key column is made below in
  // any case.
  const wanted = fields.filter((field) => field.name.toLowerCase() !== keyField.name.toLowerCase())
  const names = wanted.map((field) => field.name.toLowerCase())
  // Finds a name that stood earlier in the list: in a, b, a the third has index 2 but indexOf 0.
  // Small letters are compared because SQLite takes Name and name for the same column.
  const double = names.find((field, index) => names.indexOf(field) < index)
  if (double) throw new DataError('Exists', `The field ${double} comes twice`)

  file.define(name, (db) => {
    db.script(ownTables)
    const srsId = shape ? systemId(db, crs) : 0
    // AUTOINCREMENT keeps SQLite from giving the id of a deleted object to a new one.
    const columns = [`${quoteName(keyField.name)} INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL`]
    if (shape) columns.push(`${geometryColumn} ${shape}`)
    if (type === DatasetType.TEXT || type === DatasetType.CAD)
      columns.push(`${textColumn} TEXT`, `${styleColumn} TEXT`)
    // A text dataset has four columns of its own (key, geometry, text and style), so 1996 fields
    // still fit and 1997 don't.
    if (columns.length + wanted.length > mostColumns)
      throw new DataError('Untaken', `${name} can't have ${wanted.length} fields`, { code: 'many-fields' })
    for (const field of wanted) columns.push(declaration(db, field))
    db.run(`CREATE TABLE ${quoteName(name)} (${columns.join(', ')})`)
    db.run(
      'INSERT INTO gpkg_contents (table_name, data_type, identifier, description, srs_id) VALUES (?, ?, ?, ?, ?)',
      [name, shape ? 'features' : 'attributes', name, description, srsId],
    )
    // The last 0 is m. copyObjects replaces z and m afterwards by what the source says.
    if (shape)
      db.run('INSERT INTO gpkg_geometry_columns VALUES (?, ?, ?, ?, ?, 0)', [
        ...[name, geometryColumn, shape, srsId],
        withHeight.has(type) ? 1 : 0,
      ])
    db.run('INSERT INTO gpkgext_quorvi_datasets (name, kind) VALUES (?, ?)', [name, type])
    for (const field of wanted) describeField(db, name, field)
  })
}

/**
 * Makes one table for each band. The first is noted under the kind of the dataset and later ones
 * as furtherBand, each with the number of bands, so that the tables can be told apart.
 */
export function createRasterDataset(file: DataFile, spec: RasterSpec): void {
  const { name, type, crs, bands } = spec
  const kinds: DatasetKind[] = [DatasetType.IMAGE, DatasetType.MBImage, DatasetType.GRID, DatasetType.DEM]
  if (!kinds.includes(type)) throw new DataError('WrongKind', `A dataset of kind ${type} is no raster`)
  checkNewTable(file.db, name)
  file.define(name, (db) => {
    db.script(ownTables)
    const tables = createRaster(db, spec, systemId(db, crs))
    // The number isn't needed here; the call makes sure that the system of heights is noted in the
    // file.
    if (type !== DatasetType.IMAGE) systemId(db, systemOfHeights)
    for (const [band, table] of tables.entries())
      db.run('INSERT INTO gpkgext_quorvi_datasets VALUES (?, ?, ?)', [
        ...[table, band === 0 ? type : furtherBand],
        bands,
      ])
  })
}

/** What the file says about a table, and in which column it names that. */
const notes = [
  ['gpkg_geometry_columns', 'table_name'],
  ['gpkg_extensions', 'table_name'],
  ['gpkg_data_columns', 'table_name'],
  ['gpkg_metadata_reference', 'table_name'],
  ['gpkg_ogr_contents', 'table_name'],
  ['gpkg_2d_gridded_tile_ancillary', 'tpudt_name'],
  ['gpkg_2d_gridded_coverage_ancillary', 'tile_matrix_set_name'],
  ['gpkg_tile_matrix', 'table_name'],
  ['gpkg_tile_matrix_set', 'table_name'],
  ['gpkgext_quorvi_datasets', 'name'],
  ['gpkgext_quorvi_fields', 'dataset'],
  ['gpkgext_quorvi_classes', 'dataset'],
  ['gpkgext_quorvi_digits', 'dataset'],
  ['gpkgext_quorvi_registered', 'dataset'],
  ['gpkg_contents', 'table_name'],
] as const

/**
 * Removes the tables of all bands with the notes about each. Of a view only the view itself goes,
 * not the tables that it reads.
 */
export function deleteDataset(file: DataFile, { name, geometry, isView }: Table): void {
  file.define(name, (db) => {
    // Not every GeoPackage has all the tables of notes, and a DELETE from one that isn't there
    // would fail.
    const known = new Set(db.rows("SELECT name FROM sqlite_master WHERE type IN ('table', 'view')").flat())
    // The name that GeoPackage gives a spatial index: for a table roads with the column geom it is
    // rtree_roads_geom. It is a table in its own right, so dropping the dataset would leave it
    // behind.
    const index = `rtree_${name}_${geometry}`
    if (known.has(index)) db.run(`DROP TABLE ${quoteName(index)}`)
    for (const table of bandTables(db, name)) {
      db.run(`DROP ${isView ? 'VIEW' : 'TABLE'} ${quoteName(table)}`)
      // gpkg_contents comes last in notes, because other tables of GeoPackage refer to its rows by
      // foreign keys.
      for (const [place, column] of notes)
        if (known.has(place)) db.run(`DELETE FROM ${place} WHERE ${column} = ?`, [table])
    }
  })
}

/** Its objects keep their ids. Pictures and grids lie in several tables, and keep their names. */
export function renameDataset(file: DataFile, table: Table, name: string): void {
  const { name: former, geometry } = table
  refuseView(table)
  if (isRaster(table)) throw new DataError('WrongKind', `${former} is a raster`)
  // If only capitals change, checkNewTable would find the dataset itself and report the name as
  // taken, so just the form of the name is checked.
  const isSame = name.toLowerCase() === former.toLowerCase()
  if (isSame) checkName(name)
  else checkNewTable(file.db, name)
  const change = (db: Database, from: string, to: string) =>
    db.run(`ALTER TABLE ${quoteName(from)} RENAME TO ${quoteName(to)}`)
  file.define(former, (db) => {
    const known = new Set(db.rows("SELECT name FROM sqlite_master WHERE type = 'table'").flat())
    const index = `rtree_${former}_${geometry}`
    // When only capitals differ the index keeps its name, as SQLite finds it either way.
    if (known.has(index) && !isSame) change(db, index, `rtree_${name}_${geometry}`)
    // The file takes a name that differs in its capitals alone for one that is taken.
    const between = isSame ? `${former} ${crypto.randomUUID()}` : former
    if (isSame) change(db, former, between)
    change(db, between, name)
    // Comes after the table has its new name, because the triggers are looked up by the table they
    // belong to.
    if (known.has(index) && !isSame) renameTriggers(db, name, index, `rtree_${name}_${geometry}`)
    // Only an identifier equal to the former name follows; a title that was chosen otherwise
    // stays.
    db.run('UPDATE gpkg_contents SET identifier = ? WHERE identifier = ?', [name, former])
    for (const [place, column] of notes)
      if (known.has(place)) db.run(`UPDATE ${place} SET ${column} = ? WHERE ${column} = ?`, [name, former])
  })
}

/** Other programs look for those that keep their index by its name. */
function renameTriggers(db: Database, table: string, from: string, to: string): void {
  // SQLite can't rename a trigger, so each one is dropped and made again from its stored text
  // under the new name.
  const triggers = "SELECT name, sql FROM sqlite_master WHERE type = 'trigger' AND tbl_name = ?"
  for (const [trigger, sql] of db.rows(triggers, [table]) as [string, string][]) {
    // Triggers that don't belong to the index are left alone.
    if (!trigger.startsWith(`${from}_`)) continue
    db.run(`DROP TRIGGER ${quoteName(trigger)}`)
    // If the index goes from rtree_roads_geom to rtree_ways_geom, the trigger
    // rtree_roads_geom_insert keeps its ending `_insert` and becomes rtree_ways_geom_insert. The
    // function as second argument keeps a $ in a name from being read as a pattern of replace.
    db.run(sql.replace(quoteName(trigger), () => quoteName(to + trigger.slice(from.length))))
  }
}

/**
 * Refuses a name that the key, the geometry or another field has already, whatever its capitals,
 * as SQLite would do for columns.
 */
function checkNewField({ key, geometry = '', fields }: Table, name: string): void {
  checkName(name)
  if (isSystemName(name)) throw new DataError('BadName', `${name} is kept for the system`)
  if (rowNumber.test(name)) throw new DataError('BadName', `${name} is kept for the file itself`)
  const taken = [key, geometry, ...fields.map((field) => field.name)].map((each) => each.toLowerCase())
  if (taken.includes(name.toLowerCase())) throw new DataError('Exists', `There is a field ${name} already`)
}

/** A field that belongs to the user. */
function ownField({ fields }: Table, name: string): Field {
  const field = fields.find((one) => one.name.toLowerCase() === name.toLowerCase())
  // A name of the system that isn't among the fields passes this check, so that the next line
  // reports it as kept rather than as not found.
  if (!field && !isSystemName(name)) throw new DataError('NotFound', `There is no field ${name}`)
  if (!field || field.system) throw new DataError('BadName', `The field ${name} is kept`)
  return field
}

export function addField(file: DataFile, table: Table, field: Field): void {
  refuseView(table)
  checkNewField(table, field.name)
  file.define(table.name, (db) => {
    db.script(ownTables)
    // Rows that are there already take the default from the declaration.
    db.run(`ALTER TABLE ${quoteName(table.name)} ADD COLUMN ${declaration(db, field)}`)
    describeField(db, table.name, field)
  })
}

/** Its values stay as they are. */
export function changeField(file: DataFile, table: Table, former: string, changes: FieldChanges): void {
  refuseView(table)
  const field = ownField(table, former)
  const { name, required } = changes
  // A change of capitals alone isn't checked as a new name, since it would clash with the field
  // itself.
  if (name.toLowerCase() !== field.name.toLowerCase()) checkNewField(table, name)
  // Rows without a value have to be filled when a field becomes required, and only the default can
  // fill them.
  if (required && !field.required && field.defaultValue === null)
    throw new DataError('BadValue', `${name} has no value for objects that lack one`)
  const [place, column] = [quoteName(table.name), quoteName(name)]
  file.define(table.name, (db) => {
    db.script(ownTables)
    // The renaming comes first, because the statements on the table after it use the new name.
    if (name !== field.name)
      db.run(`ALTER TABLE ${place} RENAME COLUMN ${quoteName(field.name)} TO ${column}`)
    // Empty rows are filled before NOT NULL is set, which they would otherwise break.
    if (required && !field.required)
      db.run(`UPDATE ${place} SET ${column} = ? WHERE ${column} IS NULL`, [
        fieldValue(field, field.defaultValue),
      ])
    if (required !== field.required)
      db.run(`ALTER TABLE ${place} ALTER COLUMN ${column} ${required ? 'SET' : 'DROP'} NOT NULL`)
    // The row under the former name has to go by itself: describeField replaces only a row of the
    // same name, so a renamed field would be described twice.
    db.run('DELETE FROM gpkgext_quorvi_fields WHERE dataset = ? AND name = ?', [table.name, field.name])
    describeField(db, table.name, { ...field, ...changes })
    if (hasColumnNotes(db))
      db.run('UPDATE gpkg_data_columns SET column_name = ? WHERE table_name = ? AND column_name = ?', [
        ...[name, table.name, field.name],
      ])
  })
}

export function removeField(file: DataFile, table: Table, name: string): void {
  refuseView(table)
  const field = ownField(table, name)
  file.define(table.name, (db) => {
    db.script(ownTables)
    // SQLite refuses to drop a column that an index still uses; the error then ends the
    // transaction before any notes are removed.
    db.run(`ALTER TABLE ${quoteName(table.name)} DROP COLUMN ${quoteName(field.name)}`)
    const own = [table.name, field.name]
    db.run('DELETE FROM gpkgext_quorvi_fields WHERE dataset = ? AND name = ?', own)
    if (hasColumnNotes(db))
      db.run('DELETE FROM gpkg_data_columns WHERE table_name = ? AND column_name = ?', own)
  })
}

/** Other programs say there what a field is called, and which values it may have. */
const hasColumnNotes = (db: Database): boolean =>
  db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkg_data_columns'") !== undefined

/** A default fills the rows that are there already. */
function declaration(db: Database, field: Field): string {
  checkName(field.name)
  const value = field.defaultValue === null ? null : fieldValue(field, field.defaultValue)
  // A default in a declaration can't be a bound parameter, so SQLite's quote writes it as a
  // literal: O'Brien becomes 'O''Brien'.
  const standard = value === null ? '' : ` DEFAULT ${db.value('SELECT quote(?)', [value])}`
  // SQLite adds no NOT NULL column without a default to a table. A required field that has none
  // may thus be empty as far as the table goes, and describeField notes that it is required.
  const required = field.required && value !== null ? ' NOT NULL' : ''
  return `${quoteName(field.name)} ${columnType(field.type, field.length)}${required}${standard}`
}

/**
 * OR REPLACE lets this serve for new fields and changed ones alike. An empty caption gives way to
 * the name.
 */
function describeField(db: Database, dataset: string, { name, caption, type, required }: Field): void {
  db.run('INSERT OR REPLACE INTO gpkgext_quorvi_fields VALUES (?, ?, ?, ?, ?)', [
    ...[dataset, name, caption || name, type],
    required ? 1 : 0,
  ])
}

/** The number under which this file knows a system; a new one is noted down. */
export function systemId(db: Database, system: CoordinateSystem): number {
  const { name, code, original } = system
  // GeoPackage keeps -1 for flat coordinates in an undefined system, so nothing has to be noted.
  if (!system.definition && !original) return -1
  const definition = systemText(system)
  const description = placeText(system)
  // A system with a code is found by that code, whatever number the file gives it. One without a
  // code has to match in both its texts.
  const known = db.value(
    code
      ? "SELECT srs_id FROM gpkg_spatial_ref_sys WHERE upper(organization) = 'EPSG' AND organization_coordsys_id = ?"
      : 'SELECT srs_id FROM gpkg_spatial_ref_sys WHERE definition = ? AND description = ?',
    code ? [code] : [definition, description],
  )
  if (known !== undefined) {
    // Rows of other programs, and old ones, only name the system.
    db.run('UPDATE gpkg_spatial_ref_sys SET description = ? WHERE srs_id = ?', [description, known])
    return Number(known)
  }
  const last = db.value('SELECT max(srs_id) FROM gpkg_spatial_ref_sys')
  // A code serves as the number itself. Without one, a file whose highest number is 4326 gives
  // max(900001, 4327) = 900001, and the next such system gets 900002.
  const id = code ?? Math.max(firstOwnSystem, Number(last) + 1)
  const columns: Record<string, string | number> = {
    srs_name: name,
    srs_id: id,
    organization: code ? 'EPSG' : 'NONE',
    organization_coordsys_id: id,
    definition,
    description,
  }
  // Files of other programs may ask for a second, newer form of the text.
  const newer = db
    .rows('PRAGMA table_info(gpkg_spatial_ref_sys)')
    .find((column) => column[1] === 'definition_12_063')
  // Where this column exists GeoPackage allows no NULL in it, and the word undefined stands for a
  // missing text.
  if (newer) columns.definition_12_063 = 'undefined'
  const names = Object.keys(columns)
  db.run(
    `INSERT INTO gpkg_spatial_ref_sys (${names.join(', ')}) VALUES (${names.map(() => '?').join(', ')})`,
    Object.values(columns),
  )
  return id
}

/**
 * The underscore is part of the pattern: gpkg_roads and RTREE_x are refused, while gpkgroads
 * passes.
 */
export function checkNewName(name: string): void {
  checkName(name)
  if (reserved.test(name)) throw new DataError('BadName', `${name} is kept for the file itself`)
}

/**
 * sqlite_master lists views, indexes and triggers too, so their names count as taken as well.
 * NOCASE makes Roads clash with roads.
 */
function checkNewTable(db: Database, name: string): void {
  checkNewName(name)
  if (db.value('SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE', [name]) !== undefined)
    throw new DataError('Exists', `There is a dataset ${name} already`)
}

/**
 * A name of exactly 200 UTF-16 units still passes. Tabs and line breaks are refused wherever they
 * stand.
 */
function checkName(name: string): void {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: exactly these can't be shown or typed
  if (name.trim() === '' || name.length > 200 || /[\u0000-\u001f]/.test(name))
    throw new DataError('BadName', 'This name is empty, too long or holds signs that nobody can see')
}
