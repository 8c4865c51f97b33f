import type { Keys } from './Keys'
import { placeOfKey } from './Keys'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { Value } from './types'

/** Fewer objects than these are read one by one. */
const fewObjects = 1000
const columnsKept = 4
/** A column with more different texts than these isn't kept. */
const mostTexts = 20_000

interface Column {
  keys: Keys
  /** Numbers as they are, or places in `texts`. NaN: no value. */
  numbers: Float64Array
  texts?: string[]
}

/**
 * Values of a column for many objects at a time, as themes ask for with every move of a map. Whole columns of
 * numbers and of recurring texts are kept in memory, eight bytes for each record.
 */
export class KeptColumns {
  readonly #db: Database
  /** By dataset, revision and column; undefined for a column that can't be kept. */
  readonly #columns = new Map<string, Column | undefined>()

  constructor(db: Database) {
    this.#db = db
  }

  /** `keys` are all of the dataset, ascending, as they were at this revision. */
  read(table: Table, revision: number, name: string, ids: ArrayLike<number>, keys: () => Keys): Value[] {
    const column = ids.length < fewObjects ? undefined : this.#column(table, revision, name, keys)
    if (!column) return this.#readEach(table, name, ids)
    const { numbers, texts } = column
    return Array.from(ids, (id) => {
      const number = numbers[placeOfKey(column.keys, id)]!
      if (Number.isNaN(number)) return null
      return texts ? texts[number]! : number
    })
  }

  #readEach(table: Table, name: string, ids: ArrayLike<number>): Value[] {
    const values: Value[] = []
    this.#db.eachKey(
      `SELECT ${quoteName(name)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`,
      ids,
      (row) => values.push(row.cell(0)),
    )
    return values
  }

  #column(table: Table, revision: number, name: string, keys: () => Keys): Column | undefined {
    const known = JSON.stringify([table.name, revision, name])
    if (!this.#columns.has(known)) {
      this.#columns.set(known, this.#readAll(table, name, keys()))
      if (this.#columns.size > columnsKept) this.#columns.delete(this.#columns.keys().next().value!)
    }
    return this.#columns.get(known)
  }

  #readAll(table: Table, name: string, keys: Keys): Column | undefined {
    const numbers = new Float64Array(keys.length)
    const places = new Map<string, number>()
    let [at, isText, isNumber, isKept] = [0, false, false, true]
    this.#db.each(
      `SELECT ${quoteName(name)} FROM ${quoteName(table.name)} ORDER BY ${quoteName(table.key)}`,
      [],
      (row) => {
        if (!isKept) return
        const value = row.cell(0)
        if (typeof value === 'number') isNumber = true
        else if (typeof value === 'string') isText = true
        else if (value !== null) isKept = false
        if (typeof value === 'string' && !places.has(value)) places.set(value, places.size)
        numbers[at++] = typeof value === 'string' ? places.get(value)! : ((value as number) ?? Number.NaN)
        if ((isText && isNumber) || places.size > mostTexts) isKept = false
      },
    )
    if (!isKept) return undefined
    return { keys, numbers, ...(isText ? { texts: [...places.keys()] } : {}) }
  }
}
