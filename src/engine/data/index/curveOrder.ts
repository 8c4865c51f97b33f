/** The order in which objects are kept, so that those near each other lie together and few stand for many. */
import type { Bounds } from '../../geometry/types'

/** Squares of the finest level; each level has squares half as wide as the one before. */
export const finestLevel = 32

export interface CurveOrder {
  /** Places of the objects, coarsest level first, each level along one curve. */
  order: Uint32Array
  /** For each object the coarsest level at which it is needed. */
  levels: Uint8Array
}

/** Width of the whole area; level l has squares of `side / 2 ** l`. */
export function sideOf({ left, bottom, right, top }: Bounds): number {
  return Math.max(right - left, top - bottom) || 1
}

/**
 * At a level an object is needed when it is the first in its square, or when it is wider than that square.
 * `sizes` may be missing for points.
 */
export function curveOrder(
  xs: Float64Array,
  ys: Float64Array,
  area: Bounds,
  sizes?: Float64Array,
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
  for (let i = 1; i < count; i++) {
    const [before, here] = [sorted[i - 1]!, sorted[i]!]
    const difference = high[before]! ^ high[here]!
    const shared = difference ? Math.clz32(difference) : 32 + Math.clz32(low[before]! ^ low[here]!)
    levels[here] = Math.min(finestLevel, (shared >> 1) + 1)
  }
  if (sizes)
    for (let i = 0; i < count; i++) {
      const bySize = sizes[i]! > 0 ? Math.ceil(Math.log2(side / sizes[i]!)) : finestLevel
      levels[i] = Math.min(levels[i]!, Math.max(0, bySize))
    }
  return { order: byLevel(sorted, levels), levels }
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
function sortBy(high: Uint32Array, low: Uint32Array): Uint32Array {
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
