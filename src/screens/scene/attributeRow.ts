import type { AttributeRow } from '@/store/slices/layers'

/** The attributes of a touched object as a row of a table, its id first. */
export function attributeRow(attributes: Readonly<Record<string, unknown>>): AttributeRow {
  const names = Object.keys(attributes)
  return [...names.filter((name) => name === 'id'), ...names.filter((name) => name !== 'id')].map(
    (name) => ({ fieldInfo: { caption: name }, name, value: attributes[name] }) as AttributeRow[number],
  )
}
