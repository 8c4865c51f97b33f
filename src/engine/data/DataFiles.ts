/*
 * Answers calls on data files by path: a call waits while its path is guarded, looks up the open
 * file and its table, and hands them to the function that does the work. Openings are counted, so
 * all who open a path share one DataFile and its RecordPages until the last closing. Opening,
 * closing, renaming and deleting take turns in a queue, and a guard closes files for a while and
 * opens them again. Work that may be interrupted by this goes through `#steadily`, which starts it
 * anew. Except for creating, renaming and deleting a datasource, a path must be open before it is
 * used.
 */
import type { Hold } from '@/platform/files/DeviceFiles'
import { isInside } from '@/platform/files/path'
import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { createQueue } from '@/platform/queue'
import { partsAround } from '../geometry/aroundEarth'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { appendDatasets } from './appendDatasets'
import { areasIn } from './areasIn'
import { copyTables } from './copyTables'
import { countPoints } from './countPoints'
import { DataError } from './DataError'
import { companionOf, DataFile } from './DataFile'
import {
  addField,
  changeField,
  createDataset,
  createRasterDataset,
  deleteDataset,
  removeField,
  renameDataset,
} from './defineDataset'
import { extentIn } from './extentIn'
import { fieldStatistic } from './fieldStatistic'
import { findPlaces, hasPlaces } from './findPlaces'
import { setSystem, takeShapes } from './moveDataset'
import { movedBy } from './movedBy'
import { formerFiles } from './openInForm'
import { RecordPages } from './RecordPages'
import { RoomKeeper } from './RoomKeeper'
import { isRaster } from './raster/describeRaster'
import { readFeatures } from './readFeatures'
import { readFeaturesIn } from './readFeaturesIn'
import { readView } from './readView'
import { type CopyAside, copyWithoutRoom } from './storage/compact'
import type { DataStore } from './storage/DataHandle'
import { evenWhenFull } from './storage/spareRoom'
import { keyField, type Table } from './Table'
import type {
  AppendedDataset,
  CellValues,
  CellWindow,
  Column,
  CountQuery,
  DataService,
  DatasetInfo,
  DatasetRef,
  DatasetSpec,
  DatasourceInfo,
  Feature,
  FeatureChange,
  Field,
  FieldChanges,
  FoundPlace,
  PlaceQuery,
  RasterBlock,
  RasterQuery,
  RasterSpec,
  RecordPage,
  RecordQuery,
  Statistic,
  Value,
  ViewBlock,
  ViewQuery,
} from './types'
import { countAround, together, viewAround } from './viewAround'
import { appendFeatures, applyChanges } from './writeFeatures'

/**
 * The entry of a path outlives its DataFile: after a guard, a new file and new pages are put into
 * the same object, so the count of openings stays. Take `file` from it anew after waiting.
 */
interface OpenFile {
  file: DataFile
  pages: RecordPages
  /** How many closings are still to come. */
  openings: number
  /** Closed for a while, because somebody copies or moves it. */
  isAway: boolean
}

/** The data files of the device, as the data worker offers them. */
export class DataFiles implements DataService {
  readonly #store: DataStore
  /**
   * By path, exactly as the caller wrote it. An entry stays here while its file is away.
   */
  readonly #open = new Map<string, OpenFile>()
  /** Files and folders that are being copied or moved, and when that is over: calls for them wait. */
  readonly #guarded = new Set<{ path: string; over: Promise<void> }>()
  /**
   * Is told by `want` which files waste room and by `needs` which paths are in use; the work
   * itself comes back to `#compact`.
   */
  readonly #room = new RoomKeeper((path, signal) => this.#compact(path, signal))
  readonly #copyAside: CopyAside
  /**
   * By path, the renewal of its companion, running or done. Entries stay, which is what limits it
   * to one for each path.
   */
  readonly #renewed = new Map<string, Promise<void>>()
  /** Opening and closing happens one after another. */
  readonly #inTurn = createQueue()

  /** `copyAside` can do its work elsewhere, where nobody has to wait for it. */
  constructor(store: DataStore, copyAside = copyWithoutRoom(store)) {
    this.#store = store
    this.#copyAside = copyAside
  }

  createDatasource(path: string, description = ''): Promise<void> {
    return this.#alone(path, async () => {
      if (this.#open.has(path)) throw new DataError('Exists', `${path} is there already`)
      // An empty file, as a crash may have left one, takes the datasource.
      if (await this.#store.exists(path)) return DataFile.create(this.#store, path, description)
      // Built in a folder for unfinished files and moved when it is complete, so a crash on the
      // way leaves no half-made datasource at `path`.
      const side = `${unfinishedFolder}/${crypto.randomUUID()}.pqb`
      try {
        await DataFile.create(this.#store, side, description)
        await this.#move(side, path)
      } finally {
        // After a successful move nothing lies under these names any more; this clears up when
        // creating or moving has failed.
        for (const name of [side, companionOf(side)]) await this.#store.remove(name)
      }
    })
  }

  async openDatasource(path: string, readOnly = false): Promise<DatasourceInfo> {
    await this.#alone(path, async () => {
      const open = this.#open.get(path)
      if (open) {
        open.openings++
        // The right to write can only widen: true &&= false gives false for everybody who shares
        // the file, while false stays false when a later caller wants only to read.
        open.file.readOnly &&= readOnly
      } else this.#open.set(path, { ...(await this.#openFile(path, readOnly)), openings: 1, isAway: false })
    })
    return this.datasource(path)
  }

  closeDatasource(path: string): Promise<void> {
    return this.#alone(path, async () => {
      const open = this.#open.get(path)
      if (!open) throw notOpen(path)
      // Asked at each closing, not just the last, so room can be won back while others keep the
      // file open.
      if (open.file.wastesRoom) this.#room.want(path)
      // Opened twice, the count goes from 2 to 1 and the file stays; the next closing brings it to
      // 0 and goes on.
      if (--open.openings > 0) return
      // Out of the map before the closing is awaited, so that a call arriving meanwhile is told
      // that the path isn't open instead of getting a file about to close.
      this.#open.delete(path)
      await open.file.close()
    })
  }

  /**
   * Closes what is open at or below a path, so that the files are complete and free, until it is released.
   * Calls for them wait meanwhile.
   */
  async guard(path: string): Promise<Hold> {
    // Lets the RoomKeeper know first, as it may be compacting this very file under a guard of its
    // own. `#compact` calls `#guard` directly because it runs on behalf of that keeper.
    await this.#room.needs(path)
    return this.#guard(path)
  }

  async #guard(path: string): Promise<Hold> {
    let release = () => {}
    // Settles when the guard is released; calls that find the guard wait for this promise.
    const over = new Promise<void>((resolve) => {
      release = resolve
    })
    const guarded = { path, over }
    const closed: [string, OpenFile][] = []
    await this.#inTurn(async () => {
      // Set before the first file is closed: the closings are awaited, and calls that come in
      // between must already find the guard. Adding it inside the turn also means that no opening
      // or closing is under way.
      this.#guarded.add(guarded)
      for (const [name, open] of this.#open) {
        // What another guard has closed already is left to that one to open again. It doesn't
        // count for `wasOpen` here either.
        if (open.isAway || !isInside(name, path)) continue
        open.isAway = true
        closed.push([name, open])
        await open.file.close()
      }
      // Only after the closings, when what is still unfinished can't belong to a file in use here.
      await this.#recover(path)
    })
    const openAgain = async () => {
      // The guard still stands while this loop runs, so calls go on waiting until the entries hold
      // their new files.
      for (const [name, open] of closed) {
        // What was moved away or removed is open no longer.
        const again = await this.#openFile(name, open.file.readOnly).catch(() => undefined)
        // Locks live in the DataFile, and this is a new one, so they are handed over from the old.
        if (again) for (const dataset of open.file.locked) again.file.locked.add(dataset)
        if (again) Object.assign(open, again, { isAway: false })
        else this.#open.delete(name)
      }
      // Taken out before `release`: those who waited look for guards once more and must not find
      // this one.
      this.#guarded.delete(guarded)
      release()
    }
    return { wasOpen: closed.length > 0, release: openAgain }
  }

  /** A journal left by a crash belongs to its file: once the file has left without it, both are worth nothing. */
  async #recover(path: string): Promise<void> {
    for (const name of await this.#store.unfinished(path)) {
      if (!(await this.#store.exists(name))) {
        await this.#store.remove(`${name}-journal`)
        continue
      }
      // Opening lets the database play back the journal, after which the file is complete by
      // itself. One that can't be opened is passed over, so that it doesn't keep its neighbours
      // from being copied or moved.
      const file = await DataFile.open(this.#store, name, true).catch(() => undefined)
      await file?.close()
    }
  }

  async datasource(path: string): Promise<DatasourceInfo> {
    const { file } = await this.#opened(path)
    const { description, readOnly, tables } = file
    return { path, description, readOnly, datasets: tables.map((table) => file.info(table)) }
  }

  renameDatasource(path: string, newPath: string): Promise<void> {
    return this.#alone(path, async () => {
      if (this.#open.has(path)) throw new DataError('ReadOnly', `${path} is open`)
      if (!(await this.#store.exists(path))) throw new DataError('NotFound', `There is no ${path}`)
      if (await this.#store.exists(newPath)) throw new DataError('Exists', `${newPath} is there already`)
      // A journal is found by the name of its file. It has to be played back before the move,
      // which doesn't take it along.
      await this.#recover(path)
      await this.#move(path, newPath)
    })
  }

  /** What lies at the new place beside no datasource is left of one that has gone. */
  async #move(path: string, newPath: string): Promise<void> {
    // A stale journal at the new place would be taken for one of the file that arrives there, and
    // played back into it.
    await this.#recover(newPath)
    await this.#store.move(path, newPath)
    // The data file goes first. If a crash comes in between, only the companion is missing, and
    // that can be made anew from the data.
    if (await this.#store.exists(companionOf(path)))
      await this.#store.move(companionOf(path), companionOf(newPath))
    // Both lists come from the same function, so the entry at `place` in one is the counterpart of
    // that in the other: the third name of the old path becomes the third of the new.
    const former = formerFiles(newPath)
    for (const [place, name] of formerFiles(path).entries())
      if (await this.#store.exists(name)) await this.#store.move(name, former[place]!)
  }

  deleteDatasource(path: string): Promise<void> {
    return this.#alone(path, async () => {
      if (this.#open.has(path)) throw new DataError('ReadOnly', `${path} is open`)
      await this.#recover(path)
      const companion = companionOf(path)
      // What is worth nothing alone goes first: nobody would remove it after a crash in between.
      const beside = [`${path}-journal`, `${path}-wal`, ...formerFiles(path)]
      // The journal of the data file goes after the file itself: one left without its file is
      // cleared away by `#recover`.
      for (const name of [companion, `${companion}-journal`, path, ...beside]) await this.#store.remove(name)
    })
  }

  async createDataset(
    path: string,
    spec: DatasetSpec,
    features: Omit<Feature, 'id'>[] = [],
  ): Promise<DatasetInfo> {
    const { file } = await this.#opened(path)
    // Dataset and first objects are one step for `define`: if an object can't be taken, the
    // dataset doesn't come into being either.
    file.define(spec.name, () => {
      createDataset(file, spec)
      if (features.length > 0) appendFeatures(file, spec.name, features)
    })
    return file.info(file.table(spec.name))
  }

  async createRaster(path: string, spec: RasterSpec): Promise<DatasetInfo> {
    const { file } = await this.#opened(path)
    createRasterDataset(file, spec)
    return file.info(file.table(spec.name))
  }

  async deleteDataset(path: string, dataset: string): Promise<void> {
    // Deleting is the way to get room again, so it has to succeed on a full device too.
    await evenWhenFull(this.#store, async () => {
      const { file, table } = await this.#table({ path, dataset })
      deleteDataset(file, table)
      if (file.wastesRoom) this.#room.want(path)
    })
  }

  async #compact(path: string, signal: AbortSignal): Promise<void> {
    const { release } = await this.#guard(path)
    // Guards on the path, above it or below it; the one just taken is among them. A count of 1
    // thus means that nobody else holds the file. With a guard on its folder as well it is 2, and
    // the compaction is left out.
    const guards = [...this.#guarded].filter((each) => isInside(path, each.path) || isInside(each.path, path))
    try {
      // The file may have been deleted or renamed before this got its turn.
      if (guards.length === 1 && (await this.#store.exists(path)))
        await DataFile.compact(this.#store, path, this.#copyAside, signal)
    } finally {
      // Also after a failure or an abort: without it, calls for this path would wait for ever.
      await release()
    }
  }

  async renameDataset(ref: DatasetRef, name: string): Promise<void> {
    const { file, table } = await this.#table(ref)
    renameDataset(file, table, name)
  }

  async appendDatasets(ref: DatasetRef, sources: AppendedDataset[]): Promise<void> {
    const target = await this.#table(ref)
    const open = []
    // All sources are looked up before the first object is written, so an unknown one stops the
    // whole call with the target untouched.
    for (const source of sources) open.push({ ...(await this.#table(source)), fields: source.fields })
    appendDatasets(target.file, target.table, open)
  }

  async copyDatasets(from: string, datasets: string[], to: string, name?: string): Promise<string[]> {
    const [source, target] = [await this.#opened(from), await this.#opened(to)]
    return copyTables(source.file, datasets, target.file, undefined, name)
  }

  async revision(ref: DatasetRef): Promise<number> {
    const { file, table } = await this.#table(ref)
    return file.revision(table)
  }

  async takeShapes(ref: DatasetRef, from: DatasetRef, since: number, movedBy?: string): Promise<void> {
    const [{ file, table }, copy] = [await this.#table(ref), await this.#table(from)]
    // The shapes in `from` belong to the objects as they were at `since`, a number that `revision`
    // gave. If objects have been edited after that, they no longer fit one another and the caller
    // has to start again.
    if (!file.hasSameObjects(table, since))
      throw new DataError('Outdated', `${table.name} has been edited meanwhile`)
    const { name, crs } = copy.table
    file.refuseReaders(table.name)
    // A raster is replaced as a whole by the copy, under the name it has here; other datasets keep
    // their table and take over the shapes.
    if (isRaster(table))
      copyTables(copy.file, [name], file, { name: table.name, crs, replacedBy: movedBy ?? '' })
    else takeShapes(file, table, copy.file, copy.table, movedBy)
  }

  async movedBy(ref: DatasetRef): Promise<string> {
    const { file, table } = await this.#table(ref)
    return movedBy(file.db, table.name)
  }

  async dataset(ref: DatasetRef): Promise<DatasetInfo> {
    const { file, table } = await this.#table(ref)
    return file.info(table)
  }

  async setReadOnly(ref: DatasetRef, isReadOnly: boolean): Promise<void> {
    const { file, table } = await this.#table(ref)
    // Whoever may only read the file can't free a dataset of it.
    if (!isReadOnly) file.refuseReaders()
    // In lower case, because datasets are found without regard to case: 'Wells' and 'WELLS' must
    // share one lock.
    file.locked[isReadOnly ? 'add' : 'delete'](table.name.toLowerCase())
  }

  async setSystem(ref: DatasetRef, crs: CoordinateSystem): Promise<void> {
    const { file, table } = await this.#table(ref)
    setSystem(file, table, crs)
  }

  async fields(ref: DatasetRef): Promise<Field[]> {
    // The key isn't among the fields of the table, so it is put in front here. Whoever wants the
    // table's own fields skips the first.
    return [keyField, ...(await this.#table(ref)).table.fields]
  }

  async addField(ref: DatasetRef, field: Field): Promise<void> {
    const { file, table } = await this.#table(ref)
    addField(file, table, field)
  }

  async changeField(ref: DatasetRef, name: string, changes: FieldChanges): Promise<void> {
    const { file, table } = await this.#table(ref)
    changeField(file, table, name, changes)
  }

  async removeField(ref: DatasetRef, name: string): Promise<void> {
    const { file, table } = await this.#table(ref)
    removeField(file, table, name)
  }

  view(ref: DatasetRef, query: ViewQuery): Promise<ViewBlock> {
    return this.#steadily(ref, ({ file, pages }, table) =>
      file.byPlace(table, (index) =>
        viewAround(query, extentIn(query.crs, file, table), !/POINT/.test(table.shape), (part) => {
          const areas = areasIn(part.bounds, query.crs, file, table)
          // The widths of all areas of this part together. Areas of 10 and 30 give 40, so
          // `readView` can tell what share of the whole its area has.
          const span = areas.reduce((sum, { left, right }) => sum + right - left, 0)
          return together(areas.map((area) => readView(file, pages, table, index, part, area, span)))
        }),
      ),
    )
  }

  async renewed(ref: DatasetRef): Promise<void> {
    const { file, table } = await this.#table(ref)
    await file.renewedIndex(table)
  }

  raster(ref: DatasetRef, query: RasterQuery): Promise<RasterBlock> {
    return this.#steadily(ref, ({ file }, table) => file.raster(table).read(query))
  }

  countPoints(ref: DatasetRef, query: CountQuery): Promise<Float32Array> {
    return this.#steadily(ref, ({ file, pages }, table) =>
      file.byPlace(table, (index) => {
        // Worked out once, before the query is split, and shared by all parts. Undefined means
        // that there is no filter, which differs from a filter that no object meets.
        const wanted = query.filter ? pages.ids(table, { filter: query.filter }) : undefined
        return countAround(query, extentIn(query.crs, file, table), (part) =>
          countPoints(file, table, index, part, areasIn(part.bounds, query.crs, file, table), wanted),
        )
      }),
    )
  }

  writeRaster(ref: DatasetRef, window: CellWindow, bands: CellValues[]): Promise<void> {
    return this.#steadily(ref, ({ file }, table) => file.writeCells(table, window, bands))
  }

  prepareRaster(ref: DatasetRef, onProgress?: (share: number) => void, signal?: AbortSignal): Promise<void> {
    // The report of progress is also the place to stop: an abort takes effect at the next one,
    // where its reason is thrown through `rebuild`. `#steadily` passes it on, as it starts anew
    // only for a DataError.
    const tell = (share: number) => {
      signal?.throwIfAborted()
      onProgress?.(share)
    }
    return this.#steadily(ref, ({ file }, table) => file.raster(table).rebuild(tell))
  }

  async column(ref: DatasetRef, field: string): Promise<Column> {
    const { pages } = await this.#opened(ref.path)
    return pages.values((await this.#table(ref)).table, field)
  }

  async records(ref: DatasetRef, query: RecordQuery): Promise<RecordPage> {
    const { file, pages } = await this.#opened(ref.path)
    const table = file.table(ref.dataset)
    // Asked before the pages are touched, so the caller gets a plain WrongKind for cells instead
    // of an error from reading them as objects.
    if (isRaster(table)) throw new DataError('WrongKind', `${table.name} has no records`)
    return pages.page(table, query)
  }

  async statistic(ref: DatasetRef, field: string, kind: Statistic, within = ''): Promise<number> {
    const { file, table } = await this.#table(ref)
    return fieldStatistic(file.db, table, field, kind, within)
  }

  async features(ref: DatasetRef, ids: number[]): Promise<Feature[]> {
    const { file, table } = await this.#table(ref)
    return readFeatures(file.db, table, ids)
  }

  featuresIn(
    ref: DatasetRef,
    bounds: Bounds,
    crs: CoordinateSystem,
    limit: number,
    filter = '',
  ): Promise<Feature[]> {
    return this.#steadily(ref, ({ file, pages }, table) =>
      file.byPlace(table, (index) => {
        const { reach, world } = extentIn(crs, file, table)
        const parts = partsAround(bounds, reach, world)
        // Each part of the bounds can turn into several areas in the dataset's own system. They
        // are read as one flat list, so `limit` holds for all of them together and not for each.
        const areas = parts.flatMap((part) => areasIn(part.bounds, crs, file, table))
        const wanted = filter ? pages.ids(table, { filter }) : undefined
        return readFeaturesIn(file.db, table, index, areas, limit, wanted)
      }),
    )
  }

  findPlaces(ref: DatasetRef, query: PlaceQuery): Promise<FoundPlace[]> {
    // A dataset without places gives an empty list, so a caller can ask any dataset without
    // finding out its kind first.
    return this.#steadily(ref, async ({ file }, table) =>
      hasPlaces(table) ? file.byPlace(table, (index) => findPlaces(file.db, table, index, query)) : [],
    )
  }

  async apply(path: string, changes: FeatureChange[]): Promise<number[]> {
    const work = async () => applyChanges((await this.#opened(path)).file, changes)
    // Pure deletions may go through on a full device. One insertion or edit among them is enough
    // for the plain way, since that can need room which isn't there.
    return changes.some(({ after }) => after) ? work() : evenWhenFull(this.#store, work)
  }

  async setValues(ref: DatasetRef, ids: number | number[], values: Record<string, Value>): Promise<void> {
    const { file, table } = await this.#table(ref)
    // One id or a list: [7].flat() and [[7, 8]].flat() give [7] and [7, 8].
    file.write((writer) => writer.setValues(table, [ids].flat(), values))
  }

  async append(ref: DatasetRef, features: Omit<Feature, 'id'>[]): Promise<number[]> {
    const { file } = await this.#opened(ref.path)
    return appendFeatures(file, ref.dataset, features)
  }

  /**
   * Work that waits in between starts again when the file was closed and opened meanwhile, to be copied. So does work
   * that finds damage, which may lie in the companion alone.
   */
  async #steadily<T>(ref: DatasetRef, work: (open: OpenFile, table: Table) => Promise<T>): Promise<T> {
    // Ends by returning or throwing. 'Stopped' leads to another round, however often; 'Damaged'
    // leads to one more after the companion has been renewed, and is thrown the second time. Work
    // given to this method must bear being run again from its start.
    for (let isRenewed = false; ; ) {
      const open = await this.#opened(ref.path)
      // Taken anew in each round, because a guard puts another DataFile into the entry.
      const { file } = open
      try {
        return await work(open, file.table(ref.dataset))
      } catch (error) {
        const isDamaged = error instanceof DataError && error.name === 'Damaged'
        if (isDamaged && !isRenewed) {
          isRenewed = true
          await this.#renewCompanion(ref.path)
        } else if (!(error instanceof DataError) || error.name !== 'Stopped') throw error
      }
    }
  }

  /** Once for each file: a second time the damage lies in the data. */
  #renewCompanion(path: string): Promise<void> {
    const renew = async () => {
      // The file has to be closed while its companion is removed. `finally` waits for the release,
      // so the file is open again, with a new companion, before the work starts over.
      const { release } = await this.guard(path)
      await this.#store.remove(companionOf(path)).finally(release)
    }
    // Calls that meet the damage at the same time wait for the same renewal. One that comes later
    // gets the settled promise, tries once more and then throws.
    const renewed = this.#renewed.get(path) ?? renew()
    this.#renewed.set(path, renewed)
    return renewed
  }

  async #opened(path: string): Promise<OpenFile> {
    // Not awaited: this only tells that the path is wanted. If it is being compacted, the guard
    // below makes the call wait.
    void this.#room.needs(path)
    // Asked again after each wait, since another guard may cover the path by then.
    while (this.#away(path)) await this.#away(path)
    const open = this.#open.get(path)
    if (!open) throw notOpen(path)
    return open
  }

  async #table({ path, dataset }: DatasetRef): Promise<{ file: DataFile; table: Table }> {
    const { file } = await this.#opened(path)
    return { file, table: file.table(dataset) }
  }

  async #openFile(path: string, readOnly: boolean): Promise<Pick<OpenFile, 'file' | 'pages'>> {
    if (!(await this.#store.exists(path))) throw new DataError('NotFound', `There is no ${path}`)
    const file = await evenWhenFull(this.#store, () => DataFile.open(this.#store, path, readOnly))
    // Pages belong to one DataFile, so each opening starts with new ones and nothing read from a
    // former file is kept.
    return { file, pages: new RecordPages(file) }
  }

  /**
   * Looks for guards on the path itself or on a folder above it. When several cover it, one of
   * them is enough, as the callers ask again after waiting.
   */
  #away(path: string): Promise<void> | undefined {
    for (const guarded of this.#guarded) if (isInside(path, guarded.path)) return guarded.over
    return undefined
  }

  /**
   * Runs work on a file when no other file is being opened or closed and nobody copies or moves this one. The
   * waiting happens outside the turn, which the one who copies may need.
   */
  async #alone<T>(path: string, work: () => Promise<T>): Promise<T> {
    void this.#room.needs(path)
    for (;;) {
      await this.#away(path)
      // A guard may have come while this waited for its turn, so it is looked for again inside.
      // Guards are set only in a turn, so none can come between this look and the end of the work.
      // Undefined sends the loop back to waiting; the wrapping object tells that from work which
      // itself returns undefined.
      const done = await this.#inTurn(async () => (this.#away(path) ? undefined : { answer: await work() }))
      if (done) return done.answer
    }
  }
}

const notOpen = (path: string) => new DataError('NotFound', `${path} is not open`)
