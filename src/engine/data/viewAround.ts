import { partsAround, turnsAlong, withinTurns } from '../geometry/aroundEarth'
import type { Bounds } from '../geometry/types'
import type { Column, CountQuery, ViewBlock, ViewQuery } from './types'

/** An object of a block on its way into another, so many turns around the earth farther. */
interface Placed {
  block: ViewBlock
  at: number
  turn: number
}

/** What a map must know of data to look for them across the edge of the world. */
export interface Extent {
  /** In the system of the map. */
  reach: Bounds
  /** From edge to edge; without an end where the map has no such edge, or nobody knows where on the earth the data lie. */
  world: number
}

/**
 * A view that may look across the edge of the world, put together from views between its edges. Only data with lines can
 * have some that cross it.
 */
export function viewAround(
  query: ViewQuery,
  { reach, world }: Extent,
  hasLines: boolean,
  read: (query: ViewQuery) => ViewBlock,
): ViewBlock {
  const { pixel } = query
  const bounds = withinTurns(query.bounds, world)
  const parts = partsAround(bounds, reach, world)
  const mayCross = hasLines && reach.right - reach.left > world / 2
  const isPlain = parts.every(({ turn }) => turn === 0)
  // Where nothing lies, a view without any width says so.
  const [only = { bounds: { ...bounds, right: bounds.left } }] = parts
  if (isPlain && !mayCross) return read({ ...query, bounds: only.bounds })

  const blocks = parts.map((part) => read({ ...query, bounds: part.bounds }))
  const crossing = new Set<number>()
  let behind: ViewBlock | undefined
  if (mayCross) {
    // What crosses the edge is kept as if it reached around the rest of the world: there all of it is found.
    behind = read({ ...query, bounds: { ...bounds, left: -pixel, right: pixel } })
    blocks.push(behind)
    for (const block of blocks) straighten(block, world, crossing)
    if (isPlain && crossing.size === 0) return blocks[0]!
  }

  const placed: Placed[] = []
  const known = new Set<number>()
  for (const block of blocks)
    for (let at = 0; at < block.ids.length; at++) {
      const id = block.ids[at]!
      if (known.has(id) || (block === behind && !crossing.has(id))) continue
      known.add(id)
      const [left, right] = reachAcross(block, at)
      const last = Math.floor((bounds.right - left) / world)
      for (let turn = Math.ceil((bounds.left - right) / world); turn <= last; turn++)
        placed.push({ block, at, turn })
    }
  placed.sort((one, other) => one.block.ids[one.at]! - other.block.ids[other.at]!)
  return joined(blocks, placed, world)
}

/** Lets all lines go the short way, and notes the objects for which that made a difference. */
function straighten(
  { ids, objects, parts, coordinates }: ViewBlock,
  world: number,
  noted: Set<number>,
): void {
  for (let at = 0; at < ids.length; at++)
    for (let part = objects[at]!; part < objects[at + 1]!; part++) {
      const start = parts[part]!
      const turns = turnsAlong(parts[part + 1]! - start, (n) => coordinates[2 * (start + n)]!, world)
      if (!turns) continue
      noted.add(ids[at]!)
      for (const [n, turn] of turns.entries()) coordinates[2 * (start + n)]! += turn * world
    }
}

function reachAcross({ objects, parts, coordinates }: ViewBlock, at: number): [left: number, right: number] {
  let [left, right] = [Infinity, -Infinity]
  for (let n = parts[objects[at]!]!; n < parts[objects[at + 1]!]!; n++) {
    left = Math.min(left, coordinates[2 * n]!)
    right = Math.max(right, coordinates[2 * n]!)
  }
  return [left, right]
}

/** One view of what lies in several areas; what reaches into more than one is there once. */
export function together(blocks: readonly ViewBlock[]): ViewBlock {
  if (blocks.length === 1) return blocks[0]!
  const placed = new Map<number, Placed>()
  for (const block of blocks)
    for (const [at, id] of block.ids.entries()) placed.set(id, { block, at, turn: 0 })
  return joined(
    blocks,
    [...placed.values()].sort((one, other) => one.block.ids[one.at]! - other.block.ids[other.at]!),
    0,
  )
}

function joined(blocks: readonly ViewBlock[], placed: readonly Placed[], world: number): ViewBlock {
  let [partCount, count] = [0, 0]
  for (const { block, at } of placed) {
    const [first, end] = [block.objects[at]!, block.objects[at + 1]!]
    partCount += end - first
    count += block.parts[end]! - block.parts[first]!
  }
  const objects = new Uint32Array(placed.length + 1)
  const parts = new Uint32Array(partCount + 1)
  const coordinates = new Float64Array(2 * count)
  const boxes: number[] = []
  let [place, part, to] = [0, 0, 0]
  for (const { block, at, turn } of placed) {
    for (let from = block.objects[at]!; from < block.objects[at + 1]!; from++) {
      for (let n = block.parts[from]!; n < block.parts[from + 1]!; n++) {
        coordinates[to++] = block.coordinates[2 * n]! + turn * world
        coordinates[to++] = block.coordinates[2 * n + 1]!
      }
      parts[++part] = to / 2
    }
    objects[++place] = part
    const [left, bottom, right, top] = block.boxes?.subarray(4 * at, 4 * at + 4) ?? []
    if (block.boxes) boxes.push(left! + turn * world, bottom!, right! + turn * world, top!)
  }
  const [first] = blocks
  const names = Object.keys(first?.values ?? {})
  return {
    ids: Float64Array.from(placed, ({ block, at }) => block.ids[at]!),
    objects,
    parts,
    coordinates,
    shapes: Uint8Array.from(placed, ({ block, at }) => block.shapes[at]!),
    values: Object.fromEntries(names.map((name) => [name, columnOf(blocks, placed, name)])),
    ...(blocks.some(({ grains }) => grains) && {
      grains: Float32Array.from(
        placed.flatMap(({ block, at }) => [0, 1].map((n) => block.grains?.[2 * at + n] ?? 0)),
      ),
    }),
    ...(first?.boxes && { boxes: Float64Array.from(boxes) }),
    ...(first?.texts && { texts: placed.map(({ block, at }) => block.texts![at]!) }),
    ...(first?.styles && { styles: placed.map(({ block, at }) => block.styles![at]!) }),
    thinned: blocks.some(({ thinned }) => thinned),
    ...(blocks.some(({ provisional }) => provisional) && { provisional: true }),
  }
}

/** Each block counts its texts by itself. */
function columnOf(blocks: readonly ViewBlock[], placed: readonly Placed[], name: string): Column {
  const texts: string[] = []
  const starts = new Map<ViewBlock, number>()
  for (const block of blocks) {
    starts.set(block, texts.length)
    for (const text of block.values[name]!.texts ?? []) texts.push(text)
  }
  const numbers = Float64Array.from(
    placed,
    ({ block, at }) => block.values[name]!.numbers[at]! + starts.get(block)!,
  )
  return blocks.some((block) => block.values[name]!.texts) ? { numbers, texts } : { numbers }
}

/** Points counted on both sides of the edge of the world, in one grid. */
export function countAround(
  query: CountQuery,
  { reach, world }: Extent,
  count: (query: CountQuery) => Float32Array,
): Float32Array {
  const { bounds } = query
  const turns = partsAround(bounds, reach, world).map(({ turn }) => turn)
  if (turns.every((turn) => turn === 0)) return count(query)
  const all = turns.map((turn) => {
    const [left, right] = [bounds.left - turn * world, bounds.right - turn * world]
    return count({ ...query, bounds: { ...bounds, left, right } })
  })
  return all[0]!.map((_, cell) => all.reduce((sum, counts) => sum + counts[cell]!, 0))
}
