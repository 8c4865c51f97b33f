/** Lines as one block of numbers, in metres: line i has the positions `parts[i]` to `parts[i + 1]`, two at least. */
export interface LineBlock {
  coordinates: Float64Array
  parts: Uint32Array
  /** Lines of different floors never meet. */
  floors: Uint8Array
}

/** Segments by the squares that they come to, give or take `tolerance`. A segment has the number of its first position. */
export interface SegmentGrid {
  /** The line of each position. */
  lineOf: Uint32Array
  left: number
  bottom: number
  right: number
  /** Square i has the segments `starts[i]` to `starts[i + 1]` of `segments`. */
  starts: Uint32Array
  segments: Uint32Array
  /** The square of a place. */
  squareAt(x: number, y: number): number
}

export function segmentGrid({ coordinates: at, parts }: LineBlock, tolerance: number): SegmentGrid {
  const lineOf = new Uint32Array(at.length / 2)
  let [left, bottom, right] = [Infinity, Infinity, -Infinity]
  let [length, logarithms, count] = [0, 0, 0]
  for (let line = 0; line < parts.length - 1; line++)
    for (let n = parts[line]; n < parts[line + 1]; n++) {
      lineOf[n] = line
      left = Math.min(left, at[2 * n])
      right = Math.max(right, at[2 * n])
      bottom = Math.min(bottom, at[2 * n + 1])
      if (n + 1 === parts[line + 1]) continue
      count++
      const long = Math.hypot(at[2 * n + 2] - at[2 * n], at[2 * n + 3] - at[2 * n + 1])
      length += long
      logarithms += Math.log(Math.max(long, tolerance))
    }
  // By what is usual: a few roads that go very far must not make squares that hold a town.
  const side = Math.max(1.5 * Math.exp(logarithms / count), length / count / 20, 4 * tolerance)

  // Squares share their places: a stray road may lie on another continent, and between there and here is nothing that
  // needs room.
  const places = 2 ** Math.ceil(Math.log2(4 * count))
  const stepOf = (value: number, start: number) => Math.floor((value - start) / side)
  const placeOf = (column: number, row: number) =>
    (Math.imul(column, 73856093) ^ Math.imul(row, 19349663)) & (places - 1)
  const eachSquare = (n: number, take: (square: number) => void) => {
    const [ax, ay, bx, by] = [at[2 * n], at[2 * n + 1], at[2 * n + 2], at[2 * n + 3]]
    const low = stepOf(Math.min(ay, by) - tolerance, bottom)
    const high = stepOf(Math.max(ay, by) + tolerance, bottom)
    for (let row = low; row <= high; row++) {
      // Only what the segment meets of this row: a long one would fill a large box.
      const [from, to] = [bottom + row * side - tolerance, bottom + (row + 1) * side + tolerance]
      const shareAt = (y: number) => Math.min(1, Math.max(0, (y - ay) / (by - ay)))
      const one = ay === by ? ax : ax + (bx - ax) * shareAt(from)
      const other = ay === by ? bx : ax + (bx - ax) * shareAt(to)
      const last = stepOf(Math.max(one, other) + tolerance, left)
      for (let column = stepOf(Math.min(one, other) - tolerance, left); column <= last; column++)
        take(placeOf(column, row))
    }
  }

  // Twice: first they are counted, then put down.
  const isSegment = (n: number) => n + 1 < lineOf.length && lineOf[n] === lineOf[n + 1]
  const starts = new Uint32Array(places + 1)
  for (let n = 0; n < lineOf.length; n++) if (isSegment(n)) eachSquare(n, (square) => starts[square + 1]++)
  for (let n = 1; n < starts.length; n++) starts[n] += starts[n - 1]
  const segments = new Uint32Array(starts[starts.length - 1])
  const next = starts.slice()
  for (let n = 0; n < lineOf.length; n++)
    if (isSegment(n))
      eachSquare(n, (square) => {
        segments[next[square]++] = n
      })
  const squareAt = (x: number, y: number) => placeOf(stepOf(x, left), stepOf(y, bottom))
  return { lineOf, left, bottom, right, starts, segments, squareAt }
}
