import type { Bounds } from '../../geometry/types'
import { DataError } from '../DataError'
import { storedBounds } from '../geopackage/geometryBlob'
import { quoteName } from '../quoteName'
import type { Database } from '../storage/Database'
import type { Table } from '../Table'
import { buildIndex, indexForm } from './buildIndex'
import type { Companion, IndexBlocks } from './Companion'
import { SpatialIndex } from './SpatialIndex'

/** An index with more changed objects than these is made anew. */
const mostChanged = 10_000

/** Milliseconds before an index of an older form is made anew: the first pictures come first. */
const renewedAfter = 500

type Boxes = Map<number, Bounds | null>

/** The spatial indexes of an open file: made when they are first needed, and kept true while objects change. */
export class IndexKeeper {
  readonly #db: Database
  readonly #companion: Companion
  readonly #indexes = new Map<string, Promise<SpatialIndex>>()
  /** For each dataset with an index the objects moved since that was made, with their boxes. */
  readonly #moved = new Map<string, Boxes>()
  /** Datasets whose index is being made. */
  readonly #making = new Set<string>()
  /** Indexes of an older form that are made anew while they still serve, with the objects moved meanwhile. */
  readonly #renewals = new Map<string, { moved: Boxes; done: Promise<void> }>()
  /** Moved objects that the companion doesn't know of yet. */
  #unnoticed: [dataset: string, id: number][] = []

  constructor(db: Database, companion: Companion) {
    this.#db = db
    this.#companion = companion
    for (const name of companion.datasets) this.#moved.set(name, new Map())
  }

  /** `isStopped` says that the file was closed meanwhile. */
  index(table: Table, isStopped: () => boolean): Promise<SpatialIndex> {
    let index = this.#indexes.get(table.name)
    if (!index) {
      index = this.#prepare(table, isStopped)
      this.#indexes.set(table.name, index)
      index.catch(() => {
        this.#making.delete(table.name)
        this.#indexes.delete(table.name)
      })
    }
    return index
  }

  /** Resolves when the index of a dataset is no longer one of an older form. */
  async renewed({ name }: Table): Promise<void> {
    await this.#renewals.get(name)?.done
  }

  /** Takes note of moved objects; null: gone, or without a shape. */
  note(dataset: string, objects: Boxes): void {
    const moved = this.#moved.get(dataset)
    if (!moved) return
    for (const [id, box] of objects) {
      moved.set(id, box)
      this.#renewals.get(dataset)?.moved.set(id, box)
      this.#unnoticed.push([dataset, id])
    }
    if (moved.size > mostChanged) this.drop(dataset)
  }

  drop(dataset: string): void {
    this.#moved.delete(dataset)
    this.#renewals.delete(dataset)
    // The one who makes an index begins again by itself: a second one beside it would take its place in the companion.
    if (!this.#making.has(dataset)) this.#indexes.delete(dataset)
    this.#companion.remove(dataset)
  }

  /** Writes down that the companion belongs to the data as this stamp describes them. */
  confirm(stamp: string, counts: ReadonlyMap<string, number>): void {
    if (this.#companion.confirm(stamp, this.#unnoticed, counts)) this.#unnoticed = []
  }

  async #prepare(table: Table, isStopped: () => boolean): Promise<SpatialIndex> {
    const { name } = table
    const kept = this.#companion.read(name)
    if (kept) {
      const moved: Boxes = this.#moved.get(name) ?? new Map()
      this.#moved.set(name, moved)
      // Read one by one, each would ask the device whether the file has changed.
      this.#db.transaction(() => {
        for (const id of kept.changed) if (!moved.has(id)) moved.set(id, this.#boxOf(table, id))
      })
      const isPresent = kept.head.form === indexForm
      if (isPresent && (kept.head.crowds !== undefined || !mayHaveRegions(table)))
        return new SpatialIndex(kept, moved)
      const index = new SpatialIndex(isPresent ? kept : inPresentForm(kept), moved)
      this.#renew(table, index, isStopped)
      return index
    }
    this.#making.add(name)
    for (;;) {
      const moved: Boxes = new Map()
      this.#moved.set(name, moved)
      const made = await this.#companion.write(
        name,
        (keep) => buildIndex(this.#db, table, keep, isStopped),
        moved,
      )
      if (this.#moved.get(name) !== moved) {
        // Too much has changed meanwhile.
        this.#companion.remove(name)
        continue
      }
      this.#making.delete(name)
      return new SpatialIndex(made, moved)
    }
  }

  /** Makes an index anew while the old one serves. It takes its place at once, or never when the file closes before. */
  #renew(table: Table, old: SpatialIndex, isStopped: () => boolean): void {
    const { name } = table
    old.isProvisional = true
    const moved: Boxes = new Map()
    const isNeedless = () => isStopped() || this.#renewals.get(name)?.moved !== moved
    const make = async () => {
      await new Promise((resolve) => setTimeout(resolve, renewedAfter))
      if (isNeedless()) return
      const made = await this.#companion.write(
        name,
        (keep) => buildIndex(this.#db, table, keep, isNeedless),
        moved,
      )
      this.#moved.set(name, moved)
      this.#indexes.set(name, Promise.resolve(new SpatialIndex(made, moved)))
    }
    const done = make()
      .catch((error: Error) => {
        if (!(error instanceof DataError && error.name === 'Stopped'))
          console.warn(`The index of ${name} keeps its older form: ${error.message}`)
      })
      .finally(() => {
        old.isProvisional = false
        if (this.#renewals.get(name)?.moved === moved) this.#renewals.delete(name)
      })
    this.#renewals.set(name, { moved, done })
  }

  #boxOf(table: Table, id: number): Bounds | null {
    const stored = this.#db.value(
      `SELECT ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`,
      [id],
    )
    return stored instanceof Uint8Array ? storedBounds(stored) : null
  }
}

const mayHaveRegions = ({ shape }: Table) => !/(POINT|LINESTRING)$/.test(shape)

/** The first form had only the squares among the levels, and blocks in which finer levels follow the one that they name. */
function inPresentForm(kept: IndexBlocks): IndexBlocks {
  const blocks = kept.head.blocks.map((value, at) => (at % 6 === 0 ? Math.max(0, 2 * value - 1) : value))
  return { ...kept, head: { ...kept.head, blocks } }
}
