import { FieldType } from '../codes/FieldType'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { addField } from './defineDataset'
import { takesValue } from './fieldValue'
import { plainField } from './plainField'
import { quoteName } from './quoteName'
import { readFeatures } from './readFeatures'
import { refuseView, type Table } from './Table'
import type { Feature, Value } from './types'

export interface Source {
  file: DataFile
  table: Table
  /** By the field that takes it, the one that it comes from. */
  fields?: Record<string, string>
}

/** So many objects are in memory at a time. */
const atOnce = 1000

/**
 * Takes the objects of datasets into another one, in one transaction. Where they lie is not changed, so all must have the
 * same system. A field that `fields` names is made where it is missing.
 */
export function appendDatasets(file: DataFile, { name }: Table, sources: readonly Source[]): void {
  refuseView(file.table(name))
  const wanted = new Set(sources.flatMap(({ fields = {} }) => Object.keys(fields)))
  file.define(name, () => {
    for (const field of wanted)
      if (!fieldOf(file.table(name), field))
        addField(file, file.table(name), plainField(field, FieldType.WTEXT))
    const table = file.table(name)
    file.write((writer) => {
      for (const source of sources)
        for (const feature of featuresOf(source))
          writer.insert(table, { ...feature, id: 0, values: valuesFor(table, feature.values, source.fields) })
    })
  })
}

const fieldOf = ({ fields }: Table, name: string) =>
  fields.find((field) => field.name.toLowerCase() === name.toLowerCase())

function* featuresOf({ file: { db }, table }: Source): Generator<Feature> {
  if (table.isView) throw new DataError('WrongKind', `${table.name} is a view`)
  const key = quoteName(table.key)
  const ids = db.rows(`SELECT ${key} FROM ${quoteName(table.name)} ORDER BY ${key}`).map(([id]) => Number(id))
  for (let n = 0; n < ids.length; n += atOnce) yield* readFeatures(db, table, ids.slice(n, n + atOnce))
}

/** What a field can't hold is left out. */
function valuesFor(
  table: Table,
  values: Feature['values'],
  renamed: Record<string, string> = {},
): Feature['values'] {
  const taken: Feature['values'] = {}
  for (const field of table.fields) {
    const from = renamed[field.name] ?? field.name
    const value: Value = values[from] ?? null
    if (value !== null && takesValue(field, value)) taken[field.name] = value
  }
  return taken
}
