import type { RangeClasses, ValueClasses } from './types'

/** Numbers, or places in `texts`; NaN: no value. */
interface Values {
  numbers: Float64Array | Float32Array
  texts?: string[]
}

// Plain loops: a map asks for the classes of all its objects with every picture.

/** The class of each value by its place, or −1. */
export function classesOfValues({ numbers, texts }: Values, { items }: ValueClasses): Int16Array {
  const places = new Map(items.map(({ value }, place) => [value, place]))
  const ofTexts = texts?.map((text) => places.get(text) ?? -1)
  const classes = new Int16Array(numbers.length)
  for (let i = 0; i < classes.length; i++)
    classes[i] = (ofTexts ? ofTexts[numbers[i]!] : places.get(numbers[i]!)) ?? -1
  return classes
}

/** The class of each value by its place, or −1. A bound belongs to the class above it. */
export function classesOfRanges({ numbers, texts }: Values, { breaks }: RangeClasses): Int16Array {
  const classes = new Int16Array(numbers.length).fill(-1)
  if (texts) return classes
  const bounds = Float64Array.from(breaks)
  for (let i = 0; i < classes.length; i++) {
    const value = numbers[i]!
    if (Number.isNaN(value)) continue
    let place = 0
    while (place < bounds.length && value >= bounds[place]!) place++
    classes[i] = place
  }
  return classes
}
