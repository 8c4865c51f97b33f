import type { Bounds } from '../../geometry/types'
import { type Keys, placeOfKey } from '../Keys'
import type { IndexHead } from './buildIndex'
import type { IndexBlocks } from './Companion'
import { cellOf, finestLevel, levelOf, sideOf, widthOf } from './curveOrder'

/** Objects that a view may show, column by column: as many objects of their own would take longer than to draw them. */
export interface Found {
  count: number
  ids: Float64Array
  /** Left, bottom, right and top of each. */
  boxes: Float64Array
  /** 0 point, 1 line, 2 region; −1: only the stored object can tell. */
  shapes: Int8Array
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

  /** The ids of all objects whose boxes meet these bounds. */
  all(bounds: Bounds): Float64Array {
    return this.find(bounds, 0, 0).ids
  }

  /** Hands over the box of every object that meets these bounds, in no order and without keeping anything of it. */
  each(bounds: Bounds, take: (id: number, left: number, bottom: number, right: number, top: number) => void) {
    const { blocks } = this.#head
    this.#stored.together(() => {
      for (let at = 0; at < blocks.length; at += 6)
        if (meetsBlock(blocks, at, bounds)) this.#eachOf(this.#stored.block(-1, at / 6), bounds, take)
    })
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds)) take(id, box.left, box.bottom, box.right, box.top)
  }

  #eachOf(block: ArrayBuffer, bounds: Bounds, take: Parameters<SpatialIndex['each']>[1]): void {
    const data = new Float64Array(block)
    const { points } = this.#head
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    const count = data.length / (points ? 3 : 6)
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
   * stand for. Only the `wanted` objects count, when these are given.
   */
  find(bounds: Bounds, pixel: number, width: number, wanted?: Keys): Found {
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
    const level = thins ? levelOf(width, side) : finestLevel
    const cell = thins ? cellOf(level, side) : { width: 0, height: 0 }
    const copy = copies.findIndex((made) => made <= pixel)
    const isNeeded = wanted && neededAmong(wanted, area, thins ? level : undefined)
    if (!wanted) meeting = meeting.filter((at) => blocks[at]! <= level)
    const most = meeting.reduce((sum, at) => sum + blocks[at + 5]!, this.#changed.size)
    const found: Found = {
      count: 0,
      ids: new Float64Array(most),
      boxes: new Float64Array(4 * most),
      shapes: new Int8Array(most),
      starts: new Uint32Array(most),
      simple: [],
      cell,
      grid: { step: copy >= 0 ? copies[copy]! / 2 : 0, left: area.left, bottom: area.bottom },
    }
    this.#stored.together(() => {
      for (const at of meeting) this.#read(at / 6, copy, bounds, found, isNeeded)
    })
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds) && (!wanted || placeOfKey(wanted, id) >= 0))
        add(found, id, -1, box.left, box.bottom, box.right, box.top)
    found.ids = found.ids.subarray(0, found.count)
    return found
  }

  #block(copy: number, number: number): ArrayBuffer {
    const name = `${copy}/${number}`
    const data = this.#recent.get(name) ?? this.#stored.block(copy, number)
    this.#recent.delete(name)
    this.#recent.set(name, data)
    if (this.#recent.size > blocksKept) this.#recent.delete(this.#recent.keys().next().value!)
    return data
  }

  #read(number: number, copy: number, bounds: Bounds, found: Found, isNeeded: IsNeeded | undefined): void {
    const data = new Float64Array(this.#block(-1, number))
    const { points } = this.#head
    const count = data.length / (points ? 3 : 6)
    const [toRight, toTop] = points ? [count, 2 * count] : [3 * count, 4 * count]
    const numbers = copy < 0 ? undefined : new Int32Array(this.#block(copy, number))
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    for (let i = 0, at = 0; i < count; i++) {
      const start = at
      if (numbers) at = afterShape(numbers, at)
      const id = data[i]!
      const [left, bottom] = [data[count + i]!, data[2 * count + i]!]
      const [right, top] = [data[toRight + i]!, data[toTop + i]!]
      const outside = left > bounds.right || right < bounds.left || bottom > bounds.top || top < bounds.bottom
      if (outside || changed?.has(id)) continue
      const shape = points ? 0 : data[5 * count + i]!
      if (isNeeded && !isNeeded(id, shape, { left, bottom, right, top })) continue
      const n = add(found, id, shape, left, bottom, right, top)
      if (!numbers) continue
      found.starts[n] = start
      found.simple[n] = numbers
    }
  }
}

type IsNeeded = (id: number, shape: number, box: Bounds) => boolean

/** The levels know nothing of what is wanted: so the cells of one are counted out, the first in each stands for the others. */
function neededAmong(wanted: Keys, area: Bounds, level?: number): IsNeeded {
  if (level === undefined) return (id) => placeOfKey(wanted, id) >= 0
  const side = sideOf(area)
  const cell = cellOf(level, side)
  const taken = new Set<number>()
  return (id, shape, box) => {
    if (placeOfKey(wanted, id) < 0) return false
    if (levelOf(widthOf(shape, box), side) <= level) return true
    const column = Math.floor(((box.left + box.right) / 2 - area.left) / cell.width)
    const row = Math.floor(((box.bottom + box.top) / 2 - area.bottom) / cell.height)
    const place = row * 2 ** 26 + column
    if (taken.has(place)) return false
    taken.add(place)
    return true
  }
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
