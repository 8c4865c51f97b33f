import type { ViewBlock } from '../data/types'

/** Where a region lies closely, one in so many throws falls into it; thin strips get fewer dots than they should. */
const throwsForEach = 60
/** Edges that are looked through one by one. */
const fewEdges = 24

/**
 * Places for the dots of regions, x and y in turn, in map units. They depend on the object's id and its stored box
 * alone: simplified outlines of another scale move none of them, only a few at the edge come and go. More dots leave
 * the first ones where they are.
 */
export function scatterDots(block: ViewBlock, boxes: Float64Array, counts: Uint32Array): Float64Array {
  const places = new Float64Array(2 * counts.reduce((sum, count) => sum + count, 0))
  let end = 0
  for (let i = 0; i < counts.length; i++) {
    if (!counts[i]) continue
    const [left, bottom, right, top] = boxes.subarray(4 * i, 4 * i + 4)
    const covers = coverOf(block, i)
    let state = Math.imul(block.ids[i], 0x9e3779b1) | 1
    const dice = () => {
      state ^= state << 13
      state ^= state >>> 17
      state ^= state << 5
      return (state >>> 0) / 2 ** 32
    }
    const last = end + 2 * counts[i]
    for (let throws = throwsForEach * counts[i]; end < last && throws > 0; throws--) {
      const x = left + dice() * (right - left)
      const y = bottom + dice() * (top - bottom)
      if (!covers(x, y)) continue
      places[end++] = x
      places[end++] = y
    }
  }
  return places.subarray(0, end)
}

/** Tells whether a place lies in a region. The edges of large ones are sorted into strips. */
function coverOf({ objects, parts, coordinates: at }: ViewBlock, object: number) {
  const edges: number[] = []
  let [low, high] = [Infinity, -Infinity]
  for (let part = objects[object]; part < objects[object + 1]; part++)
    for (let n = parts[part], m = parts[part + 1] - 1; n < parts[part + 1]; m = n++) {
      const [from, to] = [at[2 * m + 1], at[2 * n + 1]]
      if (from === to) continue
      edges.push(at[2 * m], from, at[2 * n], to)
      low = Math.min(low, from, to)
      high = Math.max(high, from, to)
    }
  const count = edges.length / 4
  const strips = count > fewEdges ? Math.min(1024, Math.ceil(count / 4)) : 1
  const stripOf = (y: number) => Math.min(strips - 1, Math.floor(((y - low) / (high - low)) * strips))
  const sorted: number[][] = Array.from({ length: strips }, () => [])
  for (let e = 0; e < edges.length; e += 4) {
    const [from, to] = [
      stripOf(Math.min(edges[e + 1], edges[e + 3])),
      stripOf(Math.max(edges[e + 1], edges[e + 3])),
    ]
    for (let strip = from; strip <= to; strip++) sorted[strip].push(e)
  }
  return (x: number, y: number) => {
    if (y < low || y >= high) return false
    let inside = false
    for (const e of sorted[stripOf(y)]) {
      const [ax, ay, bx, by] = [edges[e], edges[e + 1], edges[e + 2], edges[e + 3]]
      if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) inside = !inside
    }
    return inside
  }
}
