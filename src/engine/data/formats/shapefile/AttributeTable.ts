import { FieldType } from '../../../codes/FieldType'
import { DataError } from '../../DataError'
import { plainField } from '../../plainField'
import type { Field, Value } from '../../types'
import type { CachedFile } from '../CachedFile'
import { ownNames } from '../ownNames'
import { tableLetters } from './tableLetters'

interface Column {
  field: Field
  start: number
  end: number
  read(text: string): Value
}

/** A text as wide as the format allows has no limit of its own. */
const widestText = 254
const sampleSize = 1 << 20
const rowsAtOnce = 500
const beyondAscii = /[^\0-\x7f]/

/** The dBASE table (".dbf") that holds the attributes of a shapefile. */
export class AttributeTable {
  readonly fields: Field[]
  readonly count: number
  readonly #file: CachedFile
  readonly #columns: Column[] = []
  readonly #start: number
  readonly #length: number
  /** Some rows at a time: their bytes, and the same as letters of one byte each. */
  #first = 0
  #bytes = new Uint8Array(0)
  #text = ''
  readonly #letters: TextDecoder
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
    const sample = new Uint8Array(Math.min(sampleSize, file.size - this.#start))
    file.read(sample, this.#start)
    this.#letters = new TextDecoder(tableLetters(letters, about[29]!, sample))
    let start = 1
    for (let at = 32; at + 32 <= this.#start && about[at] !== 13; at += 32) {
      const name = this.#letters
        .decode(about.subarray(at, at + 11))
        .split('\0')[0]!
        // Other programs cut long names within a letter.
        .replaceAll('\ufffd', '')
        .trim()
      const type = String.fromCharCode(about[at + 11]!)
      // Long texts use the place of the decimals for their length.
      const width = about[at + 16]! + (type === 'C' ? about[at + 17]! * 256 : 0)
      const column = columnOf(name, type, width, about[at + 17]!)
      this.#columns.push({ ...column, start, end: start + width })
      start += width
    }
    this.fields = ownNames(this.#columns.map(({ field }) => field))
  }

  /** The values of a row in the order of the fields; undefined for a row that was deleted. */
  row(number: number): Value[] | undefined {
    let start = (number - this.#first) * this.#length
    if (start < 0 || start >= this.#bytes.length) {
      this.#load(number)
      start = 0
    }
    if (this.#bytes[start] === 0x2a) return undefined
    return this.#columns.map(({ start: from, end, field, read }) => {
      const text = this.#text.slice(start + from, start + end)
      if (field.type !== FieldType.TEXT || !beyondAscii.test(text)) return read(text)
      return read(this.#letters.decode(this.#bytes.subarray(start + from, start + end)))
    })
  }

  #load(first: number): void {
    const count = Math.min(rowsAtOnce, this.count - first)
    this.#first = first
    this.#bytes = new Uint8Array(count * this.#length)
    this.#file.read(this.#bytes, this.#start + first * this.#length)
    this.#text = this.#plain.decode(this.#bytes)
  }
}

function columnOf(
  name: string,
  type: string,
  width: number,
  decimals: number,
): Pick<Column, 'field' | 'read'> {
  if (type === 'D') return { field: plainField(name, FieldType.DATETIME), read: day }
  if (type === 'L') return { field: plainField(name, FieldType.BOOLEAN), read: truth }
  if (type === 'F' || (type === 'N' && (decimals > 0 || width > 18)))
    return { field: plainField(name, FieldType.DOUBLE), read: real }
  if (type === 'N')
    return { field: plainField(name, width < 10 ? FieldType.INT32 : FieldType.INT64), read: whole }
  const length = width >= widestText ? 0 : width
  return { field: { ...plainField(name, FieldType.TEXT), length }, read: words }
}

const words = (text: string) => text.replace(/[ \0]+$/, '') || null
const truth = (text: string) => (/[YyTt]/.test(text) ? 1 : /[NnFf]/.test(text) ? 0 : null)
const day = (text: string) =>
  /^(?!0000)\d{8}$/.test(text)
    ? `${text.slice(0, 4)}-${text.slice(4, 6)}-${text.slice(6)}T00:00:00.000Z`
    : null

/** Cells that hold nothing are blank, or filled with asterisks. */
function real(text: string): number | null {
  const number = Number.parseFloat(text)
  return Number.isFinite(number) ? number : null
}

function whole(text: string): number | bigint | null {
  const number = real(text)
  return number === null || Number.isSafeInteger(number) ? number : BigInt(text.trim())
}
