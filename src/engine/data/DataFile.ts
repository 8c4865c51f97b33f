import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import type { CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import { fieldValue } from './fieldValue'
import { columnType } from './geopackage/columnTypes'
import { applicationId, newFile, ownTables } from './geopackage/schema'
import { systemText } from './geopackage/systemText'
import { quoteName } from './quoteName'
import { Database } from './storage/Database'
import type { DataHandle, DataStore } from './storage/DataHandle'
import { openFiles } from './storage/sqlite'
import {
  geometryColumn,
  isSystemName,
  keyField,
  readTables,
  styleColumn,
  type Table,
  textColumn,
} from './Table'
import type { DatasetInfo, DatasetSpec, Field } from './types'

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
const reserved = /^(gpkg|sqlite|rtree|quorvi)_/i

/** Codes of systems that only one file knows begin here, beyond all that are given out. */
const firstOwnSystem = 900001

/** An open data file: its connection, and its datasets as they are now. */
export class DataFile {
  readonly path: string
  readonly readOnly: boolean
  readonly db: Database
  readonly #handles: DataHandle[]
  readonly #store: DataStore
  #tables = new Map<string, Table>()
  /** Grows with every change of a dataset, so that whoever keeps something made from it can tell. */
  readonly #revisions = new Map<string, number>()
  readonly #counts = new Map<string, number>()

  private constructor(
    path: string,
    readOnly: boolean,
    db: Database,
    handles: DataHandle[],
    store: DataStore,
  ) {
    this.path = path
    this.readOnly = readOnly
    this.db = db
    this.#handles = handles
    this.#store = store
  }

  static async open(store: DataStore, path: string, readOnly: boolean): Promise<DataFile> {
    const journal = `${path}-journal`
    const handles: DataHandle[] = []
    const release = async () => {
      for (const handle of handles) handle.close()
      openFiles.delete(path)
      openFiles.delete(journal)
      await store.remove(journal)
    }
    for (const name of [path, journal]) {
      const handle = await store.open(name)
      handles.push(handle)
      openFiles.set(name, handle)
    }
    let db: Database | undefined
    try {
      db = await Database.open(path)
      const file = new DataFile(path, readOnly, db, handles, store)
      if (handles[0]!.getSize() > 0) file.#read()
      return file
    } catch (error) {
      db?.close()
      await release()
      throw error
    }
  }

  /** Makes an empty file into a datasource. */
  initialise(description: string): void {
    this.db.transaction(() => {
      this.db.script(newFile + ownTables)
      this.db.run('INSERT INTO quorvi_file VALUES (?)', [description])
    })
  }

  async close(): Promise<void> {
    this.db.close()
    for (const handle of this.#handles) handle.close()
    const journal = `${this.path}-journal`
    openFiles.delete(this.path)
    openFiles.delete(journal)
    await this.#store.remove(journal)
  }

  get description(): string {
    const known = this.db.value("SELECT 1 FROM sqlite_master WHERE name = 'quorvi_file'")
    return known ? String(this.db.value('SELECT description FROM quorvi_file') ?? '') : ''
  }

  get tables(): Table[] {
    return [...this.#tables.values()]
  }

  table(name: string): Table {
    const table = this.#tables.get(name.toLowerCase())
    if (!table) throw new DataError('NotFound', `There is no dataset ${name}`)
    return table
  }

  info(table: Table): DatasetInfo {
    const { name, kind, description, crs, bounds } = table
    return { name, type: kind, description, crs, bounds, count: this.count(table) }
  }

  count(table: Table): number {
    let count = this.#counts.get(table.name)
    if (count === undefined) {
      count = Number(this.db.value(`SELECT count(*) FROM ${quoteName(table.name)}`))
      this.#counts.set(table.name, count)
    }
    return count
  }

  revision(table: Table): number {
    return this.#revisions.get(table.name) ?? 0
  }

  /** Called after a change of what a dataset holds or how it is made. */
  changed(name: string): void {
    this.#revisions.set(name, (this.#revisions.get(name) ?? 0) + 1)
    this.#counts.delete(name)
  }

  /** All of it is written, or nothing, and the datasets are known again as the file has them. */
  write<T>(work: () => T): T {
    if (this.readOnly) throw new DataError('ReadOnly', `${this.path} is open for reading only`)
    try {
      return this.db.transaction(work)
    } finally {
      this.#read()
    }
  }

  createDataset(spec: DatasetSpec): DatasetInfo {
    const { name, type, crs, fields = [], description = '' } = spec
    checkName(name)
    if (reserved.test(name)) throw new DataError('BadName', `${name} is kept for the file itself`)
    const shape = shapeNames[type]
    if (!shape && type !== DatasetType.TABULAR)
      throw new DataError('WrongKind', `A dataset of kind ${type} can't be made empty`)
    if (this.db.value('SELECT 1 FROM sqlite_master WHERE name = ? COLLATE NOCASE', [name]) !== undefined)
      throw new DataError('Exists', `There is a dataset ${name} already`)
    const wanted = fields.filter((field) => field.name.toLowerCase() !== keyField.name.toLowerCase())
    const names = wanted.map((field) => field.name.toLowerCase())
    const double = names.find((field, index) => names.indexOf(field) < index)
    if (double) throw new DataError('Exists', `The field ${double} comes twice`)

    this.write(() => {
      this.db.script(ownTables)
      const srsId = shape ? this.#systemId(crs) : 0
      const columns = [`${quoteName(keyField.name)} INTEGER PRIMARY KEY AUTOINCREMENT NOT NULL`]
      if (shape) columns.push(`${geometryColumn} ${shape}`)
      if (type === DatasetType.TEXT || type === DatasetType.CAD)
        columns.push(`${textColumn} TEXT`, `${styleColumn} TEXT`)
      for (const field of wanted) columns.push(this.#declaration(field))
      this.db.run(`CREATE TABLE ${quoteName(name)} (${columns.join(', ')})`)
      this.db.run(
        'INSERT INTO gpkg_contents (table_name, data_type, identifier, description, srs_id) VALUES (?, ?, ?, ?, ?)',
        [name, shape ? 'features' : 'attributes', name, description, srsId],
      )
      if (shape)
        this.db.run('INSERT INTO gpkg_geometry_columns VALUES (?, ?, ?, ?, ?, 0)', [
          name,
          geometryColumn,
          shape,
          srsId,
          withHeight.has(type) ? 1 : 0,
        ])
      this.db.run('INSERT INTO quorvi_datasets VALUES (?, ?)', [name, type])
      for (const field of wanted) this.#describe(name, field)
    })
    this.changed(name)
    return this.info(this.table(name))
  }

  deleteDataset(dataset: string): void {
    const { name } = this.table(dataset)
    this.write(() => {
      this.db.run(`DROP TABLE ${quoteName(name)}`)
      const known = this.db.rows("SELECT name FROM sqlite_master WHERE type = 'table'").flat()
      const notes = [
        ['gpkg_geometry_columns', 'table_name'],
        ['gpkg_extensions', 'table_name'],
        ['gpkg_data_columns', 'table_name'],
        ['gpkg_ogr_contents', 'table_name'],
        ['quorvi_datasets', 'name'],
        ['quorvi_fields', 'dataset'],
        ['gpkg_contents', 'table_name'],
      ]
      for (const [table, column] of notes)
        if (known.includes(table!)) this.db.run(`DELETE FROM ${table} WHERE ${column} = ?`, [name])
    })
    this.changed(name)
  }

  addField(dataset: string, field: Field): void {
    const table = this.table(dataset)
    checkName(field.name)
    if (isSystemName(field.name)) throw new DataError('BadName', 'Names that begin with "ov" are kept')
    if (this.#columns(table).includes(field.name.toLowerCase()))
      throw new DataError('Exists', `There is a field ${field.name} already`)
    this.write(() => {
      this.db.script(ownTables)
      this.db.run(`ALTER TABLE ${quoteName(table.name)} ADD COLUMN ${this.#declaration(field)}`)
      this.#describe(table.name, field)
    })
    this.changed(table.name)
  }

  removeField(dataset: string, name: string): void {
    const table = this.table(dataset)
    const field = table.fields.find((one) => one.name.toLowerCase() === name.toLowerCase())
    if (!field || field.system)
      throw new DataError(
        field || isSystemName(name) ? 'BadName' : 'NotFound',
        `The field ${name} can't be removed`,
      )
    this.write(() => {
      this.db.run(`ALTER TABLE ${quoteName(table.name)} DROP COLUMN ${quoteName(field.name)}`)
      if (this.db.value("SELECT 1 FROM sqlite_master WHERE name = 'quorvi_fields'"))
        this.db.run('DELETE FROM quorvi_fields WHERE dataset = ? AND name = ?', [table.name, field.name])
    })
    this.changed(table.name)
  }

  #columns({ key, geometry, fields }: Table): string[] {
    const hidden = [key, geometry ?? '', keyField.name, textColumn, styleColumn]
    return [...hidden, ...fields.map((field) => field.name)].map((name) => name.toLowerCase())
  }

  /** A default fills the rows that are there already. */
  #declaration(field: Field): string {
    checkName(field.name)
    const value = field.defaultValue === null ? null : fieldValue(field, field.defaultValue)
    const standard = value === null ? '' : ` DEFAULT ${this.db.value('SELECT quote(?)', [value])}`
    const required = field.required && value !== null ? ' NOT NULL' : ''
    return `${quoteName(field.name)} ${columnType(field.type, field.length)}${required}${standard}`
  }

  #describe(dataset: string, { name, caption, type, required }: Field): void {
    this.db.run('INSERT OR REPLACE INTO quorvi_fields VALUES (?, ?, ?, ?, ?)', [
      dataset,
      name,
      caption || name,
      type,
      required ? 1 : 0,
    ])
  }

  #systemId(system: CoordinateSystem): number {
    const { name, code } = system
    if (!system.definition) return -1
    const definition = systemText(system)
    const known = this.db.value(
      code
        ? "SELECT srs_id FROM gpkg_spatial_ref_sys WHERE upper(organization) = 'EPSG' AND organization_coordsys_id = ?"
        : 'SELECT srs_id FROM gpkg_spatial_ref_sys WHERE definition = ?',
      [code ?? definition],
    )
    if (known !== undefined) return Number(known)
    const next = this.db.value(
      'SELECT max(srs_id, ?) + 1 FROM (SELECT max(srs_id) srs_id FROM gpkg_spatial_ref_sys)',
      [firstOwnSystem - 1],
    )
    const id = code ?? Number(next)
    this.db.run('INSERT INTO gpkg_spatial_ref_sys VALUES (?, ?, ?, ?, ?, NULL)', [
      name,
      id,
      code ? 'EPSG' : 'NONE',
      id,
      definition,
    ])
    return id
  }

  #read(): void {
    if (this.db.value('PRAGMA application_id') !== applicationId && !this.#isGeoPackage())
      throw new DataError('Damaged', `${this.path} is no datasource`)
    this.#tables = new Map(readTables(this.db).map((table) => [table.name.toLowerCase(), table]))
  }

  /** Older writers leave the mark in the file's header out. */
  #isGeoPackage(): boolean {
    return this.db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkg_contents'") !== undefined
  }
}

function checkName(name: string): void {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: exactly these can't be shown or typed
  if (name.trim() === '' || name.length > 200 || /[\u0000-\u001f]/.test(name))
    throw new DataError('BadName', 'This name is empty, too long or holds signs that nobody can see')
}
