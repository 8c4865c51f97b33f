import { parseClause } from './condition'
import type { DataFile } from './DataFile'
import { quoteName } from './quoteName'
import { cellValue } from './readFeatures'
import { keyField, type Table } from './Table'
import type { Field, RecordPage, RecordQuery, Value } from './types'

/** The keys that a query answers, in its order: kept, so that every later page costs the same as the first. */
interface Order {
  revision: number
  ids: ArrayLike<number>
}

/** Queries whose order is kept for an open file; eight bytes for each record. */
const ordersKept = 8
/** No answer holds more rows, whatever is asked for. */
const mostRows = 100_000

/** Attribute pages of one open file. */
export class RecordPages {
  readonly #file: DataFile
  readonly #orders = new Map<string, Order>()

  constructor(file: DataFile) {
    this.#file = file
  }

  page(table: Table, query: RecordQuery): RecordPage {
    const ids = this.ids(table, query)
    const start = Math.min(Math.max(0, query.page) * query.size, ids.length)
    const end = Math.min(start + Math.min(query.size, mostRows), ids.length)
    const fields = [keyField, ...table.fields]
    return {
      fields,
      rows: this.#rows(table, fields, ids, start, end),
      total: ids.length,
      page: query.page,
      start,
    }
  }

  #rows(table: Table, fields: Field[], ids: ArrayLike<number>, start: number, end: number): Value[][] {
    const columns = [table.key, ...table.fields.map((field) => field.name)].map(quoteName).join(', ')
    const sql = `SELECT ${columns} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
    const rows: Value[][] = []
    for (let i = start; i < end; i++)
      for (const row of this.#file.db.rows(sql, [ids[i]!]))
        rows.push(row.map((value, column) => cellValue(fields[column]!.type, value)))
    return rows
  }

  /** The keys of all records that a query answers, in its order. */
  ids(table: Table, query: Omit<RecordQuery, 'page' | 'size'>): ArrayLike<number> {
    const { filter = '', search = '', groupBy = '', ids } = query
    const name = JSON.stringify([table.name, filter, search, groupBy, ids])
    const revision = this.#file.revision(table)
    const known = this.#orders.get(name)
    this.#orders.delete(name)
    const order = known?.revision === revision ? known : { revision, ids: this.#find(table, query) }
    this.#orders.set(name, order)
    if (this.#orders.size > ordersKept) this.#orders.delete(this.#orders.keys().next().value!)
    return order.ids
  }

  #find(
    table: Table,
    { filter = '', search = '', groupBy, ids }: Omit<RecordQuery, 'page' | 'size'>,
  ): ArrayLike<number> {
    const columnOf = (name: string) => columnNamed(table, name)
    const clause = parseClause(filter, columnOf)
    const conditions = clause.where ? [`(${clause.where})`] : []
    const values = [...clause.values]
    if (search) {
      conditions.push(searchCondition(table))
      values.push(...searchValues(table, search))
    }
    if (ids) {
      conditions.push(`${quoteName(table.key)} IN (SELECT value FROM json_each(?))`)
      values.push(JSON.stringify(ids))
    }
    const key = quoteName(table.key)
    const group = groupBy && columnOf(groupBy)
    const where = conditions.length ? `WHERE ${conditions.join(' AND ')}` : ''
    const order = `ORDER BY ${clause.order ? `${clause.order}, ` : ''}${key}`
    const from = `FROM ${quoteName(table.name)}`
    const sql = group
      ? `SELECT min(${key}) ${from} ${where} GROUP BY ${quoteName(group)} ORDER BY ${quoteName(group)}`
      : `SELECT ${key} ${from} ${where} ${order}`
    const found: number[] = []
    this.#file.db.each(sql, values, (row) => found.push(Number(row.get(0))))
    return Float64Array.from(found)
  }
}

export function columnNamed(table: Table, name: string): string | undefined {
  const wanted = name.toLowerCase()
  if (wanted === keyField.name.toLowerCase()) return table.key
  return table.fields.find((field) => field.name.toLowerCase() === wanted)?.name
}

const searched = (table: Table) => [table.key, ...table.fields.map((field) => field.name)]

function searchCondition(table: Table): string {
  return `(${searched(table)
    .map((name) => `${quoteName(name)} LIKE ? ESCAPE '\\'`)
    .join(' OR ')})`
}

function searchValues(table: Table, text: string): Value[] {
  const like = `%${text.replace(/[\\%_]/g, '\\$&')}%`
  return searched(table).map(() => like)
}
