import { DataError } from '../DataError'
import type { Database } from '../storage/Database'
import type { DataStore } from '../storage/DataHandle'
import { giveRoomBack } from '../storage/giveRoomBack'
import { memoryStore } from '../storage/memoryStore'
import { StoredDatabase } from '../storage/StoredDatabase'
import type { IndexHead, KeepBlock } from './buildIndex'

const tables = `
PRAGMA page_size = 32768;
PRAGMA auto_vacuum = INCREMENTAL;
PRAGMA cache_size = -4096;
CREATE TABLE IF NOT EXISTS state (stamp TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS indexes (id INTEGER PRIMARY KEY, dataset TEXT NOT NULL UNIQUE, head TEXT NOT NULL, blocks BLOB NOT NULL);
CREATE TABLE IF NOT EXISTS blocks (place INTEGER PRIMARY KEY, data BLOB NOT NULL);
CREATE TABLE IF NOT EXISTS changes (dataset TEXT NOT NULL, id INTEGER NOT NULL, PRIMARY KEY (dataset, id)) WITHOUT ROWID;
CREATE TABLE IF NOT EXISTS counts (dataset TEXT PRIMARY KEY, count INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS pictures (dataset TEXT PRIMARY KEY, about TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS tiles (dataset TEXT, band INTEGER, zoom INTEGER, tile_column INTEGER, tile_row INTEGER, data BLOB NOT NULL, PRIMARY KEY (dataset, band, zoom, tile_column, tile_row));
`

/** Least and greatest value of each band, and whether all smaller copies are here. */
export interface PictureNotes {
  ranges: [least: number, greatest: number][]
  hasPyramid: boolean
  /** The form of the smaller copies; the first had no number. */
  form?: number
}

export interface IndexBlocks {
  head: IndexHead
  /** Copy −1 is the index itself. */
  block(copy: number, number: number): ArrayBuffer
  /** Work that reads many blocks: one by one each asks the device whether the file has changed. */
  together(work: () => void): void
}

/** The companion is damaged, and its data may well be whole: an index can be made anew. */
export class LostBlock extends Error {}

/** Room for the blocks of one copy, and for the copies of one index. */
const blocksOfCopy = 2 ** 24
const copiesOfIndex = 16

/**
 * The ".pqd" file beside a data file. It holds only what can be made again out of the data: where its stamp isn't
 * the data file's, everything in it is out of date.
 */
export class Companion {
  /** Datasets that had an index here at the opening. */
  readonly datasets: readonly string[]
  /** How many objects each dataset has, where somebody counted them; as it was at the opening. */
  readonly counts: Map<string, number>
  readonly #stored: StoredDatabase
  /** Datasets whose old notes could not be removed: nothing here counts for them any more. */
  readonly #lost = new Set<string>()

  private constructor(stored: StoredDatabase) {
    this.#stored = stored
    this.datasets = stored.db.rows('SELECT dataset FROM indexes').map(([name]) => String(name))
    const counts = stored.db.rows('SELECT dataset, count FROM counts')
    this.counts = new Map(counts.map(([name, count]) => [String(name), Number(count)]))
  }

  /** A file that is damaged is made anew; where none can be written, memory does until the datasource closes. */
  static async open(store: DataStore, path: string, stamp: string): Promise<Companion> {
    const open = async (place: DataStore) => {
      const stored = await StoredDatabase.open(place, path)
      try {
        stored.db.script(tables)
        if (stored.db.value('SELECT stamp FROM state') !== stamp) {
          // One of an earlier version would stay as large as it is. Made anew, it shrinks by itself.
          if (stored.db.value('PRAGMA auto_vacuum') === 0) throw new DataError('Outdated', path)
          clear(stored.db, stamp)
        }
        return new Companion(stored)
      } catch (error) {
        await stored.close()
        throw error
      }
    }
    return open(store)
      .catch(async () => {
        await store.remove(path)
        return open(store)
      })
      .catch(() => open(memoryStore()))
  }

  /** The kept index of a dataset, and the objects that have changed since it was made. */
  read(dataset: string): (IndexBlocks & { changed: number[] }) | undefined {
    if (this.#lost.has(dataset)) return undefined
    const { db } = this.#stored
    const [row] = db.rows('SELECT id, head, blocks FROM indexes WHERE dataset = ?', [dataset])
    if (!row) return undefined
    const [id, head, blocks] = row as [number, string, Uint8Array]
    const changed = db.rows('SELECT id FROM changes WHERE dataset = ?', [dataset])
    return {
      head: { ...JSON.parse(head), blocks: new Float64Array(blocks.buffer) },
      block: (copy, number) => this.#block(placeOf(id, copy, number)),
      together: (work) => db.transaction(work),
      changed: changed.map(([changedId]) => Number(changedId)),
    }
  }

  /**
   * Takes a new index in place of the old one, with the objects that have `moved` while it was made. When the device is full
   * or the companion damaged, memory keeps it.
   */
  async write(
    dataset: string,
    make: (keep: KeepBlock) => Promise<IndexHead>,
    moved: ReadonlyMap<number, unknown>,
  ): Promise<IndexBlocks> {
    const { db } = this.#stored
    const made = new Map<number, ArrayBuffer>()
    const head = await make((copy, number, data) =>
      made.set(placeOf(0, copy, number), data.buffer as ArrayBuffer),
    )
    const { blocks, ...rest } = head
    try {
      const id = db.transaction(() => {
        this.#delete(dataset)
        db.run('INSERT INTO indexes (dataset, head, blocks) VALUES (?, ?, ?)', [
          dataset,
          JSON.stringify(rest),
          new Uint8Array(blocks.buffer),
        ])
        const given = db.lastId
        for (const changed of moved.keys()) db.run('INSERT INTO changes VALUES (?, ?)', [dataset, changed])
        for (const [place, data] of made)
          db.run('INSERT INTO blocks VALUES (?, ?)', [placeOf(given, -1, 0) + place, new Uint8Array(data)])
        return given
      })
      this.#lost.delete(dataset)
      return {
        head,
        block: (copy, number) => this.#block(placeOf(id, copy, number)),
        together: (work) => db.transaction(work),
      }
    } catch (error) {
      if (!(error instanceof Error) || !/^(NoRoom|Damaged)$/.test(error.name)) throw error
      return {
        head,
        block: (copy, number) => made.get(placeOf(0, copy, number))!,
        together: (work) => work(),
      }
    }
  }

  #block(place: number): ArrayBuffer {
    let data: unknown
    try {
      data = this.#stored.db.value('SELECT data FROM blocks WHERE place = ?', [place])
    } catch (error) {
      throw new LostBlock('The index is damaged', { cause: error })
    }
    if (!(data instanceof Uint8Array)) throw new LostBlock('The index has gaps')
    return data.buffer as ArrayBuffer
  }

  /** What is known of a picture or grid, once its smaller copies are made. */
  picture(dataset: string): PictureNotes | undefined {
    if (this.#lost.has(dataset)) return undefined
    const about = this.#stored.db.value('SELECT about FROM pictures WHERE dataset = ?', [dataset])
    return about === undefined ? undefined : JSON.parse(String(about))
  }

  keepPicture(dataset: string, about: PictureNotes): void {
    try {
      this.#stored.db.run('INSERT OR REPLACE INTO pictures VALUES (?, ?)', [dataset, JSON.stringify(about)])
    } catch {
      // The next opening finds it out again.
    }
  }

  tile(dataset: string, band: number, zoom: number, column: number, row: number): Uint8Array | undefined {
    const place = [dataset, band, zoom, column, row]
    const where = 'dataset = ? AND band = ? AND zoom = ? AND tile_column = ? AND tile_row = ?'
    return this.#stored.db.value(`SELECT data FROM tiles WHERE ${where}`, place) as Uint8Array | undefined
  }

  keepTiles(
    dataset: string,
    zoom: number,
    row: number,
    tiles: [band: number, column: number, data: Uint8Array][],
  ): void {
    if (this.#lost.has(dataset)) throw new DataError('NoRoom', 'The device is full')
    const { db } = this.#stored
    db.transaction(() => {
      for (const [band, column, data] of tiles)
        db.run('INSERT OR REPLACE INTO tiles VALUES (?, ?, ?, ?, ?, ?)', [
          dataset,
          band,
          zoom,
          column,
          row,
          data,
        ])
    })
  }

  /** Forgets all that belongs to a dataset, also where the device is too full to write that down. */
  remove(dataset: string): void {
    this.#lost.add(dataset)
    try {
      this.#stored.db.transaction(() => this.#delete(dataset))
      this.#lost.delete(dataset)
    } catch {
      // It stays lost.
    }
  }

  #delete(dataset: string): void {
    const { db } = this.#stored
    db.run('DELETE FROM pictures WHERE dataset = ?', [dataset])
    db.run('DELETE FROM tiles WHERE dataset = ?', [dataset])
    const id = db.value('SELECT id FROM indexes WHERE dataset = ?', [dataset])
    db.run('DELETE FROM changes WHERE dataset = ?', [dataset])
    if (id === undefined) return
    db.run('DELETE FROM indexes WHERE id = ?', [id])
    db.run('DELETE FROM blocks WHERE place >= ? AND place < ?', [
      placeOf(Number(id), -1, 0),
      placeOf(Number(id) + 1, -1, 0),
    ])
  }

  /**
   * Says that all this belongs to the data as they are now, apart from these changed objects. False when that
   * can't be written: then the old stamp stays, and the next opening makes everything anew.
   */
  confirm(
    stamp: string,
    changed: Iterable<[dataset: string, id: number]>,
    counts: ReadonlyMap<string, number>,
  ): boolean {
    if (this.#lost.size > 0) return false
    const { db } = this.#stored
    try {
      db.transaction(() => {
        for (const change of changed) db.run('INSERT OR IGNORE INTO changes VALUES (?, ?)', change)
        db.run('DELETE FROM counts')
        for (const count of counts) db.run('INSERT INTO counts VALUES (?, ?)', count)
        db.run('UPDATE state SET stamp = ?', [stamp])
      })
      giveRoomBack(db)
      return true
    } catch {
      return false
    }
  }

  close(): Promise<void> {
    return this.#stored.close()
  }
}

function clear(db: Database, stamp: string): void {
  db.transaction(() => {
    for (const table of ['state', 'indexes', 'blocks', 'changes', 'counts', 'pictures', 'tiles'])
      db.run(`DELETE FROM ${table}`)
    db.run('INSERT INTO state VALUES (?)', [stamp])
  })
}

/** The first index has the number 1, so that places of number 0 can be moved to any. */
const placeOf = (id: number, copy: number, number: number) =>
  (id * copiesOfIndex + copy + 1) * blocksOfCopy + number
