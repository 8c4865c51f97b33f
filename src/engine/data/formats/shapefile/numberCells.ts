/** Numbers as dBASE tables hold them: as texts, which every program writes in its own way. */
import { type FieldKind, FieldType } from '../../../codes/FieldType'

/**
 * Cells that hold nothing are blank or filled with asterisks; some programs write "-1.#IND" there. Others write a comma
 * before the decimals.
 */
export function realIn(text: string): number | null {
  const number = text.includes('#') ? Number.NaN : Number.parseFloat(text.replace(',', '.'))
  return Number.isFinite(number) ? number : null
}

/** A whole number, with all its digits. */
export function wholeIn(text: string): number | bigint | null {
  const number = realIn(text)
  if (number === null || Number.isSafeInteger(number)) return number
  return BigInt(/^\s*[+-]?\d+\s*$/.test(text) ? text.trim() : number)
}

/** Wider columns may hold more than any whole number can be. */
const mostDigits = 18
const mostDigitsOfSmall = 9

/** A column that was announced for whole numbers: which type holds all that it got. */
export class WholeColumn {
  readonly #width: number
  #hasFractions = false
  /** Numbers with more digits than others keep. */
  #hasLong = false
  #hasLarge = false

  constructor(width: number) {
    this.#width = width
  }

  get type(): FieldKind {
    if (this.#hasFractions || (this.#width > mostDigits && !this.#hasLong)) return FieldType.DOUBLE
    return this.#width > mostDigitsOfSmall || this.#hasLarge ? FieldType.INT64 : FieldType.INT32
  }

  add(text: string): void {
    const number = realIn(text) ?? 0
    if (!Number.isInteger(number)) this.#hasFractions = true
    else if (!Number.isSafeInteger(number)) {
      const whole = BigInt(wholeIn(text)!)
      if (BigInt.asIntN(64, whole) === whole) this.#hasLong = true
      else this.#hasFractions = true
    } else if (Math.abs(number) >= 2 ** 31) this.#hasLarge = true
  }
}
