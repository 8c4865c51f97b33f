import type { Systems } from '../geometry/systems/Systems'
import type { Bounds } from '../geometry/types'
import { DataError } from './DataError'
import { FeatureWriter } from './FeatureWriter'
import { applicationId, newFile, ownTables } from './geopackage/schema'
import { shapeFunctions } from './geopackage/shapeFunctions'
import { Companion, LostBlock } from './index/Companion'
import { IndexKeeper } from './index/IndexKeeper'
import type { SpatialIndex } from './index/SpatialIndex'
import { openInForm } from './openInForm'
import { quoteName } from './quoteName'
import { isRaster } from './raster/describeRaster'
import { Raster } from './raster/Raster'
import type { PackedTile } from './raster/RasterTiles'
import { reachOf } from './reachOf'
import { compact, copyWithoutRoom } from './storage/compact'
import type { Database } from './storage/Database'
import type { DataStore } from './storage/DataHandle'
import { giveRoomBack } from './storage/giveRoomBack'
import { StoredDatabase } from './storage/StoredDatabase'
import { readTables, systemsFor, type Table } from './Table'
import type { CellValues, CellWindow, DatasetInfo } from './types'

/** How long after a change the companion file takes notice; a crash before that only costs the making anew. */
const noticeAfter = 1000

/** Bytes that a data file is read and written by. Calls on the device's files cost more than what they carry. */
const pageSize = 16384

/** Bytes of deleted data that nobody minds. */
const leastWaste = 2 ** 20

/** An open data file: its connection, its companion, and its datasets as they are now. */
export class DataFile {
  readonly path: string
  /** As long as everybody who has opened it only wants to read. */
  readOnly: boolean
  /** Datasets, in small letters, that somebody has locked for as long as the file is open. */
  readonly locked = new Set<string>()
  readonly db: Database
  readonly #stored: StoredDatabase
  readonly #companion: Companion
  readonly #systems: Systems | undefined
  readonly #indexes: IndexKeeper
  #isClosed = false
  #tables = new Map<string, Table>()
  /** Grows with every change of a dataset, so that whoever keeps something made from it can tell. */
  readonly #revisions = new Map<string, number>()
  /** The revision at which objects last came, went or moved; since then only values were edited. */
  readonly #settled = new Map<string, number>()
  /** Counting a million objects reads the whole file, so the companion keeps the answers. */
  readonly #counts: Map<string, number>
  readonly #rasters = new Map<string, Raster>()
  #notice: ReturnType<typeof setTimeout> | undefined

  private constructor(
    path: string,
    readOnly: boolean,
    stored: StoredDatabase,
    companion: Companion,
    systems: Systems | undefined,
  ) {
    this.path = path
    this.readOnly = readOnly
    this.db = stored.db
    this.#stored = stored
    this.#companion = companion
    this.#systems = systems
    this.#counts = companion.counts
    this.#indexes = new IndexKeeper(stored.db, companion)
    for (const [name, work] of Object.entries(shapeFunctions)) this.db.define(name, work)
    this.#read()
    // Whoever closed it may not have waited until all room was given back.
    if (!readOnly && this.db.value('PRAGMA freelist_count'))
      this.#notice = setTimeout(() => this.#takeNotice(), noticeAfter)
  }

  /** Opens a datasource that is there. */
  static async open(store: DataStore, path: string, readOnly: boolean): Promise<DataFile> {
    const stored = await openInForm(store, path)
    let companion: Companion | undefined
    try {
      if (stored.isEmpty || !isGeoPackage(stored.db))
        throw new DataError('Damaged', `${path} is no datasource`)
      companion = await Companion.open(store, companionOf(path), stampOf(stored))
      return new DataFile(path, readOnly, stored, companion, await systemsFor(stored.db))
    } catch (error) {
      await companion?.close()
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
      // What is deleted gives its room back to the device.
      stored.db.script(`PRAGMA page_size = ${pageSize}; PRAGMA auto_vacuum = INCREMENTAL`)
      stored.db.transaction(() => {
        stored.db.script(newFile + ownTables)
        stored.db.run('INSERT INTO gpkgext_quorvi_file VALUES (?)', [description])
      })
      await (await Companion.open(store, companionOf(path), stampOf(stored))).close()
    } catch (error) {
      await stored.close()
      if (isNew) await store.remove(path)
      throw error
    }
    await stored.close()
  }

  /** Gives a closed file of an earlier version, and its companion, the form in which what is deleted gives its room back. */
  static async compact(
    store: DataStore,
    path: string,
    copy = copyWithoutRoom(store),
    signal?: AbortSignal,
  ): Promise<void> {
    const stampIn = async () => {
      const stored = await StoredDatabase.open(store, path)
      try {
        return stampOf(stored)
      } finally {
        await stored.close()
      }
    }
    const before = await stampIn()
    for (const name of [path, companionOf(path)]) await compact(store, name, copy, signal)
    // The data are the same, so their companion still belongs to them.
    const companion = await Companion.open(store, companionOf(path), before)
    companion.confirm(await stampIn(), [], companion.counts)
    await companion.close()
  }

  async close(): Promise<void> {
    this.#takeNotice()
    clearTimeout(this.#notice)
    this.#isClosed = true
    await this.#companion.close()
    await this.#stored.close()
  }

  get description(): string {
    const known = this.db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkgext_quorvi_file'")
    return known ? String(this.db.value('SELECT description FROM gpkgext_quorvi_file') ?? '') : ''
  }

  /** Deleted data keep so much room, which this form never gives back, that a new one is worth its while. */
  get wastesRoom(): boolean {
    if (this.readOnly || this.db.value('PRAGMA auto_vacuum') !== 0) return false
    const [free, all, size] = ['freelist_count', 'page_count', 'page_size'].map((name) =>
      Number(this.db.value(`PRAGMA ${name}`)),
    )
    return free * size >= leastWaste && free >= all / 5
  }

  get tables(): Table[] {
    return [...this.#tables.values()]
  }

  table(name: string): Table {
    const table = this.#tables.get(name.toLowerCase())
    if (!table) throw new DataError('NotFound', `There is no dataset ${name}`)
    return table
  }

  /** How far its objects reach; null while it has none. */
  reach(table: Table): Bounds | null {
    table.bounds ??= isRaster(table) ? null : reachOf(this.db, table)
    return table.bounds
  }

  info(table: Table): DatasetInfo {
    const { name, kind, description, crs } = table
    const bounds = this.reach(table)
    const info: Omit<DatasetInfo, 'count'> = { name, type: kind, description, crs, bounds }
    if (this.readOnly || table.isView || this.locked.has(name.toLowerCase())) info.readOnly = true
    if (table.shape === 'MULTIPOINT') info.multiPoint = true
    if (isRaster(table)) return { ...info, count: 0, raster: this.raster(table).size }
    return { ...info, count: this.count(table) }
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

  /** Whether nothing but values has changed since a revision. */
  hasSameObjects(table: Table, since: number): boolean {
    return (this.#settled.get(table.name) ?? 0) <= since
  }

  /** Changes how a dataset is made: all of it is written, or nothing. */
  define<T>(dataset: string, work: (db: Database) => T): T {
    this.refuseReaders(dataset)
    try {
      return this.db.transaction(() => work(this.db))
    } finally {
      this.#read()
      this.#changed(dataset)
      if (!this.#tables.has(dataset.toLowerCase())) this.#indexes.drop(dataset)
    }
  }

  /** Changes where everything in a dataset lies: all of it is written, or nothing. */
  reshape(dataset: string, work: (db: Database) => void): void {
    this.define(dataset, work)
    this.#indexes.drop(dataset)
    this.#endRaster(dataset)
    this.#renewViews()
  }

  /** Changes objects: all of it is written, or nothing. */
  write<T>(work: (writer: FeatureWriter) => T): T {
    this.refuseReaders()
    const writer = new FeatureWriter(this.db)
    const answer = this.db.transaction(() => {
      const done = work(writer)
      for (const { name } of writer.changes.keys()) this.refuseReaders(name)
      writer.finish()
      return done
    })
    for (const [table, change] of writer.changes) {
      const count = this.#counts.get(table.name)
      table.bounds = change.bounds
      this.#changed(table.name, change.moved.size > 0)
      if (count !== undefined) this.#counts.set(table.name, count + change.growth)
      this.#indexes.note(table.name, change.moved)
    }
    this.#renewViews()
    return answer
  }

  async writeCells(table: Table, window: CellWindow, bands: CellValues[]): Promise<void> {
    this.refuseReaders(table.name)
    await this.raster(table).write(window, bands)
    this.#changed(table.name)
  }

  /** Takes tiles of a picture over as they are packed. */
  async writePacked(table: Table, tiles: PackedTile[]): Promise<void> {
    this.refuseReaders(table.name)
    await this.raster(table).writePacked(tiles)
    this.#changed(table.name)
  }

  /** Finds the objects of a dataset by place. An index that can't be read is made anew. */
  async byPlace<T>(table: Table, find: (index: SpatialIndex) => T): Promise<T> {
    if (!table.geometry) throw new DataError('WrongKind', `${table.name} is a table without shapes`)
    const index = () => this.#indexes.index(table, () => this.#isClosed)
    try {
      return find(await index())
    } catch (error) {
      if (!(error instanceof LostBlock)) throw error
      this.#indexes.drop(table.name)
      return find(await index())
    }
  }

  /** Resolves when a dataset's index is no longer one of an older form. */
  renewedIndex(table: Table): Promise<void> {
    return this.#indexes.renewed(table)
  }

  raster(table: Table): Raster {
    if (!isRaster(table)) throw new DataError('WrongKind', `${table.name} is no raster`)
    const raster = this.#rasters.get(table.name) ?? new Raster(this.db, this.#companion, table)
    this.#rasters.set(table.name, raster)
    return raster
  }

  /** Nobody knows which of their rows a change elsewhere has touched. */
  #renewViews(): void {
    for (const view of this.tables.filter(({ isView }) => isView)) {
      view.bounds = null
      this.#changed(view.name)
      this.#indexes.drop(view.name)
    }
  }

  #changed(dataset: string, objects = true): void {
    const revision = (this.#revisions.get(dataset) ?? 0) + 1
    this.#revisions.set(dataset, revision)
    if (objects) this.#settled.set(dataset, revision)
    this.#counts.delete(dataset)
    clearTimeout(this.#notice)
    this.#notice = setTimeout(() => this.#takeNotice(), noticeAfter)
  }

  #takeNotice(): void {
    clearTimeout(this.#notice)
    this.#notice = undefined
    if (this.#isClosed) return
    if (!this.readOnly && giveRoomBack(this.db))
      this.#notice = setTimeout(() => this.#takeNotice(), noticeAfter / 4)
    try {
      this.#indexes.confirm(stampOf(this.#stored), this.#counts)
    } catch (error) {
      // The next opening then makes the companion anew; nothing of the data depends on it.
      console.warn(`The companion of ${this.path} is out of date: ${(error as Error).message}`)
    }
  }

  refuseReaders(dataset = ''): void {
    if (this.readOnly) throw new DataError('ReadOnly', `${this.path} is open for reading only`)
    if (this.locked.has(dataset.toLowerCase())) throw new DataError('ReadOnly', `${dataset} is locked`)
  }

  #read(): void {
    this.#tables = new Map(
      readTables(this.db, this.#systems).map((table) => [table.name.toLowerCase(), table]),
    )
    for (const name of this.#rasters.keys()) if (!this.#tables.has(name.toLowerCase())) this.#endRaster(name)
  }

  #endRaster(name: string): void {
    this.#rasters.get(name)?.end()
    this.#rasters.delete(name)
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
