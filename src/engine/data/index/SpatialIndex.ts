import type { Bounds } from '../../geometry/types'
import { type Keys, placeOfKey } from '../Keys'
import type { IndexHead } from './buildIndex'
import type { IndexBlocks } from './Companion'
import { finestLevel, sideOf } from './curveOrder'

/** An object that a view may show. */
export interface Hit {
  id: number
  left: number
  bottom: number
  right: number
  top: number
  /** 0 point, 1 line, 2 region. */
  shape: number
  /** Where its simplified shape begins; undefined when the stored one is wanted. */
  simple?: { numbers: Int32Array; at: number }
}

export interface Found {
  hits: Hit[]
  /** Width of the squares of which each is shown by one object; 0: nothing was left out. */
  cell: number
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

  constructor(stored: IndexBlocks, changed: ReadonlyMap<number, Bounds | null>) {
    this.#head = stored.head
    this.#stored = stored
    this.#changed = changed
  }

  /** All objects whose boxes meet these bounds. */
  all(bounds: Bounds): Hit[] {
    return this.find(bounds, 0, 0).hits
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
   * What a picture of these bounds needs. `pixel` chooses among the simplified shapes, `cell` is the width of a
   * square that one object may stand for. Only the `wanted` objects count, when these are given.
   */
  find(bounds: Bounds, pixel: number, cell: number, wanted?: Keys): Found {
    const { blocks, area, copies } = this.#head
    const side = sideOf(area)
    const meeting: number[] = []
    let count = 0
    for (let at = 0; at < blocks.length; at += 6) {
      if (!meetsBlock(blocks, at, bounds)) continue
      meeting.push(at)
      count += blocks[at + 5]!
    }
    const thins = cell > 0 && Math.min(count, wanted?.length ?? count) > shownAnyway
    const level = thins ? Math.min(finestLevel, Math.max(0, Math.floor(Math.log2(side / cell)))) : finestLevel
    const width = thins ? side / 2 ** level : 0
    const copy = copies.findIndex((made) => made <= pixel)
    const hits: Hit[] = []
    // The levels know nothing of what is wanted: then the squares are counted out here.
    const taken = wanted && thins ? new Set<number>() : undefined
    const isNeeded = (hit: Hit) => {
      if (wanted && placeOfKey(wanted, hit.id) < 0) return false
      if (!taken || Math.max(hit.right - hit.left, hit.top - hit.bottom) >= width) return true
      const column = Math.floor(((hit.left + hit.right) / 2 - area.left) / width)
      const square = Math.floor(((hit.bottom + hit.top) / 2 - area.bottom) / width) * 2 ** 26 + column
      if (taken.has(square)) return false
      taken.add(square)
      return true
    }
    for (const at of meeting)
      if (wanted || blocks[at]! <= level) this.#read(at / 6, copy, bounds, hits, wanted && isNeeded)
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds) && (!wanted || placeOfKey(wanted, id) >= 0))
        hits.push({ id, ...box, shape: -1 })
    const step = copy >= 0 ? copies[copy]! / 2 : 0
    return { hits, cell: width, grid: { step, left: area.left, bottom: area.bottom } }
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
    hits: Hit[],
    isNeeded: ((hit: Hit) => boolean) | undefined,
  ): void {
    const data = new Float64Array(this.#block(-1, number))
    const { points } = this.#head
    const count = data.length / (points ? 3 : 6)
    const numbers = copy < 0 ? undefined : new Int32Array(this.#block(copy, number))
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    for (let i = 0, at = 0; i < count; i++) {
      const start = at
      if (numbers) at = afterShape(numbers, at)
      const [left, bottom] = [data[count + i]!, data[2 * count + i]!]
      const [right, top] = points ? [left, bottom] : [data[3 * count + i]!, data[4 * count + i]!]
      const outside = left > bounds.right || right < bounds.left || bottom > bounds.top || top < bounds.bottom
      if (outside || changed?.has(data[i]!)) continue
      const shape = points ? 0 : data[5 * count + i]!
      const simple = numbers && { numbers, at: start }
      const hit = { id: data[i]!, left, bottom, right, top, shape, simple }
      if (!isNeeded || isNeeded(hit)) hits.push(hit)
    }
  }
}

function afterShape(numbers: Int32Array, at: number): number {
  let next = at + 1
  for (let parts = numbers[at]!; parts > 0; parts--) next += 1 + numbers[next]! * 2
  return next
}

const meetsBlock = (blocks: Float64Array, at: number, { left, bottom, right, top }: Bounds) =>
  blocks[at + 1]! <= right && blocks[at + 2]! <= top && blocks[at + 3]! >= left && blocks[at + 4]! >= bottom

export const meets = (a: Bounds, b: Bounds) =>
  a.left <= b.right && a.right >= b.left && a.bottom <= b.top && a.top >= b.bottom
