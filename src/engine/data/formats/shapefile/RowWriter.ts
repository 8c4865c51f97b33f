import { FieldType } from '../../../codes/FieldType'
import type { Statement } from '../../storage/Statement'
import type { Field, Value } from '../../types'

interface Column {
  type: string
  start: number
  end: number
  isText: boolean
  isMoment: boolean
}

const zero = 48
const blank = 32
/** What fills a cell without a value, by the type of its column. */
const nothing: Record<string, number> = { N: 42, F: 42, D: zero, L: 63 }
const reals: number[] = [FieldType.SINGLE, FieldType.DOUBLE]

/** Writes the rows of an attribute table (".dbf"), over and over in the same room. */
export class RowWriter {
  readonly #columns: Column[]
  readonly #row: Uint8Array

  /** `head` describes the columns; those too narrow for their longest value, in bytes, are made wider in it. */
  constructor(head: Uint8Array, fields: Field[], longest: number[], count: number) {
    let end = 1
    this.#columns = fields.map(({ type }, index) => {
      const at = 32 + index * 32
      const isMoment = type === FieldType.DATETIME
      const letter = String.fromCharCode(head[at + 11]!)
      // Fractions are rounded to what has room, and days and truths are always as long.
      if (!reals.includes(type) && !isMoment && letter !== 'L')
        head[at + 16] = Math.max(head[at + 16]!, longest[index]!)
      const start = end
      end += head[at + 16]!
      return { type: letter, start, end, isMoment, isText: letter === 'C' && !isMoment }
    })
    const view = new DataView(head.buffer, head.byteOffset, head.byteLength)
    view.setUint32(4, count, true)
    view.setUint16(10, end, true)
    this.#row = new Uint8Array(end)
  }

  /** The cells of the statement's row from `first` on. Good until the next call. */
  row(cells: Statement, first: number): Uint8Array {
    const row = this.#row.fill(blank)
    for (let index = 0; index < this.#columns.length; index++) {
      const { type, start, end, isText, isMoment } = this.#columns[index]!
      if (isText) {
        // Both keep texts in the same letters.
        row.set(cells.bytes(first + index), start)
        continue
      }
      const value = cells.cell(first + index)
      if (value === null) {
        row.fill(nothing[type] ?? blank, start, end)
        continue
      }
      const isNumber = type === 'N' || type === 'F'
      const text = isNumber
        ? numberText(value, end - start)
        : isMoment
          ? momentText(type, value)
          : truth(value)
      const at = isNumber ? end - text.length : start
      for (let i = 0; i < text.length; i++) row[at + i] = text.charCodeAt(i)
    }
    return row
  }
}

const truth = (value: Value) => (value ? 'T' : 'F')

/** A day where there is a place for it, else as the library writes moments in texts. */
function momentText(type: string, value: Value): string {
  const text = String(value)
  if (type === 'D') return text.slice(0, 10).replaceAll('-', '')
  return text.replace(/^(\d+)-(\d+)-(\d+)T([\d:]+)(?:\.000|(\.\d+))?Z$/, '$1/$2/$3 $4$5+00')
}

/** Rounded, if need be, until it has room; only what is too large to be written out gets an exponent. */
function numberText(value: Value, width: number): string {
  const plain = String(value)
  if (typeof value !== 'number' || (plain.length <= width && !plain.includes('e'))) return plain
  if (Math.abs(value) < 1) return value.toFixed(Math.min(15, width - 3))
  for (let digits = 16; digits > 1; digits--) {
    const rounded = String(Number(value.toPrecision(digits)))
    if (rounded.length <= width) return rounded
  }
  return value.toExponential(Math.max(0, width - 8))
}
