import { isInside } from '@/platform/files/path'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import { DataFile } from './DataFile'
import { appendFeatures, applyChanges, cell, readFeatures, readStyle, writeValues } from './features'
import { storedBounds } from './geopackage/geometryBlob'
import { quoteName } from './quoteName'
import { columnNamed, RecordPages } from './RecordPages'
import type { DataStore } from './storage/DataHandle'
import { keyField, styleColumn, type Table, textColumn } from './Table'
import type {
  DataService,
  DatasetInfo,
  DatasetRef,
  DatasetSpec,
  DatasourceInfo,
  Feature,
  FeatureChange,
  Field,
  RasterBlock,
  RecordPage,
  RecordQuery,
  Statistic,
  Value,
  ViewBlock,
  ViewQuery,
} from './types'
import { movedBounds, ViewBlockBuilder } from './viewBlock'

interface OpenFile {
  file: DataFile
  pages: RecordPages
  /** How many closings are still to come. */
  openings: number
  /** While somebody copies or moves the file it is closed, and calls wait for this. */
  away?: Promise<void>
}

const meets = (a: Bounds | null, b: Bounds) =>
  a !== null && a.left <= b.right && a.right >= b.left && a.bottom <= b.top && a.top >= b.bottom

/** The data files of the device, as the data worker offers them. */
export class DataFiles implements DataService {
  readonly #store: DataStore
  readonly #open = new Map<string, OpenFile>()
  /** Files and folders that are being copied or moved: nothing in them is opened until then. */
  readonly #guarded = new Map<string, Promise<void>>()
  /** Opening and closing happens one after another. */
  #last: Promise<unknown> = Promise.resolve()

  constructor(store: DataStore) {
    this.#store = store
  }

  createDatasource(path: string, description = ''): Promise<void> {
    return this.#inTurn(async () => {
      if (await this.#store.exists(path)) throw new DataError('Exists', `${path} is there already`)
      const file = await DataFile.open(this.#store, path, false)
      try {
        file.initialise(description)
      } catch (error) {
        await file.close()
        await this.#store.remove(path)
        throw error
      }
      await file.close()
    })
  }

  openDatasource(path: string, readOnly = false): Promise<DatasourceInfo> {
    return this.#inTurn(async () => {
      const open = this.#open.get(path)
      if (open) open.openings++
      else this.#open.set(path, { ...(await this.#openFile(path, readOnly)), openings: 1 })
      return this.datasource(path)
    })
  }

  closeDatasource(path: string): Promise<void> {
    return this.#inTurn(async () => {
      const open = await this.#opened(path)
      if (--open.openings > 0) return
      this.#open.delete(path)
      await open.file.close()
    })
  }

  /**
   * Closes what is open at or below a path, so that the files are complete and free, until the answer is called.
   * Calls for them wait meanwhile.
   */
  async guard(path: string): Promise<() => Promise<void>> {
    let release = () => {}
    const away = new Promise<void>((resolve) => {
      release = resolve
    })
    const closed: [string, OpenFile][] = []
    await this.#inTurn(async () => {
      this.#guarded.set(path, away)
      for (const [name, open] of this.#open) {
        if (open.away || !isInside(name, path)) continue
        open.away = away
        closed.push([name, open])
        await open.file.close()
      }
    })
    return async () => {
      for (const [name, open] of closed) {
        // What was moved away or removed is open no longer.
        const again = await this.#openFile(name, open.file.readOnly).catch(() => undefined)
        if (again) Object.assign(open, again, { away: undefined })
        else this.#open.delete(name)
      }
      this.#guarded.delete(path)
      release()
    }
  }

  async datasource(path: string): Promise<DatasourceInfo> {
    const { file } = await this.#opened(path)
    const { description, readOnly, tables } = file
    return { path, description, readOnly, datasets: tables.map((table) => file.info(table)) }
  }

  async renameDatasource(_path: string, _newPath: string): Promise<void> {
    throw new Error('renameDatasource is not built yet')
  }

  async deleteDatasource(_path: string): Promise<void> {
    throw new Error('deleteDatasource is not built yet')
  }

  async createDataset(path: string, spec: DatasetSpec): Promise<DatasetInfo> {
    return (await this.#opened(path)).file.createDataset(spec)
  }

  async deleteDataset(path: string, dataset: string): Promise<void> {
    const { file } = await this.#opened(path)
    file.deleteDataset(dataset)
  }

  async copyDatasets(_from: string, _datasets: string[], _to: string): Promise<string[]> {
    throw new Error('copyDatasets is not built yet')
  }

  async dataset(ref: DatasetRef): Promise<DatasetInfo> {
    const { file, table } = await this.#table(ref)
    return file.info(table)
  }

  async fields(ref: DatasetRef): Promise<Field[]> {
    return [keyField, ...(await this.#table(ref)).table.fields]
  }

  async addField({ path, dataset }: DatasetRef, field: Field): Promise<void> {
    const { file } = await this.#opened(path)
    file.addField(dataset, field)
  }

  async removeField({ path, dataset }: DatasetRef, name: string): Promise<void> {
    const { file } = await this.#opened(path)
    file.removeField(dataset, name)
  }

  async view(ref: DatasetRef, query: ViewQuery): Promise<ViewBlock> {
    const { file, table } = await this.#table(ref)
    const way = table.crs.definition ? transformer(table.crs, query.crs) : null
    const builder = new ViewBlockBuilder(way, query.pixel)
    const bounds = this.#boundsIn(table, query.bounds, query.crs)
    const wanted = query.fields ?? []
    const columns = wanted.map((name) => {
      const column = columnNamed(table, name)
      if (!column) throw new DataError('NotFound', `There is no field ${name}`)
      return column
    })
    const values = wanted.map((): Value[] => [])
    const types = columns.map((column) => table.fields.find((field) => field.name === column)?.type ?? 0)
    const texts: (string | null)[] = []
    const styles: NonNullable<ViewBlock['styles']> = []
    if (table.geometry) {
      const extras = [table.hasText ? textColumn : 'NULL', table.hasStyle ? styleColumn : 'NULL']
      const names = [table.key, table.geometry, ...columns].map(quoteName)
      const sql = `SELECT ${[...names, ...extras].join(', ')} FROM ${quoteName(table.name)}`
      file.db.each(sql, [], (row) => {
        const [id, blob, ...rest] = row.get([]) as Value[]
        if (!(blob instanceof Uint8Array) || !meets(storedBounds(blob), bounds)) return
        const before = builder.count
        builder.add(Number(id), blob)
        if (builder.count === before) return
        values.forEach((list, index) => {
          list.push(cell(types[index]!, rest[index]!))
        })
        const [text, style] = rest.slice(columns.length)
        texts.push((text as string) ?? null)
        styles.push(typeof style === 'string' ? (readStyle(style) ?? null) : null)
      })
    }
    const block = builder.finish(false)
    block.values = Object.fromEntries(wanted.map((name, index) => [name, values[index]!]))
    if (table.hasText) block.texts = texts
    if (table.hasStyle) block.styles = styles
    return block
  }

  async raster(): Promise<RasterBlock> {
    throw new Error('raster is not built yet')
  }

  async records(ref: DatasetRef, query: RecordQuery): Promise<RecordPage> {
    const { file, pages } = await this.#opened(ref.path)
    return pages.page(file.table(ref.dataset), query)
  }

  async statistic(_ref: DatasetRef, _field: string, _kind: Statistic): Promise<number> {
    throw new Error('statistic is not built yet')
  }

  async features(ref: DatasetRef, ids: number[]): Promise<Feature[]> {
    const { file, table } = await this.#table(ref)
    return readFeatures(file, table, ids)
  }

  async featuresIn(
    ref: DatasetRef,
    bounds: Bounds,
    crs: CoordinateSystem,
    limit: number,
  ): Promise<Feature[]> {
    const { file, table } = await this.#table(ref)
    if (!table.geometry) return []
    const area = this.#boundsIn(table, bounds, crs)
    const ids: number[] = []
    const sql = `SELECT ${quoteName(table.key)}, ${quoteName(table.geometry)} FROM ${quoteName(table.name)}
      ORDER BY ${quoteName(table.key)} DESC`
    file.db.each(sql, [], (row) => {
      const blob = row.get(1)
      if (ids.length < limit && blob instanceof Uint8Array && meets(storedBounds(blob), area))
        ids.push(Number(row.get(0)))
    })
    return readFeatures(file, table, ids)
  }

  async apply(path: string, changes: FeatureChange[]): Promise<number[]> {
    const { file } = await this.#opened(path)
    const added = file.write(() => applyChanges(file, changes))
    for (const name of new Set(changes.map((change) => file.table(change.dataset).name))) file.changed(name)
    return added
  }

  async setValues(ref: DatasetRef, id: number, values: Record<string, Value>): Promise<void> {
    const { file, table } = await this.#table(ref)
    file.write(() => writeValues(file, table, id, values))
    file.changed(table.name)
  }

  async append(ref: DatasetRef, features: Omit<Feature, 'id'>[]): Promise<number[]> {
    const { file, table } = await this.#table(ref)
    const ids = file.write(() => appendFeatures(file, table, features))
    file.changed(table.name)
    return ids
  }

  #boundsIn(table: Table, bounds: Bounds, crs: CoordinateSystem): Bounds {
    return movedBounds(bounds, table.crs.definition ? transformer(crs, table.crs) : null)
  }

  async #opened(path: string): Promise<OpenFile> {
    await this.#open.get(path)?.away
    const open = this.#open.get(path)
    if (!open) throw new DataError('NotFound', `${path} is not open`)
    return open
  }

  async #table({ path, dataset }: DatasetRef): Promise<{ file: DataFile; table: Table }> {
    const { file } = await this.#opened(path)
    return { file, table: file.table(dataset) }
  }

  async #openFile(path: string, readOnly: boolean): Promise<Pick<OpenFile, 'file' | 'pages'>> {
    if (!(await this.#store.exists(path))) throw new DataError('NotFound', `There is no ${path}`)
    const file = await DataFile.open(this.#store, path, readOnly)
    return { file, pages: new RecordPages(file) }
  }

  #inTurn<T>(work: () => Promise<T>): Promise<T> {
    const turn = this.#last.then(work)
    this.#last = turn.catch(() => {})
    return turn
  }
}
