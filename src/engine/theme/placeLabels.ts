import type { Box, Room } from '../view/paint/Room'

/** Labels on their way into a picture, by place in their block. Measures are layout units. */
export interface Labels {
  ids: ArrayLike<number>
  /** Where each belongs, x and y in turn. */
  points: ArrayLike<number>
  /** Of the upright box around each; 0: nothing to write. */
  widths: ArrayLike<number>
  heights: ArrayLike<number>
  /** Larger objects are named first. */
  sizes: ArrayLike<number>
  /** Kept free around the point, beside which the label then stands; 0: it stands upon it. */
  clearance: ArrayLike<number>
}

export interface PlacedLabel {
  /** Place in the block. */
  at: number
  /** The middle of its box. */
  x: number
  y: number
  side: number
}

/** Above, right, left and below. */
const sides = [
  [0, -1],
  [1, 0],
  [-1, 0],
  [0, 1],
]

/**
 * Finds room for as many labels as there is, beside what `marks` say lies below where that can be. Those of the picture before, with the side on which they stood, come first: so
 * none jumps or blinks while the map moves.
 */
export function placeLabels(
  labels: Labels,
  { room, marks }: { room: Room; marks: Room },
  before: ReadonlyMap<number, number> = new Map(),
): PlacedLabel[] {
  const { ids, points, widths, heights, clearance } = labels
  const placed: PlacedLabel[] = []
  const isPlaced = new Uint8Array(ids.length)
  const takes = (at: number, side: number, hidesMarks: boolean) => {
    const [across, up] = [widths[at] / 2, heights[at] / 2]
    const free = clearance[at]
    const x = points[2 * at] + (free && sides[side][0] * (across + free))
    const y = points[2 * at + 1] + (free && sides[side][1] * (up + free))
    const box: Box = [x - across, y - up, x + across, y + up]
    if (!(hidesMarks || marks.isFree(box)) || !room.take(box)) return false
    placed.push({ at, x, y, side })
    isPlaced[at] = 1
    return true
  }
  const order = inOrder(labels)
  if (before.size)
    for (const at of order) {
      const side = widths[at] ? before.get(ids[at]) : undefined
      if (side !== undefined) takes(at, side, true)
    }
  for (const at of order) {
    const count = clearance[at] ? sides.length : 1
    for (let turn = 0; widths[at] && !isPlaced[at] && turn < 2 * count; turn++)
      takes(at, turn % count, turn >= count)
  }
  return placed
}

/** The order depends on the objects alone, never on what else is in view. */
function inOrder({ ids, sizes }: Labels): Float64Array {
  const keys = new Float64Array(ids.length)
  for (let at = 0; at < keys.length; at++) {
    // Scattered, so that no label waits for a long row of neighbours.
    const dice = Math.imul(ids[at], 0x9e3779b1) >>> 12
    const size = sizes[at] > 0 ? Math.min(63, Math.max(0, 40 - Math.round(Math.log2(sizes[at])))) : 63
    keys[at] = (size * 2 ** 20 + dice) * 2 ** 24 + at
  }
  keys.sort()
  return keys.map((key) => key % 2 ** 24)
}
