function isRecord(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false
  const prototype = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

/** A copy of records and lists all the way down. Everything else is taken over as it is. */
export function cloneObj<T>(value: T): T
export function cloneObj(value: unknown): unknown {
  if (Array.isArray(value)) return value.map((entry) => cloneObj(entry))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, entry]) => [key, cloneObj(entry)]))
}

/** Like `cloneObj`, also for data that refers to itself: what was one record stays one record in the copy. */
export function deepClone<T>(value: T): T
export function deepClone(value: unknown): unknown {
  return copyOnce(value, new Map())
}

function copyOnce(value: unknown, copies: Map<unknown, unknown>): unknown {
  if (copies.has(value)) return copies.get(value)
  if (Array.isArray(value)) {
    const list: unknown[] = []
    copies.set(value, list)
    for (const entry of value) list.push(copyOnce(entry, copies))
    return list
  }
  if (!isRecord(value)) return value
  const record: Record<string, unknown> = {}
  copies.set(value, record)
  for (const [key, entry] of Object.entries(value)) record[key] = copyOnce(entry, copies)
  return record
}

/** Whether two maps hold the same keys with the same values. */
export const compare = <Key, Value>(one: ReadonlyMap<Key, Value>, other: ReadonlyMap<Key, Value>): boolean =>
  one.size === other.size &&
  [...one].every(([key, value]) => other.has(key) && Object.is(other.get(key), value))

/** Exchanges two entries in place. */
export function swapArray<T>(list: T[] = [], i: number, j: number): T[] {
  const first = list[i]
  list[i] = list[j]
  list[j] = first
  return list
}

const KINDS = new Set([
  'String',
  'Number',
  'Boolean',
  'Undefined',
  'Null',
  'Function',
  'Date',
  'Array',
  'RegExp',
  'Error',
  'HTMLDocument',
  'global',
])

/** The kind of a value by name, such as "Array". Records have none. */
export function getType(value: unknown): string | undefined {
  const kind = Object.prototype.toString.call(value).slice('[object '.length, -1)
  return KINDS.has(kind) ? kind : undefined
}
