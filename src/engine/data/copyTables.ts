import { freeName } from '@/platform/files/freeName'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { quoteName } from './quoteName'
import { geometryColumn, keyField, styleColumn, type Table, textColumn } from './Table'

/** Copies datasets with everything they hold and answers their names in the target, where no name is taken twice. */
export function copyTables(source: DataFile, datasets: string[], target: DataFile): string[] {
  const tables = datasets.map((name) => source.table(name))
  if (source === target) return target.define(() => tables.map((table) => copyTable(table, target, 'main')))
  if (target.readOnly) throw new DataError('ReadOnly', `${target.path} is open for reading only`)
  target.db.run('ATTACH ? AS source', [source.path])
  try {
    return target.define(() => tables.map((table) => copyTable(table, target, 'source')))
  } finally {
    target.db.run('DETACH source')
  }
}

function copyTable(table: Table, target: DataFile, schema: string): string {
  const taken = target.db.rows('SELECT name FROM main.sqlite_master').flat().map(String)
  const name = freeName(table.name, taken)
  const { kind, crs, description, fields } = table
  target.createDataset({ name, type: kind, crs, description, fields })
  const columns: [to: string, from: string][] = [[keyField.name, table.key]]
  if (table.geometry) columns.push([geometryColumn, table.geometry])
  if (table.hasText) columns.push([textColumn, textColumn])
  if (table.hasStyle) columns.push([styleColumn, styleColumn])
  for (const field of fields) columns.push([field.name, field.name])
  const [to, from] = [0, 1].map((side) => columns.map((pair) => quoteName(pair[side]!)).join(', '))
  target.db.run(
    `INSERT INTO main.${quoteName(name)} (${to}) SELECT ${from} FROM ${schema}.${quoteName(table.name)}`,
  )
  if (table.bounds) {
    const { left, bottom, right, top } = table.bounds
    target.db.run(
      'UPDATE main.gpkg_contents SET min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?',
      [left, bottom, right, top, name],
    )
  }
  return name
}
