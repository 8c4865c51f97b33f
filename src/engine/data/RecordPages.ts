import { type FieldKind, FieldType } from '../codes/FieldType'
import { parseClause } from './condition'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { KeptColumns } from './KeptColumns'
import { type Keys, keyRange } from './Keys'
import { quoteName } from './quoteName'
import { cellValue } from './readFeatures'
import { keyField, type Table } from './Table'
import type { Column, Field, RecordPage, RecordQuery, Value } from './types'

/** The keys that a query answers, in its order: kept, so that every later page costs the same as the first. */
interface Order {
  revision: number
  ids: Keys
}

/** Queries whose order is kept for an open file; eight bytes for each record. */
const ordersKept = 8
/** No answer holds more rows, whatever is asked for. */
const mostRows = 100_000

/** Attribute pages of one open file. */
export class RecordPages {
  readonly #file: DataFile
  readonly #orders = new Map<string, Order>()

  readonly #columns: KeptColumns

  constructor(file: DataFile) {
    this.#file = file
    this.#columns = new KeptColumns(file.db)
  }

  page(table: Table, query: RecordQuery): RecordPage {
    const ids = this.ids(table, query, query.page > 0)
    const page =
      query.pageWith === undefined
        ? Math.max(0, query.page)
        : Math.max(0, Math.floor(placeIn(ids, query.pageWith) / query.size))
    const start = Math.min(page * query.size, ids.length)
    const end = Math.min(start + Math.min(query.size, mostRows), ids.length)
    const fields = [keyField, ...table.fields]
    return {
      fields,
      rows: this.#rows(table, fields, ids, start, end),
      total: ids.length,
      page,
      start,
    }
  }

  #rows(table: Table, fields: Field[], ids: Keys, start: number, end: number): Value[][] {
    const columns = [table.key, ...table.fields.map((field) => field.name)].map(quoteName).join(', ')
    const sql = `SELECT ${columns} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
    const rows: Value[][] = []
    const keys = Array.from({ length: end - start }, (_, i) => ids.at(start + i)!)
    this.#file.db.eachKey(sql, keys, (row) =>
      rows.push(row.row().map((value, column) => cellValue(fields[column]!.type, value))),
    )
    return rows
  }

  /** Values of a field for many objects, or for all of them. */
  values(table: Table, name: string, ids?: ArrayLike<number>): Column {
    const column = columnNamed(table, name)
    if (!column) throw new DataError('NotFound', `There is no field ${name}`)
    return this.#columns.read(table, this.#file.revision(table), column, () => this.ids(table, {}), ids)
  }

  /**
   * The keys of all records that a query answers, in its order. Whoever reads `on` keeps the order of the first page
   * while values are edited: else the records below an edited one would move up, and one be passed over.
   */
  ids(table: Table, query: Omit<RecordQuery, 'page' | 'size'>, on = false): Keys {
    const { filter = '', within = '', search = '', groupBy = '', ids } = query
    const name = JSON.stringify([table.name, filter, within, search, groupBy, ids])
    const revision = this.#file.revision(table)
    const known = this.#orders.get(name)
    this.#orders.delete(name)
    const isValid =
      known && (known.revision === revision || (on && this.#file.hasSameObjects(table, known.revision)))
    const order = isValid ? known : { revision, ids: this.#find(table, query) }
    this.#orders.set(name, order)
    if (this.#orders.size > ordersKept) this.#orders.delete(this.#orders.keys().next().value!)
    return order.ids
  }

  #find(table: Table, query: Omit<RecordQuery, 'page' | 'size'>): Keys {
    const { filter = '', within = '', search = '', groupBy, ids } = query
    const columnOf = (name: string) => columnNamed(table, name)
    const clause = parseClause(filter, columnOf)
    const limit = parseClause(within, columnOf)
    const conditions = [clause, limit].flatMap(({ where }) => (where ? [`(${where})`] : []))
    const values = [...clause.values, ...limit.values]
    if (search) {
      const [test, value] = comparison(search)
      const columns = searched(table, search)
      conditions.push(`(${columns.map((name) => test(quoteName(name))).join(' OR ') || 'FALSE'})`)
      values.push(...columns.map(() => value))
    }
    if (ids) {
      conditions.push(`${quoteName(table.key)} IN (SELECT value FROM json_each(?))`)
      values.push(JSON.stringify(ids))
    }
    const key = quoteName(table.key)
    if (conditions.length === 0 && !clause.order && !groupBy) {
      const [[first, last]] = this.#file.db.rows(
        `SELECT (SELECT min(${key}) FROM ${quoteName(table.name)}), (SELECT max(${key}) FROM ${quoteName(table.name)})`,
      ) as [[number, number]]
      const count = this.#file.count(table)
      if (count === 0 || last - first + 1 === count) return keyRange(first, count)
    }
    const group = groupBy && columnOf(groupBy)
    const where = conditions.length ? `WHERE ${conditions.join(' AND ')}` : ''
    const order = `ORDER BY ${clause.order ? `${clause.order}, ` : ''}${key}`
    const from = `FROM ${quoteName(table.name)}`
    const sql = group
      ? `SELECT min(${key}) ${from} ${where} GROUP BY ${quoteName(group)} ORDER BY ${quoteName(group)}`
      : `SELECT ${key} ${from} ${where} ${order}`
    const found: number[] = []
    this.#file.db.each(sql, values, (row) => found.push(row.number(0)))
    return Float64Array.from(found)
  }
}

function placeIn(ids: Keys, id: number): number {
  for (let place = 0; place < ids.length; place++) if (ids.at(place) === id) return place
  return -1
}

export function columnNamed(table: Table, name: string): string | undefined {
  const wanted = name.toLowerCase()
  if (wanted === keyField.name.toLowerCase()) return table.key
  return table.fields.find((field) => field.name.toLowerCase() === wanted)?.name
}

/** Numbers become texts to be searched, which takes longest: so only where the text may stand in one. */
function searched(table: Table, text: string): string[] {
  if (/^[\d.+e-]+$/i.test(text)) return [table.key, ...table.fields.map(({ name }) => name)]
  return table.fields.filter(({ type }) => !numbers.includes(type)).map(({ name }) => name)
}

const numbers: FieldKind[] = [
  ...[FieldType.BOOLEAN, FieldType.BYTE, FieldType.INT16, FieldType.INT32, FieldType.INT64],
  ...[FieldType.SINGLE, FieldType.DOUBLE],
]

/** How a column is searched for a text in any case. SQLite finds plain texts several times quicker than patterns. */
export function comparison(text: string): [test: (column: string) => string, value: string] {
  if (text.toLowerCase() === text.toUpperCase()) return [(column) => `instr(${column}, ?)`, text]
  // SQLite itself knows only the capitals of English.
  if (!/[^ -~]/.test(text))
    return [(column) => `${column} LIKE ? ESCAPE '\\'`, `%${text.replace(/[\\%_]/g, '\\$&')}%`]
  return [(column) => `${column} GLOB ?`, `*${[...text].map(inAnyCase).join('')}*`]
}

/** A class of the letter's forms. */
function inAnyCase(letter: string): string {
  // Within a class it would mean "none of these".
  if (letter === '^') return letter
  const forms = [letter, letter.toLowerCase(), letter.toUpperCase()].filter((form) => [...form].length === 1)
  return `[${[...new Set(forms)].join('')}]`
}
