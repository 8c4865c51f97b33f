/**
 * A TIFF file describes each of its pictures by a directory of numbered entries. Here they are read and written in both forms
 * of the file: the larger one has room beyond 4 GB, the smaller one every program reads. Values stay as the file has them, in its own order of bytes.
 * Libraries read such directories too, but write only those of small pictures in one piece.
 */
import type { CachedFile } from '../CachedFile'

export interface Entry {
  type: number
  count: number
  bytes: Uint8Array
}

export type Directory = Map<number, Entry>

export interface Directories {
  isLittle: boolean
  list: Directory[]
}

const whole16 = 3
const whole32 = 4
const whole64 = 16
/** Bytes of a value of each type. */
const sizes: Record<number, number> = {
  ...{ 1: 1, 2: 1, 3: 2, 4: 4, 5: 8, 6: 1, 7: 1, 8: 2, 9: 4, 10: 8 },
  ...{ 11: 4, 12: 8, 13: 4, 16: 8, 17: 8, 18: 8 },
}
const mostDirectories = 1000

/** Undefined for a file of another kind. What lies beyond the end of a file that was cut is left out. */
export function readDirectories(file: CachedFile): Directories | undefined {
  const bytesAt = (at: number, length: number) => {
    if (!(at + length <= file.size)) return undefined
    const bytes = new Uint8Array(length)
    file.read(bytes, at)
    return bytes
  }
  const head = bytesAt(0, 16)
  if (!head) return undefined
  const order = String.fromCharCode(head[0]!, head[1]!)
  const isLittle = order === 'II'
  const number = (bytes: Uint8Array, at: number, size: number) => readNumber(bytes, at, size, isLittle)
  const version = number(head, 2, 2)
  if (!['II', 'MM'].includes(order) || ![42, 43].includes(version)) return undefined
  const isLarge = version === 43
  const [countSize, wordSize] = isLarge ? [8, 8] : [2, 4]
  const entrySize = 4 + 2 * wordSize

  const list: Directory[] = []
  const seen = new Set<number>()
  let at = number(head, isLarge ? 8 : 4, wordSize)
  while (at !== 0 && !seen.has(at) && seen.size < mostDirectories) {
    seen.add(at)
    const counted = bytesAt(at, countSize)
    const count = counted ? number(counted, 0, countSize) : 0
    const entries = bytesAt(at + countSize, count * entrySize + wordSize)
    if (!entries) break
    const directory: Directory = new Map()
    for (let entry = 0; entry < count * entrySize; entry += entrySize) {
      const type = number(entries, entry + 2, 2)
      const values = number(entries, entry + 4, wordSize)
      const length = values * (sizes[type] ?? 0)
      const place = entry + 4 + wordSize
      const bytes =
        length <= wordSize
          ? entries.slice(place, place + length)
          : bytesAt(number(entries, place, wordSize), length)
      if (bytes && sizes[type]) directory.set(number(entries, entry, 2), { type, count: values, bytes })
    }
    list.push(directory)
    at = number(entries, count * entrySize, wordSize)
  }
  return { isLittle, list }
}

/** The whole numbers of an entry; none when it is missing. */
export function numbersOf(directory: Directory, tag: number, isLittle: boolean): number[] {
  const { type, count, bytes } = directory.get(tag) ?? { type: 1, count: 0, bytes: new Uint8Array() }
  const size = sizes[type]!
  return Array.from({ length: count }, (_, i) => readNumber(bytes, i * size, size, isLittle))
}

export function entryOf(values: number[], isLittle: boolean, type = whole64): Entry {
  const bytes = new Uint8Array(values.length * sizes[type]!)
  const view = new DataView(bytes.buffer)
  values.forEach((value, i) => {
    if (type === whole16) view.setUint16(i * 2, value, isLittle)
    else if (type === whole32) view.setUint32(i * 4, value, isLittle)
    else view.setBigUint64(i * 8, BigInt(value), isLittle)
  })
  return { type, count: values.length, bytes }
}

/** Places in a file of one form or the other. */
export const placesEntry = (values: number[], isLittle: boolean, isLarge: boolean) =>
  entryOf(values, isLittle, isLarge ? whole64 : whole32)

export const shortsEntry = (values: number[], isLittle: boolean) => entryOf(values, isLittle, whole16)

export const shortEntry = (value: number, isLittle: boolean) => shortsEntry([value], isLittle)

/** The start of a file whose directories begin at `first`. */
export function writeHead(first: number, isLittle: boolean, isLarge = true): Uint8Array {
  const head = new Uint8Array(16)
  const view = new DataView(head.buffer)
  head.fill(isLittle ? 0x49 : 0x4d, 0, 2)
  if (!isLarge) {
    view.setUint16(2, 42, isLittle)
    view.setUint32(4, first, isLittle)
    return head
  }
  view.setUint16(2, 43, isLittle)
  view.setUint16(4, 8, isLittle)
  view.setBigUint64(8, BigInt(first), isLittle)
  return head
}

/** Directories one after another, as they lie in a file from `start` on. */
export function writeDirectories(
  { isLittle, list }: Directories,
  start: number,
  isLarge = true,
): Uint8Array<ArrayBuffer> {
  const [countSize, wordSize] = isLarge ? [8, 8] : [2, 4]
  const entrySize = 4 + 2 * wordSize
  const padded = (length: number) => (length > wordSize ? Math.ceil(length / 8) * 8 : 0)
  const headOf = (directory: Directory) => countSize + directory.size * entrySize + wordSize
  const sizeOf = (directory: Directory) =>
    [...directory.values()].reduce((sum, { bytes }) => sum + padded(bytes.length), padded(headOf(directory)))
  const written = new Uint8Array(list.reduce((sum, directory) => sum + sizeOf(directory), 0))
  const view = new DataView(written.buffer)
  const word = (place: number, value: number) =>
    isLarge ? view.setBigUint64(place, BigInt(value), isLittle) : view.setUint32(place, value, isLittle)
  let at = 0
  list.forEach((directory, index) => {
    const end = at + sizeOf(directory)
    let beyond = at + padded(headOf(directory))
    if (isLarge) word(at, directory.size)
    else view.setUint16(at, directory.size, isLittle)
    at += countSize
    for (const [tag, { type, count, bytes }] of [...directory].sort(([a], [b]) => a - b)) {
      view.setUint16(at, tag, isLittle)
      view.setUint16(at + 2, type, isLittle)
      word(at + 4, count)
      const isShort = bytes.length <= wordSize
      if (!isShort) word(at + 4 + wordSize, start + beyond)
      written.set(bytes, isShort ? at + 4 + wordSize : beyond)
      beyond += padded(bytes.length)
      at += entrySize
    }
    word(at, index + 1 < list.length ? start + end : 0)
    at = end
  })
  return written
}

function readNumber(bytes: Uint8Array, at: number, size: number, isLittle: boolean): number {
  let value = 0
  for (let i = 0; i < size; i++) value = value * 256 + bytes[isLittle ? at + size - 1 - i : at + i]!
  return value
}
