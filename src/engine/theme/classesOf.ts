import type { RangeClasses, ValueClasses } from './types'

/** Numbers, or places in `texts`; NaN: no value. */
interface Values {
  numbers: Float64Array | Float32Array
  texts?: string[]
}

/** The class of each value by its place, or −1. */
export function classesOfValues({ numbers, texts }: Values, { items }: ValueClasses): Int16Array {
  const places = new Map(items.map(({ value }, place) => [value, place]))
  const ofTexts = texts?.map((text) => places.get(text) ?? -1)
  const classOf = (value: number) => (ofTexts ? ofTexts[value] : places.get(value)) ?? -1
  return Int16Array.from(numbers, classOf)
}

/** The class of each value by its place, or −1. A bound belongs to the class above it. */
export function classesOfRanges({ numbers, texts }: Values, { breaks }: RangeClasses): Int16Array {
  return Int16Array.from(numbers, (value) => {
    if (texts || Number.isNaN(value)) return -1
    let place = 0
    while (place < breaks.length && value >= breaks[place]!) place++
    return place
  })
}
