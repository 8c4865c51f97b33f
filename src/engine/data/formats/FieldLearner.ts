import { type FieldKind, FieldType } from '../../codes/FieldType'
import { takesValue } from '../fieldValue'
import { plainField } from '../plainField'
import type { Field, Value } from '../types'

/** What a value may stand for, the narrowest first. A number with leading zeros is a code, not a number. */
const readings: [type: FieldKind, fits: (text: string) => boolean][] = [
  [FieldType.BOOLEAN, (text) => /^(?:true|false)$/.test(text)],
  [FieldType.INT32, (text) => /^-?(?:0|[1-9]\d{0,8})$/.test(text)],
  [
    FieldType.INT64,
    (text) => /^-?(?:0|[1-9]\d{0,18})$/.test(text) && BigInt.asIntN(64, BigInt(text)) === BigInt(text),
  ],
  [
    FieldType.DOUBLE,
    (text) => /^-?(?:0|[1-9]\d*)(?:\.\d+)?(?:e[+-]?\d+)?$/i.test(text) && Number.isFinite(+text),
  ],
  [FieldType.DATETIME, isMoment],
]

const aMoment = plainField('', FieldType.DATETIME)

/** A day, or a day and a time; what no calendar knows stays a text. */
export function isMoment(text: string): boolean {
  const isLike = /^\d{4}-\d\d-\d\d(?:T\d\d:\d\d:\d\d(?:\.\d+)?(?:Z|[+-]\d\d:?\d\d)?)?$/.test(text)
  return isLike && takesValue(aMoment, text)
}

/** Finds out which fields there are, and of which type, by looking at all their values. */
export class FieldLearner {
  /** For each field the places of the readings that all its values allow; undefined before the first value. */
  readonly #left = new Map<string, number[] | undefined>()

  add(values: Record<string, Value>): void {
    for (const [name, value] of Object.entries(values)) {
      const left = this.#left.get(name)
      if (value === null || value === '') this.#left.set(name, left)
      else if (left?.length !== 0)
        this.#left.set(
          name,
          (left ?? [...readings.keys()]).filter((place) => readings[place]![1](String(value))),
        )
    }
  }

  get fields(): Field[] {
    return [...this.#left].map(([name, left]) =>
      plainField(name, readings[left?.[0] ?? readings.length]?.[0] ?? FieldType.TEXT),
    )
  }
}
