/*
 * Turns the stored rows of a table into features, with one lookup by key for each id. Columns are
 * matched by their position in the SELECT, not by name, so the list of columns and the unpacking
 * of a row must change together.
 */
import { FieldType } from '../codes/FieldType'
import type { ObjectStyle } from '../document/style'
import { decodeGeometry } from './geopackage/geometryBlob'
import { saysMore } from './geopackage/wellKnown'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import { styleColumn, textColumn } from './systemNames'
import type { Table } from './Table'
import type { Feature, Value } from './types'

/** The objects of these ids, in their order; ids that are gone are left out. */
export function readFeatures(db: Database, table: Table, ids: number[]): Feature[] {
  const shape = table.geometry ? quoteName(table.geometry) : 'NULL'
  // A literal NULL holds the place of what the table lacks, so the fields begin at the fourth
  // column: with only a style and a field `a`, the row is NULL, NULL, style, `a`, and `values[0]`
  // is `a`.
  const extras = [shape, table.hasText ? textColumn : 'NULL', table.hasStyle ? styleColumn : 'NULL']
  const columns = [...extras, ...table.fields.map((field) => quoteName(field.name))]
  const sql = `SELECT ${columns.join(', ')} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  const features: Feature[] = []
  db.eachKey(sql, ids, (row, id) => {
    const [blob, text, style, ...values] = row.row()
    // Text that is NULL leaves its key out, while an empty string keeps it.
    features.push({
      id,
      geometry: blob instanceof Uint8Array ? decodeGeometry(blob) : null,
      ...(blob instanceof Uint8Array && saysMore(blob) ? { original: blob } : {}),
      ...(typeof text === 'string' ? { text } : {}),
      ...(typeof style === 'string' ? { style: readStyle(style) } : {}),
      values: Object.fromEntries(
        table.fields.map((field, index) => [field.name, cellValue(field.type, values[index]!)]),
      ),
    })
  })
  return features
}

/** Truths are stored as 0 and 1. */
export const cellValue = (type: number, value: Value): Value =>
  type === FieldType.BOOLEAN && value !== null ? value === 1 : value

export function readStyle(text: string): ObjectStyle | undefined {
  try {
    return JSON.parse(text)
  } catch {
    // Text that isn't JSON costs an object its look, but doesn't end the reading of the others.
    return undefined
  }
}
