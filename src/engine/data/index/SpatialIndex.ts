import type { Bounds } from '../../geometry/types'
import { type Keys, placeOfKey } from '../Keys'
import type { IndexHead } from './buildIndex'
import type { IndexBlocks } from './Companion'
import { afterCrowds, crowdAt } from './crowds'
import { cellOf, finestLevel, levelOf, sideOf, widthOf } from './curveOrder'

/** Objects that a view may show, column by column: as many objects of their own would take longer than to draw them. */
export interface Found {
  count: number
  ids: Float64Array
  /** Left, bottom, right and top of each. */
  boxes: Float64Array
  /** 0 point, 1 line, 2 region; −1: only the stored object can tell. */
  shapes: Int8Array
  /** For each region the share of the ground that it covers with those that it stands for, the share around, and their number. */
  crowds: Float32Array
  /** Where its simplified shape begins, and in which numbers; undefined when the stored one is wanted. */
  starts: Uint32Array
  simple: (Int32Array | undefined)[]
  /** Cells of which each is shown by one object; 0: nothing was left out. */
  cell: { width: number; height: number }
  /** Step of the grid that simplified shapes are counted in, and where it begins. */
  grid: { step: number; left: number; bottom: number }
}

/** More objects than these are thinned out when they fall on each other. */
const shownAnyway = 20_000
/** Where there are more, squares grow as far as they may. */
const shownAtBest = 80_000
/** Blocks that stay in memory: a map asks for much the same ones again with every move. */
const blocksKept = 128

/** Finds the objects of one dataset by place, also those changed since its blocks were made. */
export class SpatialIndex {
  readonly #head: IndexHead
  readonly #stored: IndexBlocks
  /** Blocks read last, the one unused for longest first. */
  readonly #recent = new Map<string, ArrayBuffer>()
  /** Objects changed since, with their present boxes; null: gone, or without a shape. The one who writes adds to it. */
  readonly #changed: ReadonlyMap<number, Bounds | null>

  /** A better one is being made. */
  isProvisional = false

  constructor(stored: IndexBlocks, changed: ReadonlyMap<number, Bounds | null>) {
    this.#head = stored.head
    this.#stored = stored
    this.#changed = changed
  }

  /** Whether regions cover nearly all the ground around them, as parcels do. */
  get isClosed(): boolean {
    return (this.#head.closed ?? 1) > 0.9
  }

  /** The ids of all objects whose boxes meet these bounds. */
  all(bounds: Bounds): Float64Array {
    return this.find(bounds, 0, { width: 0 }).ids
  }

  /** Hands over the box of every object that meets these bounds, in no order and without keeping anything of it. */
  each(bounds: Bounds, take: (id: number, left: number, bottom: number, right: number, top: number) => void) {
    const { blocks } = this.#head
    this.#stored.together(() => {
      for (let at = 0; at < blocks.length; at += 6)
        if (meetsBlock(blocks, at, bounds))
          this.#eachOf(this.#stored.block(-1, at / 6), blocks[at + 5]!, bounds, take)
    })
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds)) take(id, box.left, box.bottom, box.right, box.top)
  }

  #eachOf(
    block: ArrayBuffer,
    count: number,
    bounds: Bounds,
    take: Parameters<SpatialIndex['each']>[1],
  ): void {
    const data = new Float64Array(block)
    const { points } = this.#head
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    const [toRight, toTop] = points ? [count, 2 * count] : [3 * count, 4 * count]
    for (let i = 0; i < count; i++) {
      const [left, bottom] = [data[count + i]!, data[2 * count + i]!]
      const [right, top] = [data[toRight + i]!, data[toTop + i]!]
      const outside = left > bounds.right || right < bounds.left || bottom > bounds.top || top < bounds.bottom
      if (!outside && !changed?.has(data[i]!)) take(data[i]!, left, bottom, right, top)
    }
  }

  /**
   * What a picture of these bounds needs. `pixel` chooses among the simplified shapes, `width` is that of a square that one object may
   * stand for, `widest` as far as it may grow where there are very many. Regions smaller than `grain` need no shape. Only the
   * `wanted` objects count, when these are given.
   */
  find(
    bounds: Bounds,
    pixel: number,
    { width, widest = width, grain = 0 }: { width: number; widest?: number; grain?: number },
    wanted?: Keys,
  ): Found {
    const { blocks, area, copies } = this.#head
    const side = sideOf(area)
    let meeting: number[] = []
    let count = 0
    for (let at = 0; at < blocks.length; at += 6) {
      if (!meetsBlock(blocks, at, bounds)) continue
      meeting.push(at)
      count += blocks[at + 5]! * shareOf(blocks, at, bounds)
    }
    const thins = width > 0 && Math.min(count, wanted?.length ?? count) > shownAnyway
    let level = thins ? levelOf(width, side) : finestLevel
    const isShown = (at: number) => blocks[at]! <= level
    const shown = () =>
      meeting.filter(isShown).reduce((sum, at) => sum + blocks[at + 5]! * shareOf(blocks, at, bounds), 0)
    if (thins) while (level > levelOf(widest, side) && shown() > shownAtBest) level--
    const cell = thins ? cellOf(level, side) : { width: 0, height: 0 }
    const copy = copies.findIndex((made) => made <= pixel)
    const speakerOf = wanted && speakersAmong(wanted, area, thins ? level : undefined)
    const kept = wanted ? Math.min(1, wanted.length / this.#count) : 1
    if (!wanted) meeting = meeting.filter(isShown)
    const most = meeting.reduce((sum, at) => sum + blocks[at + 5]!, this.#changed.size)
    const found: Found = {
      count: 0,
      ids: new Float64Array(most),
      boxes: new Float64Array(4 * most),
      shapes: new Int8Array(most),
      crowds: new Float32Array(thins && !this.#head.points ? 3 * most : 0),
      starts: new Uint32Array(most),
      simple: [],
      cell,
      grid: { step: copy >= 0 ? copies[copy]! / 2 : 0, left: area.left, bottom: area.bottom },
    }
    this.#stored.together(() => {
      for (const at of meeting) this.#read(at / 6, copy, bounds, found, { level, grain, kept }, speakerOf)
    })
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds) && (!wanted || placeOfKey(wanted, id) >= 0))
        add(found, id, -1, box.left, box.bottom, box.right, box.top)
    found.ids = found.ids.subarray(0, found.count)
    return found
  }

  get #count(): number {
    return this.#head.blocks.reduce((sum, value, at) => (at % 6 === 5 ? sum + value : sum), 0)
  }

  #block(copy: number, number: number): ArrayBuffer {
    const name = `${copy}/${number}`
    const data = this.#recent.get(name) ?? this.#stored.block(copy, number)
    this.#recent.delete(name)
    this.#recent.set(name, data)
    if (this.#recent.size > blocksKept) this.#recent.delete(this.#recent.keys().next().value!)
    return data
  }

  #read(
    number: number,
    copy: number,
    bounds: Bounds,
    found: Found,
    { level, grain, kept }: { level: number; grain: number; kept: number },
    speakerOf: SpeakerOf | undefined,
  ): void {
    const data = new Float64Array(this.#block(-1, number))
    const { points, blocks } = this.#head
    const depth = level - blocks[6 * number]!
    const count = blocks[6 * number + 5]!
    const told = new Uint8Array(data.buffer, count * (points ? 3 : 6) * 8)
    const hasCrowds = found.crowds.length > 0 && told.length > 0
    const [toRight, toTop] = points ? [count, 2 * count] : [3 * count, 4 * count]
    const hasShapes = copy >= 0 && !(hasCrowds && areSmall(data, count, grain))
    const numbers = hasShapes ? new Int32Array(this.#block(copy, number)) : undefined
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    for (let i = 0, at = 0, next = 0; i < count; i++) {
      const start = at
      const own = next
      if (numbers) at = afterShape(numbers, at)
      if (hasCrowds) next = afterCrowds(told, next)
      const id = data[i]!
      const [left, bottom] = [data[count + i]!, data[2 * count + i]!]
      const [right, top] = [data[toRight + i]!, data[toTop + i]!]
      const outside = left > bounds.right || right < bounds.left || bottom > bounds.top || top < bounds.bottom
      if (outside || changed?.has(id)) continue
      const shape = points ? 0 : data[5 * count + i]!
      const speaker = speakerOf?.(id, shape, { left, bottom, right, top }, found.count) ?? found.count
      if (speaker < 0) continue
      const crowd = hasCrowds ? crowdAt(told, own, speakerOf ? Infinity : depth) : undefined
      if (speaker < found.count) {
        if (crowd) join(found, speaker, crowd.covered * (right - left) * (top - bottom))
        continue
      }
      const n = add(found, id, shape, left, bottom, right, top)
      if (crowd) found.crowds.set([crowd.covered, crowd.around * kept, crowd.count], 3 * n)
      if (!numbers) continue
      found.starts[n] = start
      found.simple[n] = numbers
    }
  }
}

/** Whether all objects of a block are regions smaller than this. */
function areSmall(data: Float64Array, count: number, width: number): boolean {
  for (let i = count; i < 2 * count; i++)
    if (
      data[i + 4 * count] !== 2 ||
      data[i + 2 * count]! - data[i]! >= width ||
      data[i + 3 * count]! - data[i + count]! >= width
    )
      return false
  return true
}

/** The place of the found object that stands for this one: `next` where it is needed itself, −1 where it isn't wanted. */
type SpeakerOf = (id: number, shape: number, box: Bounds, next: number) => number

/** The levels know nothing of what is wanted: so the cells of one are counted out, the first in each stands for the others. */
function speakersAmong(wanted: Keys, area: Bounds, level?: number): SpeakerOf {
  if (level === undefined) return (id, _shape, _box, next) => (placeOfKey(wanted, id) < 0 ? -1 : next)
  const side = sideOf(area)
  const cell = cellOf(level, side)
  const speakers = new Map<number, number>()
  return (id, shape, box, next) => {
    if (placeOfKey(wanted, id) < 0) return -1
    if (levelOf(widthOf(shape, box), side) <= level) return next
    const column = Math.floor(((box.left + box.right) / 2 - area.left) / cell.width)
    const row = Math.floor(((box.bottom + box.top) / 2 - area.bottom) / cell.height)
    const place = row * 2 ** 26 + column
    const speaker = speakers.get(place)
    if (speaker === undefined) speakers.set(place, next)
    return speaker ?? next
  }
}

/** Adds a region that covers so much to those of its cell. */
function join({ boxes, cell, crowds }: Found, speaker: number, covered: number): void {
  const [left, bottom, right, top] = boxes.subarray(4 * speaker, 4 * speaker + 4)
  const ground = cell.width * cell.height
  if (crowds[3 * speaker + 2] === 1) crowds[3 * speaker]! *= ((right! - left!) * (top! - bottom!)) / ground
  crowds[3 * speaker]! += covered / ground
  crowds[3 * speaker + 2]!++
}

function add(
  found: Found,
  id: number,
  shape: number,
  left: number,
  bottom: number,
  right: number,
  top: number,
): number {
  const n = found.count++
  found.ids[n] = id
  found.boxes[4 * n] = left
  found.boxes[4 * n + 1] = bottom
  found.boxes[4 * n + 2] = right
  found.boxes[4 * n + 3] = top
  found.shapes[n] = shape
  return n
}

function afterShape(numbers: Int32Array, at: number): number {
  let next = at + 1
  for (let parts = numbers[at]!; parts > 0; parts--) next += 1 + numbers[next]! * 2
  return next
}

const meetsBlock = (blocks: Float64Array, at: number, { left, bottom, right, top }: Bounds) =>
  blocks[at + 1]! <= right && blocks[at + 2]! <= top && blocks[at + 3]! >= left && blocks[at + 4]! >= bottom

/** How much of a block's box lies within the bounds: about as many of its objects do. */
function shareOf(blocks: Float64Array, at: number, { left, bottom, right, top }: Bounds): number {
  const share = (from: number, to: number, first: number, last: number) =>
    to > from ? (Math.min(to, last) - Math.max(from, first)) / (to - from) : 1
  return (
    share(blocks[at + 1]!, blocks[at + 3]!, left, right) *
    share(blocks[at + 2]!, blocks[at + 4]!, bottom, top)
  )
}

export const meets = (a: Bounds, b: Bounds) =>
  a.left <= b.right && a.right >= b.left && a.bottom <= b.top && a.top >= b.bottom
