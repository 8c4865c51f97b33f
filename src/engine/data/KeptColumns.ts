import { ColumnBuilder } from './ColumnBuilder'
import { DataError } from './DataError'
import type { Keys } from './Keys'
import { placeOfKey } from './Keys'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { Column } from './types'

/** Fewer objects than these are read one by one. */
const fewObjects = 1000
const columnsKept = 4
/** A column with more different texts than these isn't kept. */
const mostTexts = 20_000

/**
 * Values of a column for many objects at a time, as themes ask for with every move of a map. Whole columns of
 * numbers and of recurring texts are kept in memory, eight bytes for each record.
 */
export class KeptColumns {
  readonly #db: Database
  /** By dataset, revision and column; undefined for a column that can't be kept. */
  readonly #columns = new Map<string, KeptColumn | undefined>()

  constructor(db: Database) {
    this.#db = db
  }

  /** `keys` are all of the dataset, ascending, as they were at this revision. Without `ids` all values are wanted. */
  read(table: Table, revision: number, name: string, keys: () => Keys, ids?: ArrayLike<number>): Column {
    const column = ids && ids.length < fewObjects ? undefined : this.#column(table, revision, name, keys)
    if (!column) {
      if (ids) return this.#readEach(table, name, ids)
      throw new DataError('TooManyValues', `${name} has more than ${mostTexts} different texts`)
    }
    const { numbers, texts } = column
    const wanted = ids ? Float64Array.from(ids, (id) => numbers[placeOfKey(column.keys, id)]!) : numbers
    return { numbers: wanted, ...(texts && { texts }) }
  }

  #readEach(table: Table, name: string, ids: ArrayLike<number>): Column {
    const builder = new ColumnBuilder()
    const sql = `SELECT ${quoteName(name)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
    this.#db.eachKey(sql, ids, (row) => builder.add(row.cell(0)))
    return builder.finish()
  }

  #column(table: Table, revision: number, name: string, keys: () => Keys): KeptColumn | undefined {
    const known = JSON.stringify([table.name, revision, name])
    if (!this.#columns.has(known)) {
      this.#columns.set(known, this.#readAll(table, name, keys()))
      if (this.#columns.size > columnsKept) this.#columns.delete(this.#columns.keys().next().value!)
    }
    return this.#columns.get(known)
  }

  #readAll(table: Table, name: string, keys: Keys): KeptColumn | undefined {
    const builder = new ColumnBuilder()
    const sql = `SELECT ${quoteName(name)} FROM ${quoteName(table.name)} ORDER BY ${quoteName(table.key)}`
    this.#db.each(sql, [], (row) => {
      if (builder.texts <= mostTexts) builder.add(row.cell(0))
    })
    return builder.texts <= mostTexts ? { ...builder.finish(), keys } : undefined
  }
}

interface KeptColumn extends Column {
  keys: Keys
}
