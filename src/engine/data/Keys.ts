/** Keys of records in some order. Arrays are such, and so is a range without gaps, which takes no room. */
export interface Keys {
  readonly length: number
  at(index: number): number | undefined
}

export function keyRange(first: number, length: number): Keys {
  return { length, at: (index) => first + index }
}

/** Place of a key among ascending ones; −1 when it isn't there. */
export function placeOfKey(ascending: Keys, key: number): number {
  let [start, end] = [0, ascending.length]
  while (start < end) {
    const middle = (start + end) >>> 1
    if (ascending.at(middle)! < key) start = middle + 1
    else end = middle
  }
  return start < ascending.length && ascending.at(start) === key ? start : -1
}
