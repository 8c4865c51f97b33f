import type { ViewBlock } from '../data/types'

/**
 * Where what a theme says of an object stands on it, x and y in turn, in map units: on a point, half way along a line,
 * well inside a region. It depends on the object alone, so that nothing moves on the ground while the map is moved.
 */
export function anchors(block: ViewBlock): Float64Array {
  const { objects, parts, coordinates, shapes } = block
  const places = new Float64Array(2 * shapes.length)
  for (let i = 0; i < shapes.length; i++) {
    const first = objects[i]
    const place =
      shapes[i] === 2
        ? insideOf(block, i)
        : shapes[i] === 1
          ? along(block, i, 0.5)
          : coordinates.subarray(2 * parts[first], 2 * parts[first] + 2)
    places.set(place, 2 * i)
  }
  return places
}

type Place = [x: number, y: number]

/** The middle of the widest stretch at half the height of the largest ring. */
function insideOf({ objects, parts, coordinates: at }: ViewBlock, object: number): Place {
  let [bottom, top, size] = [0, 0, -1]
  for (let part = objects[object]; part < objects[object + 1]; part++) {
    let [left, right, low, high] = [Infinity, -Infinity, Infinity, -Infinity]
    for (let n = parts[part]; n < parts[part + 1]; n++) {
      left = Math.min(left, at[2 * n])
      right = Math.max(right, at[2 * n])
      low = Math.min(low, at[2 * n + 1])
      high = Math.max(high, at[2 * n + 1])
    }
    if ((right - left) * (high - low) <= size) continue
    size = (right - left) * (high - low)
    bottom = low
    top = high
  }
  const y = (bottom + top) / 2
  const crossings = crossingsAt(y, at, parts.subarray(objects[object], objects[object + 1] + 1))
  let widest = 0
  for (let n = 2; n + 1 < crossings.length; n += 2)
    if (crossings[n + 1] - crossings[n] > crossings[widest + 1] - crossings[widest]) widest = n
  const first = 2 * parts[objects[object]]
  return crossings.length ? [(crossings[widest] + crossings[widest + 1]) / 2, y] : [at[first], at[first + 1]]
}

/** Where rings cross a height, from the left to the right: what they fill lies between the first and the second, and so on. */
export function crossingsAt(y: number, at: ArrayLike<number>, parts: Uint32Array): number[] {
  const crossings: number[] = []
  for (let part = 0; part < parts.length - 1; part++)
    for (let n = parts[part], m = parts[part + 1] - 1; n < parts[part + 1]; m = n++) {
      const [from, to] = [at[2 * m + 1], at[2 * n + 1]]
      if (from > y !== to > y)
        crossings.push(at[2 * m] + ((at[2 * n] - at[2 * m]) * (y - from)) / (to - from))
    }
  return crossings.sort((a, b) => a - b)
}

/** Where a line runs around its middle: radians counter-clockwise from the east. */
export function direction(block: ViewBlock, object: number): number {
  const [from, to] = [along(block, object, 0.4), along(block, object, 0.6)]
  return Math.atan2(to[1] - from[1], to[0] - from[0])
}

/** The place at a share of the way along the longest part. */
function along({ objects, parts, coordinates: at }: ViewBlock, object: number, share: number): Place {
  const lengthOf = (n: number) => Math.hypot(at[2 * n] - at[2 * n - 2], at[2 * n + 1] - at[2 * n - 1])
  let [longest, length] = [objects[object], 0]
  for (let part = objects[object]; part < objects[object + 1]; part++) {
    let sum = 0
    for (let n = parts[part] + 1; n < parts[part + 1]; n++) sum += lengthOf(n)
    if (sum > length) [longest, length] = [part, sum]
  }
  let n = parts[longest]
  if (!length) return [at[2 * n], at[2 * n + 1]]
  let left = length * share
  for (n++; n < parts[longest + 1] - 1 && lengthOf(n) < left; n++) left -= lengthOf(n)
  const rest = left / lengthOf(n)
  const [x, y] = [at[2 * n - 2], at[2 * n - 1]]
  return [x + (at[2 * n] - x) * rest, y + (at[2 * n + 1] - y) * rest]
}
