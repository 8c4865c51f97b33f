/** Up to so many places the best of all orders is found; trying them all takes a tenth of a second then. */
const triable = 16

/**
 * The shortest order from the first place through all others, by the lengths of the ways from each place to each other.
 * With `endsLast` the last one stays the end. Null when no way leads through all.
 */
export function visitingOrder(distances: readonly number[][], endsLast = false): number[] | null {
  const last = distances.length - 1
  // Nobody can go on from the end.
  const ways = endsLast
    ? distances.map((row, place) => (place === last ? row.map(() => Infinity) : row))
    : distances
  const order = distances.length <= triable ? bestOrder(ways) : goodOrder(ways, endsLast)
  return Number.isFinite(lengthOf(order, ways)) ? order : null
}

const lengthOf = (order: readonly number[], ways: readonly (readonly number[])[]) =>
  order.reduce((sum, place, n) => (n ? sum + ways[order[n - 1]][place] : 0), 0)

function bestOrder(distances: readonly (readonly number[])[]): number[] {
  const others = distances.length - 1
  if (others < 1) return [0]
  const sets = 1 << others
  // For each set of visited places and the last one of them: the shortest way, and the place before.
  const length = new Float64Array(sets * others).fill(Infinity)
  const before = new Uint8Array(sets * others)
  for (let i = 0; i < others; i++) length[(1 << i) * others + i] = distances[0][i + 1]
  for (let set = 1; set < sets; set++)
    for (let last = 0; last < others; last++) {
      const so = length[set * others + last]
      if (so === Infinity) continue
      for (let next = 0; next < others; next++) {
        if (set & (1 << next)) continue
        const place = (set | (1 << next)) * others + next
        const far = so + distances[last + 1][next + 1]
        if (far >= length[place]) continue
        length[place] = far
        before[place] = last
      }
    }
  const ends = length.subarray((sets - 1) * others)
  let last = ends.indexOf(Math.min(...ends))
  const order: number[] = []
  for (let set = sets - 1; set; ) {
    order.push(last + 1)
    const previous = before[set * others + last]
    set &= ~(1 << last)
    last = previous
  }
  return [0, ...order.reverse()]
}

/** Always on to the nearest place, then made better for as long as moving one place or turning a part round helps. */
function goodOrder(ways: readonly (readonly number[])[], endsLast: boolean): number[] {
  const left = new Set(ways.keys())
  left.delete(0)
  let order = [0]
  while (left.size) {
    const row = ways[order[order.length - 1]]
    const free = [...left].filter((place) => !endsLast || left.size === 1 || place !== ways.length - 1)
    const next = free.reduce((best, place) => (row[place] < row[best] ? place : best))
    left.delete(next)
    order.push(next)
  }
  const end = order.length - (endsLast ? 1 : 0)
  let length = lengthOf(order, ways)
  for (let better = true; better; ) {
    better = false
    for (let from = 1; from < end; from++)
      for (let to = 1; to < end; to++) {
        const moved = order.toSpliced(from, 1).toSpliced(to, 0, order[from])
        const turned = order.map((_, n) => order[n >= from && n <= to ? from + to - n : n])
        for (const other of from < to ? [moved, turned] : [moved]) {
          const long = lengthOf(other, ways)
          if (!(long < length - 1e-6)) continue
          order = other
          length = long
          better = true
        }
      }
  }
  return order
}
