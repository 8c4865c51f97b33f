import { type Letters, lettersOf } from '@/platform/files/letters'
import { type FieldKind, FieldType } from '../../../codes/FieldType'
import { DataError } from '../../DataError'
import { plainField } from '../../plainField'
import type { Field, Value } from '../../types'
import type { CachedFile } from '../CachedFile'
import { ownNames } from '../ownNames'
import { realIn, WholeColumn, wholeIn } from './numberCells'
import { tableLetters } from './tableLetters'

/** Where a column stands in each row. */
interface Place {
  start: number
  end: number
}

interface Column extends Place {
  field: Field
  read(text: string): Value
}

/** A text as wide as the format allows has no limit of its own. */
const widestText = 254
const sampleSize = 1 << 20
const rowsAtOnce = 500
const blank = 32
/** Stands before a row that was deleted. */
const deleted = 0x2a
const beyondAscii = /[^\0-\x7f]/

/** The dBASE table (".dbf") that holds the attributes of a shapefile. */
export class AttributeTable {
  readonly fields: Field[]
  readonly count: number
  readonly #file: CachedFile
  readonly #columns: Column[]
  readonly #start: number
  readonly #length: number
  /** Some rows at a time: their bytes, and the same as letters of one byte each. */
  #first = 0
  #bytes = new Uint8Array(0)
  #text = ''
  readonly #letters: Letters
  readonly #plain = new TextDecoder('latin1')

  /** `letters` is what the file beside the table says about them. */
  constructor(file: CachedFile, letters: string) {
    const head = new DataView(new ArrayBuffer(32))
    file.read(new Uint8Array(head.buffer), 0)
    const length = head.getUint16(10, true)
    this.#start = head.getUint16(8, true)
    this.count = head.getUint32(4, true)
    // A table without columns has the mark of deleted rows alone.
    const isWhole = length > 0 && this.#start >= 33 && file.size >= this.#start + this.count * length - 1
    if (!isWhole) throw new DataError('Damaged', 'The attribute table (.dbf) is damaged')
    this.#file = file
    this.#length = length

    const about = new Uint8Array(this.#start)
    file.read(about, 0)
    const heads: Uint8Array[] = []
    for (let at = 32; at + 32 <= this.#start && about[at] !== 13; at += 32)
      heads.push(about.subarray(at, at + 32))
    this.#letters = lettersOf(tableLetters(letters, about[29]!, this.#sample(heads)))
    let start = 1
    const columns = heads.map((head) => {
      const name = this.#letters
        .decode(nameIn(head))
        // Other programs cut long names within a letter.
        .replaceAll('\ufffd', '')
        .trim()
      const type = String.fromCharCode(head[11]!)
      // Long texts use the place of the decimals for their length.
      const width = head[16]! + (type === 'C' ? head[17]! * 256 : 0)
      start += width
      return { name, type, width, decimals: head[17]!, start: start - width, end: start }
    })
    const wholes = columns.filter(({ type, decimals }) => type === 'N' && decimals === 0)
    const types = this.#typesOf(wholes)
    this.#columns = columns.map((column) => ({ ...column, ...columnOf(column, types.get(column)) }))
    this.fields = ownNames(this.#columns.map(({ field }) => field))
  }

  /** The values of a row in the order of the fields; undefined for a row that was deleted. */
  row(number: number): Value[] | undefined {
    let start = (number - this.#first) * this.#length
    if (start < 0 || start >= this.#bytes.length) {
      this.#load(number)
      start = 0
    }
    if (this.#bytes[start] === deleted) return undefined
    return this.#columns.map(({ start: from, end, field, read }) => {
      const text = this.#text.slice(start + from, start + end)
      if (field.type !== FieldType.TEXT || !beyondAscii.test(text)) return read(text)
      return read(this.#letters.decode(this.#bytes.subarray(start + from, start + end)))
    })
  }

  /** Texts of the table, from which its letters can be told: its names, and as many rows as that takes. */
  #sample(heads: Uint8Array[]): Uint8Array {
    const names = heads.flatMap((head) => [...withoutCutEnd(nameIn(head)), blank])
    const sample = new Uint8Array(Math.min(sampleSize, names.length + this.#file.size - this.#start))
    sample.set(names.slice(0, sample.length))
    this.#file.read(sample.subarray(names.length), this.#start)
    return sample
  }

  /** Columns for whole numbers may hold others, since they are mere texts: their cells say which type they need. */
  #typesOf<T extends Place>(columns: T[]): Map<T, FieldKind> {
    const found = columns.map((column) => ({ column, learned: new WholeColumn(column.end - column.start) }))
    for (let first = 0; first < this.count && columns.length > 0; first += rowsAtOnce) {
      this.#load(first)
      for (let row = 0; row < this.#bytes.length; row += this.#length)
        for (const { column, learned } of found) {
          const [start, end] = [row + column.start, row + column.end]
          if (this.#bytes[row] !== deleted && !isShortWhole(this.#bytes, start, end))
            learned.add(this.#text.slice(start, end))
        }
    }
    return new Map(found.map(({ column, learned }) => [column, learned.type]))
  }

  #load(first: number): void {
    const count = Math.min(rowsAtOnce, this.count - first)
    this.#first = first
    this.#bytes = new Uint8Array(count * this.#length)
    this.#file.read(this.#bytes, this.#start + first * this.#length)
    this.#text = this.#plain.decode(this.#bytes)
  }
}

function nameIn(head: Uint8Array): Uint8Array {
  const name = head.subarray(0, 11)
  const end = name.indexOf(0)
  return end < 0 ? name : name.subarray(0, end)
}

/** A long name may end within a letter, which would say that these are letters of another kind. */
function withoutCutEnd(name: Uint8Array): Uint8Array {
  const last = name.findLastIndex((byte) => byte >= 0xc0)
  return name.length < 10 || last < name.length - 3 ? name : name.subarray(0, last)
}

/** Most cells are: a few digits after blanks. */
function isShortWhole(bytes: Uint8Array, start: number, end: number): boolean {
  let at = start
  while (at < end && bytes[at] === blank) at++
  if (end - at > 9) return false
  while (at < end && bytes[at]! >= 48 && bytes[at]! <= 57) at++
  return at === end
}

/** `whole` is what a column for whole numbers needs. */
function columnOf(
  { name, type, width }: { name: string; type: string; width: number },
  whole: FieldKind | undefined,
): Pick<Column, 'field' | 'read'> {
  if (type === 'D') return { field: plainField(name, FieldType.DATETIME), read: day }
  if (type === 'L') return { field: plainField(name, FieldType.BOOLEAN), read: truth }
  if (type === 'F' || type === 'N') {
    const kind = whole ?? FieldType.DOUBLE
    return { field: plainField(name, kind), read: kind === FieldType.DOUBLE ? realIn : wholeIn }
  }
  const length = width >= widestText ? 0 : width
  return { field: { ...plainField(name, FieldType.TEXT), length }, read: words }
}

const words = (text: string) => text.replace(/[ \0]+$/, '') || null
const truth = (text: string) => (/[YyTt]/.test(text) ? 1 : /[NnFf]/.test(text) ? 0 : null)
const day = (text: string) =>
  /^(?!0000)\d{8}$/.test(text)
    ? `${text.slice(0, 4)}-${text.slice(4, 6)}-${text.slice(6)}T00:00:00.000Z`
    : null
