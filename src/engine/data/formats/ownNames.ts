import { freeName } from '@/platform/files/freeName'
import { geometryColumn, styleColumn, textColumn } from '../systemNames'
import { keyField } from '../Table'
import type { Feature, Field } from '../types'

/** Gives every field of a foreign file a name of its own that a data file can take. */
export function ownNames(fields: Field[]): Field[] {
  const taken = [keyField.name, geometryColumn, textColumn, styleColumn]
  return fields.map((field, index) => {
    const name = freeName(field.name.trim() || `FIELD_${index + 1}`, taken)
    taken.push(name)
    return { ...field, name, caption: name }
  })
}

/** Gives an object's values the names that its fields have now. */
export function renamed(from: readonly Field[], to: readonly Field[]) {
  const names = new Map(from.map((field, index) => [field.name, to[index]!.name]))
  return (values: Feature['values']): Feature['values'] =>
    Object.fromEntries(Object.entries(values).map(([name, value]) => [names.get(name), value]))
}
