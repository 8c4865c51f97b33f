/*
 * Computes one statistic of a field inside the database, so no records are loaded here. The name
 * is resolved to a real column and its type checked before any SQL is built, and the filter
 * becomes a WHERE clause whose values are bound apart. Simple statistics take one query, variance
 * and deviation two.
 */
import { type FieldKind, FieldType } from '../codes/FieldType'
import { parseClause } from './condition'
import { DataError } from './DataError'
import { isText } from './fieldValue'
import { quoteName } from './quoteName'
import { columnNamed } from './RecordPages'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { Statistic } from './types'

/** Variance and deviation are those of all the values there are, not of a sample. */
export function fieldStatistic(
  db: Database,
  table: Table,
  name: string,
  kind: Statistic,
  within: string,
): number {
  const column = columnNamed(table, name)
  if (!column) throw new DataError('NotFound', `There is no field ${name}`)
  const type = table.fields.find((field) => field.name === column)?.type
  if (type !== undefined && !isCounted(type)) throw new DataError('WrongKind', `${name} holds no numbers`)

  const value = quoteName(column)
  const { where, values } = parseClause(within, (each) => columnNamed(table, each))
  const from = `FROM ${quoteName(table.name)}${where && ` WHERE ${where}`}`
  const simple = {
    max: `max(${value})`,
    min: `min(${value})`,
    average: `avg(${value})`,
    sum: `total(${value})`,
  }
  if (kind !== 'variance' && kind !== 'deviation') {
    // total() gives 0 where there is nothing to add, so the sum of an empty selection is 0, while
    // max, min and avg give null and end in NotFound.
    const found = db.value(`SELECT ${simple[kind]} ${from}`, values)
    if (found === null || found === undefined) throw new DataError('NotFound', `${name} has no values`)
    return Number(found)
  }
  const average = db.value(`SELECT avg(${value}) ${from}`, values)
  if (average === null || average === undefined) throw new DataError('NotFound', `${name} has no values`)
  // Squares of differences stay exact where squares of large coordinates or heights would not.
  const square = `(${value} - ?) * (${value} - ?)`
  // The averages are bound first because the SELECT list stands ahead of WHERE. For 2, 4 and 6 the
  // average is 4, the squares are 4, 0 and 4, and the variance is 8/3.
  const variance = Number(db.value(`SELECT avg(${square}) ${from}`, [average, average, ...values]))
  return kind === 'variance' ? variance : Math.sqrt(variance)
}

/** Whether a field holds numbers. */
export const isCounted = (type: FieldKind) =>
  !isText(type) && type !== FieldType.DATETIME && type !== FieldType.LONGBINARY && type !== FieldType.BOOLEAN
