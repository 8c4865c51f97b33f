import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import { FeatureWriter } from './FeatureWriter'
import { fieldValue } from './fieldValue'
import { columnType } from './geopackage/columnTypes'
import { storedBounds } from './geopackage/geometryBlob'
import { applicationId, newFile, ownTables } from './geopackage/schema'
import { systemText } from './geopackage/systemText'
import { buildIndex } from './index/buildIndex'
import { Companion } from './index/Companion'
import { SpatialIndex } from './index/SpatialIndex'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import type { DataStore } from './storage/DataHandle'
import { StoredDatabase } from './storage/StoredDatabase'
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

/** How long after a change the companion file takes notice; a crash before that only costs the making anew. */
const noticeAfter = 1000
/** An index with more changed objects than these is made anew. */
const mostChanged = 10_000

/** An open data file: its connection, its companion, and its datasets as they are now. */
export class DataFile {
  readonly path: string
  readonly readOnly: boolean
  readonly db: Database
  readonly #stored: StoredDatabase
  readonly #companion: Companion
  #isClosed = false
  #tables = new Map<string, Table>()
  /** Grows with every change of a dataset, so that whoever keeps something made from it can tell. */
  readonly #revisions = new Map<string, number>()
  readonly #counts = new Map<string, number>()
  readonly #indexes = new Map<string, Promise<SpatialIndex>>()
  /** For each dataset with an index the objects moved since that was made, with their boxes. */
  readonly #moved = new Map<string, Map<number, Bounds | null>>()
  /** Moved objects that the companion doesn't know of yet. */
  #unnoticed: [dataset: string, id: number][] = []
  #notice: ReturnType<typeof setTimeout> | undefined

  private constructor(path: string, readOnly: boolean, stored: StoredDatabase, companion: Companion) {
    this.path = path
    this.readOnly = readOnly
    this.db = stored.db
    this.#stored = stored
    this.#companion = companion
  }

  /** Opens a datasource that is there. */
  static async open(store: DataStore, path: string, readOnly: boolean): Promise<DataFile> {
    const stored = await StoredDatabase.open(store, path)
    try {
      if (stored.isEmpty || !isGeoPackage(stored.db))
        throw new DataError('Damaged', `${path} is no datasource`)
      const companion = await Companion.open(store, companionOf(path), stampOf(stored))
      const file = new DataFile(path, readOnly, stored, companion)
      for (const name of companion.datasets) file.#moved.set(name, new Map())
      file.#read()
      return file
    } catch (error) {
      await stored.close()
      throw error
    }
  }

  /** Makes a datasource where there is none; an empty file, as a crash may leave one, counts as none. */
  static async create(store: DataStore, path: string, description: string): Promise<void> {
    const stored = await StoredDatabase.open(store, path)
    const isNew = stored.isEmpty
    try {
      if (!isNew) throw new DataError('Exists', `${path} is there already`)
      stored.db.transaction(() => {
        stored.db.script(newFile + ownTables)
        stored.db.run('INSERT INTO quorvi_file VALUES (?)', [description])
      })
      await (await Companion.open(store, companionOf(path), stampOf(stored))).close()
      await stored.close()
    } catch (error) {
      await stored.close()
      if (isNew) await store.remove(path)
      throw error
    }
  }

  async close(): Promise<void> {
    this.#noticeChanges()
    this.#isClosed = true
    await this.#companion.close()
    await this.#stored.close()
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

  /** Changes how datasets are made: all of it is written, or nothing. */
  define<T>(work: () => T): T {
    this.#refuseReaders()
    try {
      return this.db.transaction(work)
    } finally {
      this.#read()
      this.#noticeSoon()
    }
  }

  /** Changes objects: all of it is written, or nothing. */
  write<T>(work: (writer: FeatureWriter) => T): T {
    this.#refuseReaders()
    const writer = new FeatureWriter(this.db)
    const answer = this.db.transaction(() => {
      const done = work(writer)
      writer.finish()
      return done
    })
    for (const [table, change] of writer.changes) {
      const count = this.#counts.get(table.name)
      table.bounds = change.bounds
      this.#changed(table.name)
      if (count !== undefined) this.#counts.set(table.name, count + change.growth)
      this.#noteMoved(table.name, change.moved)
    }
    this.#noticeSoon()
    return answer
  }

  /** Finds the objects of a dataset by place. Made when it is first needed. */
  spatialIndex(table: Table): Promise<SpatialIndex> {
    let index = this.#indexes.get(table.name)
    if (!index) {
      index = this.#prepareIndex(table)
      this.#indexes.set(table.name, index)
      index.catch(() => this.#indexes.delete(table.name))
    }
    return index
  }

  async #prepareIndex(table: Table): Promise<SpatialIndex> {
    const { name } = table
    const kept = this.#companion.read(name)
    if (kept) {
      const moved = this.#moved.get(name) ?? new Map<number, Bounds | null>()
      this.#moved.set(name, moved)
      for (const id of kept.changed) if (!moved.has(id)) moved.set(id, this.#boxOf(table, id))
      return new SpatialIndex(kept, moved)
    }
    for (;;) {
      const moved = new Map<number, Bounds | null>()
      this.#moved.set(name, moved)
      const made = await this.#companion.write(name, (keep) =>
        buildIndex(this.db, table, keep, () => this.#isClosed),
      )
      // Gone when too much has changed meanwhile.
      if (this.#moved.get(name) !== moved) continue
      for (const id of moved.keys()) this.#unnoticed.push([name, id])
      this.#noticeSoon()
      return new SpatialIndex(made, moved)
    }
  }

  #noteMoved(dataset: string, objects: Map<number, Bounds | null>): void {
    const moved = this.#moved.get(dataset)
    if (!moved) return
    for (const [id, box] of objects) {
      moved.set(id, box)
      this.#unnoticed.push([dataset, id])
    }
    if (moved.size > mostChanged) this.#dropIndex(dataset)
  }

  #dropIndex(dataset: string): void {
    this.#moved.delete(dataset)
    this.#indexes.delete(dataset)
    this.#companion.remove(dataset)
  }

  #noticeSoon(): void {
    clearTimeout(this.#notice)
    this.#notice = setTimeout(() => this.#noticeChanges(), noticeAfter)
  }

  #noticeChanges(): void {
    clearTimeout(this.#notice)
    if (this.#isClosed) return
    this.#companion.confirm(stampOf(this.#stored), this.#unnoticed)
    this.#unnoticed = []
  }

  #changed(dataset: string): void {
    this.#revisions.set(dataset, (this.#revisions.get(dataset) ?? 0) + 1)
    this.#counts.delete(dataset)
  }

  #refuseReaders(): void {
    if (this.readOnly) throw new DataError('ReadOnly', `${this.path} is open for reading only`)
  }

  #boxOf(table: Table, id: number): Bounds | null {
    const stored = this.db.value(
      `SELECT ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`,
      [id],
    )
    return stored instanceof Uint8Array ? storedBounds(stored) : null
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

    this.define(() => {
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
    this.#changed(name)
    return this.info(this.table(name))
  }

  deleteDataset(dataset: string): void {
    const { name } = this.table(dataset)
    this.define(() => {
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
    this.#dropIndex(name)
    this.#changed(name)
  }

  addField(dataset: string, field: Field): void {
    const table = this.table(dataset)
    checkName(field.name)
    if (isSystemName(field.name)) throw new DataError('BadName', 'Names that begin with "ov" are kept')
    if (this.#columns(table).includes(field.name.toLowerCase()))
      throw new DataError('Exists', `There is a field ${field.name} already`)
    this.define(() => {
      this.db.script(ownTables)
      this.db.run(`ALTER TABLE ${quoteName(table.name)} ADD COLUMN ${this.#declaration(field)}`)
      this.#describe(table.name, field)
    })
    this.#changed(table.name)
  }

  removeField(dataset: string, name: string): void {
    const table = this.table(dataset)
    const field = table.fields.find((one) => one.name.toLowerCase() === name.toLowerCase())
    if (!field || field.system)
      throw new DataError(
        field || isSystemName(name) ? 'BadName' : 'NotFound',
        `The field ${name} can't be removed`,
      )
    this.define(() => {
      this.db.run(`ALTER TABLE ${quoteName(table.name)} DROP COLUMN ${quoteName(field.name)}`)
      if (this.db.value("SELECT 1 FROM sqlite_master WHERE name = 'quorvi_fields'"))
        this.db.run('DELETE FROM quorvi_fields WHERE dataset = ? AND name = ?', [table.name, field.name])
    })
    this.#changed(table.name)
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
    this.#tables = new Map(readTables(this.db).map((table) => [table.name.toLowerCase(), table]))
  }
}

/** Older writers leave the mark in the file's header out. */
function isGeoPackage(db: Database): boolean {
  return (
    db.value('PRAGMA application_id') === applicationId ||
    db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkg_contents'") !== undefined
  )
}

/** Differs after every change of the file, and between files that were changed equally often. */
function stampOf({ db, changeCounter }: StoredDatabase): string {
  return JSON.stringify([changeCounter, db.rows('SELECT table_name, last_change FROM gpkg_contents')])
}

export const companionOf = (path: string) => `${path.replace(/\.pqb$/i, '')}.pqd`

function checkName(name: string): void {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: exactly these can't be shown or typed
  if (name.trim() === '' || name.length > 200 || /[\u0000-\u001f]/.test(name))
    throw new DataError('BadName', 'This name is empty, too long or holds signs that nobody can see')
}
