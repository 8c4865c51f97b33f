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

/** Places of the objects along one curve, on which those that share a cell stand side by side. */
export interface Curve {
  sorted: Uint32Array
  /** For each object its way into ever smaller cells: a bit a level. */
  high: Uint32Array
  low: Uint32Array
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

export function curveThrough(xs: Float64Array, ys: Float64Array, area: Bounds): Curve {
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
  return { sorted: sortBy(high, low), high, low }
}

/** The last level at which two objects share their cell. */
export function sharedBy({ high, low }: Curve, one: number, other: number): number {
  const difference = high[one]! ^ high[other]!
  return difference ? Math.clz32(difference) : 32 + Math.clz32(low[one]! ^ low[other]!)
}

/** An even spread of numbers below 2 ** 32, the same on every run. */
export function chance(place: number): number {
  const mixed = Math.imul(place + 1, 0x9e3779b1)
  return Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b) >>> 0
}

/**
 * For each object the coarsest level at which it is needed: where it stands for its cell, or where it is wider than that, as
 * `widest` says of all but points. Which one stands for the others is left to chance: the first along the curve would always
 * lie low in its cell, and all together would look like rows. Regions are thinned by themselves, as `crowds` tells.
 */
export function thinnedLevels(curve: Curve, widest?: Uint8Array, shapes?: Float64Array): Uint8Array {
  const levels = new Uint8Array(curve.sorted.length)
  /** One of the two is needed from the level on that parts them. */
  const part = (needed: number, other: number) => {
    levels[needed] = Math.max(levels[needed]!, Math.min(finestLevel, sharedBy(curve, needed, other) + 1))
  }
  // Each gives way to the nearest ones of a lesser rank on both sides.
  const open: number[] = []
  for (const here of curve.sorted) {
    if (shapes?.[here] === 2) continue
    while (open.length > 0 && chance(open.at(-1)!) > chance(here)) part(open.pop()!, here)
    if (open.length > 0) part(here, open.at(-1)!)
    open.push(here)
  }
  if (widest) for (let i = 0; i < levels.length; i++) levels[i] = Math.min(levels[i]!, widest[i]!)
  return levels
}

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

/** Coarsest level first, each level along the curve. */
export function byLevel({ sorted }: Curve, levels: Uint8Array): Uint32Array {
  const starts = new Uint32Array(finestLevel + 2)
  for (const level of levels) starts[level + 1]!++
  for (let level = 0; level <= finestLevel; level++) starts[level + 1]! += starts[level]!
  const order = new Uint32Array(sorted.length)
  for (const place of sorted) order[starts[levels[place]!]!++] = place
  return order
}
