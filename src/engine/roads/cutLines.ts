import { type LineBlock, type SegmentGrid, segmentGrid } from './segmentGrid'

/** What lines become where they meet. */
export interface CutLines {
  /** Two numbers each, and their floors. */
  nodes: number[]
  floors: number[]
  /** For each edge its nodes, and the line that it was cut from. */
  from: number[]
  to: number[]
  source: number[]
  /** Edge i has the positions `starts[i]` to `starts[i + 1]`. */
  starts: number[]
  points: number[]
  /** For each line the node that it begins at. */
  begins: number[]
}

/**
 * Cuts lines wherever they cross or where another one ends on them, and joins what lies within `tolerance`. Ends that
 * stop short of a line or reach over it count as ending on it.
 */
export function cutLines(block: LineBlock, tolerance: number, tell: (share: number) => void): CutLines {
  const grid = segmentGrid(block, tolerance)
  tell(0.2)
  const cuts: number[] = []
  cutAtCrossings(block, grid, cuts, (share) => tell(0.2 + 0.4 * share))
  cutAtEnds(block, grid, cuts, tolerance)
  tell(0.7)
  return edgesBetween(Float64Array.from(cuts).sort(), block, grid, tolerance, (share) =>
    tell(0.7 + 0.3 * share),
  )
}

/** The end of a segment. Nearer to 1, the sum with a large number would already be the next segment. */
const almost = 1 - 2 ** -20

/** Adds where segments cross: the number of each segment plus the share of its length. */
function cutAtCrossings(
  { coordinates: at, floors: floorOf }: LineBlock,
  { lineOf, starts, segments }: SegmentGrid,
  cuts: number[],
  tell: (share: number) => void,
): void {
  for (let square = 0; square < starts.length - 1; square++) {
    if (square % 65536 === 0) tell(square / starts.length)
    for (let i = starts[square]; i < starts[square + 1]; i++) {
      const a = segments[i]
      const [ax, ay] = [at[2 * a], at[2 * a + 1]]
      const [ux, uy] = [at[2 * a + 2] - ax, at[2 * a + 3] - ay]
      for (let j = starts[square]; j < i; j++) {
        const b = segments[j]
        if (Math.abs(a - b) < 2 || floorOf[lineOf[a]] !== floorOf[lineOf[b]]) continue
        const [dx, dy] = [at[2 * b] - ax, at[2 * b + 1] - ay]
        const [vx, vy] = [at[2 * b + 2] - at[2 * b], at[2 * b + 3] - at[2 * b + 1]]
        const cross = ux * vy - uy * vx
        if (cross === 0) continue
        const s = (dx * vy - dy * vx) / cross
        const t = (dx * uy - dy * ux) / cross
        if (s >= 0 && s <= 1 && t >= 0 && t <= 1) cuts.push(a + Math.min(s, almost), b + Math.min(t, almost))
      }
    }
  }
}

/** Adds where lines end on others, or near them. */
function cutAtEnds(
  { coordinates: at, parts, floors: floorOf }: LineBlock,
  { lineOf, starts, segments, squareAt }: SegmentGrid,
  cuts: number[],
  tolerance: number,
): void {
  for (let line = 0; line < parts.length - 1; line++)
    for (const end of [parts[line], parts[line + 1] - 1]) {
      const [x, y] = [at[2 * end], at[2 * end + 1]]
      const square = squareAt(x, y)
      for (let i = starts[square]; i < starts[square + 1]; i++) {
        const n = segments[i]
        // A line may end on itself, but not on the segment that it ends with.
        if (n === end || n === end - 1 || floorOf[lineOf[n]] !== floorOf[line]) continue
        const [ux, uy] = [at[2 * n + 2] - at[2 * n], at[2 * n + 3] - at[2 * n + 1]]
        const share = ((x - at[2 * n]) * ux + (y - at[2 * n + 1]) * uy) / (ux * ux + uy * uy || 1)
        const held = Math.min(almost, Math.max(0, share))
        if (Math.hypot(at[2 * n] + ux * held - x, at[2 * n + 1] + uy * held - y) <= tolerance)
          cuts.push(n + held)
      }
    }
}

/** The pieces between all cuts, which come in their order, and the nodes that they share. */
function edgesBetween(
  cuts: Float64Array,
  { coordinates: at, parts, floors: floorOf }: LineBlock,
  { left, bottom, right }: SegmentGrid,
  tolerance: number,
  tell: (share: number) => void,
): CutLines {
  const lines = parts.length - 1
  const made: CutLines = {
    ...{ nodes: [], floors: [], from: [], to: [], source: [], starts: [0], points: [], begins: [] },
  }
  const { nodes, floors, points } = made
  const known = new Map<number, Map<number, number>>()
  const cell = (value: number) => Math.floor(value / tolerance) + 1
  const stride = cell(right - left) + 2
  const nodeAt = (x: number, y: number, floor: number) => {
    const onFloor = known.get(floor) ?? new Map<number, number>()
    known.set(floor, onFloor)
    const [column, row] = [cell(x - left), cell(y - bottom)]
    for (let r = row - 1; r <= row + 1; r++)
      for (let c = column - 1; c <= column + 1; c++) {
        const node = onFloor.get(r * stride + c)
        if (node !== undefined && Math.hypot(nodes[2 * node] - x, nodes[2 * node + 1] - y) <= tolerance)
          return node
      }
    onFloor.set(row * stride + column, floors.length)
    nodes.push(x, y)
    return floors.push(floor) - 1
  }
  // Ends come first, so that what is cut beside them joins them and not the other way round.
  for (let line = 0; line < lines; line++)
    for (const n of [parts[line], parts[line + 1] - 1]) nodeAt(at[2 * n], at[2 * n + 1], floorOf[line])
  for (let line = 0, cut = 0; line < lines; line++) {
    if (line % 4096 === 0) tell(line / lines)
    const floor = floorOf[line]
    let start = nodeAt(at[2 * parts[line]], at[2 * parts[line] + 1], floor)
    let long = 0
    made.begins.push(start)
    points.push(nodes[2 * start], nodes[2 * start + 1])
    const add = (x: number, y: number) => {
      long += Math.hypot(x - points[points.length - 2], y - points[points.length - 1])
      points.push(x, y)
    }
    const end = (x: number, y: number) => {
      const node = nodeAt(x, y, floor)
      add(nodes[2 * node], nodes[2 * node + 1])
      if (node === start && long <= 2 * tolerance) points.length = 2 * made.starts[made.starts.length - 1]
      else {
        made.from.push(start)
        made.to.push(node)
        made.source.push(line)
        made.starts.push(points.length / 2)
      }
      start = node
      long = 0
      points.push(nodes[2 * node], nodes[2 * node + 1])
    }
    for (let n = parts[line]; n < parts[line + 1] - 1; n++) {
      if (n > parts[line]) add(at[2 * n], at[2 * n + 1])
      for (; cuts[cut] < n + 1; cut++) {
        const share = cuts[cut] - n
        end(
          at[2 * n] + (at[2 * n + 2] - at[2 * n]) * share,
          at[2 * n + 1] + (at[2 * n + 3] - at[2 * n + 1]) * share,
        )
      }
    }
    end(at[2 * parts[line + 1] - 2], at[2 * parts[line + 1] - 1])
    points.length = 2 * made.starts[made.starts.length - 1]
  }
  return made
}
