/** The order in which objects are kept, so that those near each other lie together and few stand for many. */
import type { Bounds } from '../../geometry/types'

/** Each level has cells half as large as the one before: squares, and these halved from south to north, in turn. */
export const finestLevel = 64

export function cellOf(level: number, side: number): { width: number; height: number } {
  return { width: side / 2 ** Math.floor(level / 2), height: side / 2 ** Math.ceil(level / 2) }
}

/**
 * Width by which an object is needed at a level; `shape` is 0 for a point, 1 for a line, 2 for a region. Regions count for
 * more than they are: those hardly smaller than their cells would leave holes between them.
 */
export function widthOf(shape: number, { left, bottom, right, top }: Bounds): number {
  return Math.max(right - left, top - bottom) * (shape === 2 ? 1.5 : 1)
}

export interface CurveOrder {
  /** Places of the objects, coarsest level first, each level along one curve. */
  order: Uint32Array
  /** For each object the coarsest level at which it is needed. */
  levels: Uint8Array
  /** Places along the curve whatever the level, and down to which level each shares its cell with the one before. */
  sorted: Uint32Array
  shared: Uint8Array
}

/** Width of the whole area, which is the one cell of level 0. */
export function sideOf({ left, bottom, right, top }: Bounds): number {
  return Math.max(right - left, top - bottom) || 1
}

/** The coarsest level whose cells are no larger than a square of this width. */
export function levelOf(width: number, side: number): number {
  const level = Math.ceil(2 * Math.log2(side / width))
  return Math.min(finestLevel, Math.max(0, level))
}

/**
 * At a level an object is needed when it stands for its cell, or when it is wider than that. Which one stands for the
 * others is left to chance: the first along the curve would always lie low in its cell, and all together would look
 * like rows. Only regions fill the cell that they stand for. The smallest do, for larger ones are needed sooner, and among
 * these the one nearest to a third of the way through the cell, so that nothing is filled far from where it lies.
 * `widths` and `shapes` are missing for points.
 */
export function curveOrder(
  xs: Float64Array,
  ys: Float64Array,
  area: Bounds,
  widths?: Float64Array,
  shapes?: Float64Array,
): CurveOrder {
  const count = xs.length
  const side = sideOf(area)
  const cell = (value: number, start: number) =>
    Math.min(2 ** 32 - 1, ((value - start) / side) * 2 ** 32) >>> 0
  const high = new Uint32Array(count)
  const low = new Uint32Array(count)
  for (let i = 0; i < count; i++) {
    const x = cell(xs[i]!, area.left)
    const y = cell(ys[i]!, area.bottom)
    high[i] = interleaved(x >>> 16, y >>> 16)
    low[i] = interleaved(x & 0xffff, y & 0xffff)
  }

  const sorted = sortBy(high, low)
  const levels = new Uint8Array(count)
  const rank = (place: number) => {
    if (shapes?.[place] === 2)
      return ((high[place]! ^ thirds) >>> 0) - levelOf(widths![place]!, side) * 2 ** 32
    const mixed = Math.imul(place + 1, 0x9e3779b1)
    return Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b) >>> 0
  }
  const sharedBy = (one: number, other: number) => {
    const difference = high[one]! ^ high[other]!
    return difference ? Math.clz32(difference) : 32 + Math.clz32(low[one]! ^ low[other]!)
  }
  /** One of the two is needed from the level on that parts them. */
  const part = (needed: number, other: number) => {
    levels[needed] = Math.max(levels[needed]!, Math.min(finestLevel, sharedBy(needed, other) + 1))
  }
  // Each gives way to the nearest ones of a lesser rank on both sides.
  const open: number[] = []
  for (const here of sorted) {
    while (open.length > 0 && rank(open.at(-1)!) > rank(here)) part(open.pop()!, here)
    if (open.length > 0) part(here, open.at(-1)!)
    open.push(here)
  }
  if (widths) for (let i = 0; i < count; i++) levels[i] = Math.min(levels[i]!, levelOf(widths[i]!, side))
  const shared = new Uint8Array(count)
  for (let i = 1; i < count; i++) shared[i] = sharedBy(sorted[i]!, sorted[i - 1]!)
  return { order: byLevel(sorted, levels), levels, sorted, shared }
}

/** On the curve, the place at a third of the way both ways; it lies at one or two thirds of each smaller cell too. */
const thirds = 0x33333333

/** Bits of two 16-bit numbers in turn, so that numbers near each other mean places near each other. */
function interleaved(x: number, y: number): number {
  return (spread(x) | (spread(y) << 1)) >>> 0
}

function spread(number: number): number {
  let bits = (number | (number << 8)) & 0x00ff00ff
  bits = (bits | (bits << 4)) & 0x0f0f0f0f
  bits = (bits | (bits << 2)) & 0x33333333
  return (bits | (bits << 1)) & 0x55555555
}

/** Places sorted by 64-bit keys, sixteen bits at a time. */
export function sortBy(high: Uint32Array, low: Uint32Array): Uint32Array {
  const count = high.length
  let from = new Uint32Array(count)
  let to = new Uint32Array(count)
  for (let i = 0; i < count; i++) from[i] = i
  const starts = new Uint32Array(65537)
  for (const [keys, shift] of [
    [low, 0],
    [low, 16],
    [high, 0],
    [high, 16],
  ] as const) {
    starts.fill(0)
    for (let i = 0; i < count; i++) starts[((keys[i]! >>> shift) & 0xffff) + 1]!++
    // All alike: there is nothing to sort.
    if (count === 0 || starts[((keys[0]! >>> shift) & 0xffff) + 1] === count) continue
    for (let i = 0; i < 65536; i++) starts[i + 1]! += starts[i]!
    for (let i = 0; i < count; i++) to[starts[(keys[from[i]!]! >>> shift) & 0xffff]!++] = from[i]!
    ;[from, to] = [to, from]
  }
  return from
}

function byLevel(sorted: Uint32Array, levels: Uint8Array): Uint32Array {
  const starts = new Uint32Array(finestLevel + 2)
  for (const level of levels) starts[level + 1]!++
  for (let level = 0; level <= finestLevel; level++) starts[level + 1]! += starts[level]!
  const order = new Uint32Array(sorted.length)
  for (const place of sorted) order[starts[levels[place]!]!++] = place
  return order
}
