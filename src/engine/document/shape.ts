/*
 * Turns typed records into XML elements and back, steered by a table that holds one kind per
 * property. `writeRecord` lets each kind add its attribute or child to a fresh element, and
 * `readRecord` asks the same kinds for the values. Most kinds come from `attribute`, which pairs a
 * writer with a parser that answers undefined for bad text; wrappers such as `orNull` and `since`
 * decide what absence means. `record` and `list` nest whole elements, so both directions recurse.
 * Names that the table lacks are carried along untouched.
 */
import { damaged, type XmlElement } from './xml'

/** How one property of a record stands in an element: as an attribute or as a child of the property's name. */
export interface Kind<T> {
  /**
   * Adds to `into` in place, or adds nothing at all, as `orNull` and `optional` do for an empty
   * value.
   */
  write(value: T, name: string, into: XmlElement): void
  read(name: string, from: XmlElement): T
}

/** A kind for every property, so that a property added to a type can't be forgotten in its file. */
export type Shape<T> = { readonly [K in keyof T]-?: Kind<T[K]> }

/** What a later application has added to a record. It stays with it through every change, and goes back into the file. */
interface Later {
  /**
   * Isn't part of the record's declared type, but a copy made by spreading takes it along, which
   * is how it outlives changes.
   */
  readonly addedLater?: Pick<XmlElement, 'attributes' | 'children'>
}

export function writeRecord<T extends object>(value: T, shape: Shape<T>, name: string): XmlElement {
  const element: XmlElement = { name, attributes: {}, children: [] }
  for (const key of keys(shape)) shape[key].write(value[key], key, element)
  // Can't clash with what the kinds wrote, since `readRecord` keeps only names that the shape
  // doesn't have.
  const { attributes, children = [] } = (value as Later).addedLater ?? {}
  return {
    name,
    attributes: { ...element.attributes, ...attributes },
    children: [...element.children, ...children],
  }
}

export function readRecord<T extends object>(element: XmlElement, shape: Shape<T>): T {
  // Goes through the shape and not through the element, so a required property that is missing
  // fails here.
  const entries = keys(shape).map((key) => [key, shape[key].read(key, element)] as const)
  // `bygone` properties count as known because they stand in the shape: they are dropped on
  // reading and don't come back when the map is written.
  const isLater = (name: string) => !Object.hasOwn(shape, name)
  const attributes = Object.entries(element.attributes).filter(([name]) => isLater(name))
  const children = element.children.filter(({ name }) => isLater(name))
  const later: Later =
    attributes.length + children.length > 0
      ? { addedLater: { attributes: Object.fromEntries(attributes), children } }
      : {}
  // An absent optional property gets no key at all, rather than a key that holds undefined.
  return { ...Object.fromEntries(entries.filter(([, value]) => value !== undefined)), ...later } as T
}

function keys<T>(shape: Shape<T>): (keyof T & string)[] {
  return Object.keys(shape) as (keyof T & string)[]
}

function attribute<T>(write: (value: T) => string, read: (text: string) => T | undefined): Kind<T> {
  return {
    write: (value, name, into) => {
      into.attributes[name] = write(value)
    },
    read: (name, from) => {
      const text = from.attributes[name]
      if (text === undefined) throw damaged(`<${from.name}> has no "${name}"`)
      const value = read(text)
      // Only undefined means bad text, so 0, false and an empty text get through as values.
      if (value === undefined) throw damaged(`"${name}" in <${from.name}> can't be "${text}"`)
      return value
    },
  }
}

/**
 * The blank test is needed because `Number('')` is 0.
 */
function finite(text: string): number | undefined {
  const value = Number(text)
  return text.trim() !== '' && Number.isFinite(value) ? value : undefined
}

/**
 * Fails while writing, since `finite` would refuse "NaN" or "Infinity" when the file is read
 * again.
 */
function written(value: number): string {
  if (!Number.isFinite(value)) throw new Error(`${value} can't be kept in a map`)
  return String(value)
}

export const text = attribute<string>(
  (value) => value,
  (value) => value,
)
export const number = attribute<number>(written, finite)
export const flag = attribute<boolean>(String, (value) => ({ true: true, false: false })[value])
export const color = attribute<string>(
  (value) => value,
  (value) => (/^#[0-9a-f]{6}$/i.test(value) ? value : undefined),
)

/** Texts within a text need their quotes. */
const quoted = <T>(isRight: (value: unknown) => boolean) =>
  attribute<T>(JSON.stringify, (value) => {
    // A syntax error becomes undefined, so that `attribute` can report it with the names of
    // property and element.
    try {
      const read: unknown = JSON.parse(value)
      return isRight(read) ? (read as T) : undefined
    } catch {
      return undefined
    }
  })
const isText = (value: unknown) => typeof value === 'string'
/**
 * The quotes keep the types apart: the text 5 is stored as "5" with its quotes, the number 5
 * without.
 */
export const textOrNumber = quoted<string | number>((value) => isText(value) || Number.isFinite(value))
export const texts = quoted<readonly string[]>((value) => Array.isArray(value) && value.every(isText))

export const colors = attribute<readonly string[]>(
  (values) => values.join(' '),
  (value) => (/^(#[0-9a-f]{6}( |$))+$/i.test(value) ? value.trim().split(' ') : undefined),
)

export const numbers = attribute<readonly number[]>(
  (values) => values.map(written).join(' '),
  (value) => {
    // Dropping empty pieces makes an empty attribute an empty list. One bad piece refuses the
    // whole list: "1 x 3" is damaged, not [1, 3].
    const values = value.split(' ').filter(Boolean).map(finite)
    return values.includes(undefined) ? undefined : (values as number[])
  },
)

export function code<T extends number>(codes: readonly T[]): Kind<T> {
  // Compares texts, so for code 1 neither "01" nor "1.0" will do.
  return attribute<T>(String, (value) => codes.find((each) => String(each) === value))
}

export function word<T extends string>(words: readonly T[]): Kind<T> {
  return attribute<T>(
    (value) => value,
    (value) => words.find((each) => each === value),
  )
}

/** Numbers by numeric key: "1:20 5:-10". */
export const numberTable = attribute<Readonly<Record<number, number>>>(
  (table) =>
    Object.entries(table)
      .map(([key, value]) => `${key}:${written(value)}`)
      .join(' '),
  (value) => {
    const pairs = value
      .split(' ')
      .filter(Boolean)
      .map((pair) => pair.split(':').map(finite))
    // "1:20 5:-10" becomes { 1: 20, 5: -10 }, while "1", "1:2:3" or "1:x" makes the whole table
    // damaged. Of two pairs with the same key the last counts.
    const whole = pairs.every((pair) => pair.length === 2 && !pair.includes(undefined))
    return whole ? Object.fromEntries(pairs as [number, number][]) : undefined
  },
)

/** Leaves out what is null. */
export function orNull<T>(kind: Kind<T>): Kind<T | null> {
  return {
    write: (value, name, into) => value !== null && kind.write(value, name, into),
    // Only absence gives null; a value that is there but bad still throws.
    read: (name, from) => (isThere(name, from) ? kind.read(name, from) : null),
  }
}

export function optional<T>(kind: Kind<T>): Kind<T | undefined> {
  return {
    write: (value, name, into) => value !== undefined && kind.write(value, name, into),
    read: (name, from) => (isThere(name, from) ? kind.read(name, from) : undefined),
  }
}

/** For a property that older files don't have: there it is what it was before anybody could set it. */
export function since<T>(kind: Kind<T>, usual: T): Kind<T> {
  // Writing is left as it is, so the property stands in the file from the next save on, even with
  // its usual value.
  return { ...kind, read: (name, from) => (isThere(name, from) ? kind.read(name, from) : usual) }
}

/** For a property that older files have and nobody asks for any more. */
export const bygone: Kind<undefined> = { write: () => {}, read: () => undefined }

/**
 * Looks in both places because the wrappers don't know whether their kind keeps an attribute or a
 * child.
 */
function isThere(name: string, element: XmlElement): boolean {
  return name in element.attributes || element.children.some((child) => child.name === name)
}

function child(name: string, from: XmlElement): XmlElement {
  const found = from.children.filter((each) => each.name === name)
  // Two elements of one name are as bad as none, as there is no telling which one counts.
  if (found.length !== 1) throw damaged(`<${from.name}> has ${found.length} elements "${name}"`)
  return found[0]
}

export function record<T extends object>(shape: Shape<T>): Kind<T> {
  return {
    write: (value, name, into) => into.children.push(writeRecord(value, shape, name)),
    read: (name, from) => readRecord(child(name, from), shape),
  }
}

/** Records of one shape, each in an element of this name. */
export function records<T extends object>(shape: Shape<T>, name: string): Kind<readonly T[]> {
  return list(
    (item) => writeRecord(item, shape, name),
    (element) => readRecord(element, shape),
  )
}

export function list<T>(
  write: (item: T) => XmlElement,
  read: (element: XmlElement) => T,
): Kind<readonly T[]> {
  return {
    // An empty list still writes its own element, which `child` insists on when reading.
    write: (items, name, into) => into.children.push({ name, attributes: {}, children: items.map(write) }),
    read: (name, from) => child(name, from).children.map(read),
  }
}
