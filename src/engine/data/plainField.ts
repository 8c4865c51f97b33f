import type { FieldKind } from '../codes/FieldType'
import type { Field } from './types'

/** A field of which nothing more is said than its name and type. */
export function plainField(name: string, type: FieldKind): Field {
  return { name, caption: name, type, length: 0, required: false, defaultValue: null, system: false }
}
