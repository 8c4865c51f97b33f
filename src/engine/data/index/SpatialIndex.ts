import type { Bounds } from '../../geometry/types'
import { type Keys, placeOfKey } from '../Keys'
import { crowdsCopy, type IndexHead } from './buildIndex'
import type { IndexBlocks } from './Companion'
import { CrowdsOfBlock, markedPlaces } from './crowds'
import { cellOf, finestLevel, levelOf, sideOf, widthOf } from './curveOrder'
import { FoundCrowds, markFor } from './FoundCrowds'

/** Objects that a view may show, column by column: as many objects of their own would take longer than to draw them. */
export interface Found {
  count: number
  ids: Float64Array
  /** Left, bottom, right and top of each. */
  boxes: Float64Array
  /** 0 point, 1 line, 2 region; −1: only the stored object can tell. */
  shapes: Int8Array
  /** What regions cover and stand for, where some were left out and the index knows. */
  crowds?: FoundCrowds
  /** Where its simplified shape begins, and in which numbers; undefined when the stored one is wanted. */
  starts: Uint32Array
  simple: (Int32Array | undefined)[]
  /** Cells of which each is shown by one object; 0: nothing was left out. */
  cell: { width: number; height: number }
  /** How many objects there are for each that is shown, on average. */
  share: number
  /** How far to the east and to the north in its cell each mark lies. */
  places: Float64Array
  /** Step of the grid that simplified shapes are counted in, and where it begins. */
  grid: { step: number; left: number; bottom: number }
}

/** Of which each is shown by one object: how wide they may be, and the width below which regions need no shape. */
interface Squares {
  least: number
  most: number
  grain: number
}

/** More objects than these are thinned out when they fall on each other. */
const shownAnyway = 20_000
/** Squares are as small as they may be while no more objects than these are shown. */
const shownAtBest = 6_000
/** Blocks that stay in memory: a map asks for much the same ones again with every move. */
const blocksKept = 384

/** Finds the objects of one dataset by place, also those changed since its blocks were made. */
export class SpatialIndex {
  readonly #head: IndexHead
  readonly #stored: IndexBlocks
  /** Blocks read last, the one unused for longest first. */
  readonly #recent = new Map<string, ArrayBuffer>()
  /** Objects changed since, with their present boxes; null: gone, or without a shape. The one who writes adds to it. */
  readonly #changed: ReadonlyMap<number, Bounds | null>

  /** Boxes that changed objects had, once so many were looked for; none of a greater id was here. */
  readonly #former = new Map<number, Bounds>()
  #lookedFor = 0
  #greatest = Infinity

  /** A better one is being made. */
  isProvisional = false

  constructor(stored: IndexBlocks, changed: ReadonlyMap<number, Bounds | null>) {
    this.#head = stored.head
    this.#stored = stored
    this.#changed = changed
  }

  /** The ids of all objects whose boxes meet these bounds. */
  all(bounds: Bounds): Float64Array {
    return this.find(bounds, 0, { least: 0, most: 0, grain: 0 }).ids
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
   * What a picture of these bounds needs. `pixel` chooses among the simplified shapes. Only the `wanted` objects count, when these
   * are given.
   */
  find(asked: Bounds, pixel: number, squares: Squares, wanted?: Keys): Found {
    const { blocks, area, copies, crowds } = this.#head
    // Whoever stands for a region at the edge may lie beyond it.
    const bounds = crowds ? widened(asked, squares.most) : asked
    const meeting: number[] = []
    let count = 0
    for (let at = 0; at < blocks.length; at += 6) {
      if (!meetsBlock(blocks, at, bounds)) continue
      meeting.push(at)
      count += blocks[at + 5]! * shareOf(blocks, at, bounds)
    }
    const thins = squares.most > 0 && Math.min(count, wanted?.length ?? count) > shownAnyway
    const cells = new Cells(area, thins ? this.#levelFor(meeting, bounds, squares) : finestLevel)
    const copy = copies.findIndex((made) => made <= pixel)
    const rounds = thins
      ? this.#rounds(meeting, bounds, cells, wanted)
      : [{ meeting, speakerOf: wanted && themselves(wanted) }]
    const most = rounds.reduce((sum, round) => sum + this.#countIn(round.meeting), this.#changed.size)
    const found: Found = {
      count: 0,
      ids: new Float64Array(most),
      boxes: new Float64Array(4 * most),
      shapes: new Int8Array(most),
      ...(squares.most > 0 && crowds && { crowds: new FoundCrowds(most) }),
      starts: new Uint32Array(most),
      simple: [],
      cell: thins ? cells.size : { width: 0, height: 0 },
      share: 1,
      places: markedPlaces[cells.level % 2]!,
      grid: { step: copy >= 0 ? copies[copy]! / 2 : 0, left: area.left, bottom: area.bottom },
    }
    const search = { bounds, copy, cells, grain: thins ? squares.grain : squares.grain / 2 }
    this.#stored.together(() => {
      for (const round of rounds) for (const at of round.meeting) this.#read(at / 6, found, search, round)
    })
    found.crowds?.finish()
    found.share = Math.max(1, Math.min(count, wanted?.length ?? count) / found.count)
    for (const [id, box] of this.#changed)
      if (box && meets(box, bounds) && (!wanted || placeOfKey(wanted, id) >= 0))
        add(found, id, -1, box.left, box.bottom, box.right, box.top)
    found.ids = found.ids.subarray(0, found.count)
    return found
  }

  #countIn(blocks: readonly number[]): number {
    return blocks.reduce((sum, at) => sum + this.#head.blocks[at + 5]!, 0)
  }

  /** The levels know nothing of what is wanted or has changed: where they don't hold, cells are counted out. */
  #rounds(meeting: number[], bounds: Bounds, cells: Cells, wanted: Keys | undefined): Round[] {
    const { blocks } = this.#head
    if (wanted) {
      const speakerOf = speakersAmong(cells, (id) => placeOfKey(wanted, id) >= 0)
      return [{ meeting, speakerOf, isCounted: true }]
    }
    const shown = meeting.filter((at) => blocks[at]! <= cells.level)
    const changed = new Map<number, Bounds>()
    for (const box of this.#formerBoxes())
      if (meets(box, bounds)) changed.set(cells.at(box), cells.around(box))
    if (changed.size === 0) return [{ meeting: shown }]
    const boxes = [...changed.values()]
    const among = speakersAmong(cells, () => true)
    const isChanged = (shape: number, box: Bounds) => cells.isSmall(shape, box) && changed.has(cells.at(box))
    return [
      { meeting: shown, speakerOf: (_, shape, box, next) => (isChanged(shape, box) ? -1 : next) },
      {
        meeting: meeting.filter((at) => boxes.some((box) => meetsBlock(blocks, at, box))),
        speakerOf: (id, shape, box, next) => (isChanged(shape, box) ? among(id, shape, box, next) : -1),
        isCounted: true,
      },
    ]
  }

  /** Where changed objects lay when the index was made. */
  #formerBoxes(): Iterable<Bounds> {
    const isNew = (id: number) => id <= this.#greatest && !this.#former.has(id)
    if (this.#changed.size === this.#lookedFor || ![...this.#changed.keys()].some(isNew))
      return this.#former.values()
    this.#lookedFor = this.#changed.size
    this.#greatest = Number.NEGATIVE_INFINITY
    const { blocks, points } = this.#head
    this.#stored.together(() => {
      for (let at = 0; at < blocks.length; at += 6) {
        const data = new Float64Array(this.#stored.block(-1, at / 6))
        const count = blocks[at + 5]!
        const [toRight, toTop] = points ? [count, 2 * count] : [3 * count, 4 * count]
        for (let i = 0; i < count; i++) {
          const id = data[i]!
          if (id > this.#greatest) this.#greatest = id
          if (!this.#changed.has(id)) continue
          const [left, bottom] = [data[count + i]!, data[2 * count + i]!]
          this.#former.set(id, { left, bottom, right: data[toRight + i]!, top: data[toTop + i]! })
        }
      }
    })
    return this.#former.values()
  }

  /** The finest level that doesn't show too many objects. */
  #levelFor(meeting: readonly number[], bounds: Bounds, { least, most }: Squares): number {
    const { blocks, area } = this.#head
    const side = sideOf(area)
    const shown = (level: number) =>
      meeting.reduce(
        (sum, at) => (blocks[at]! <= level ? sum + blocks[at + 5]! * shareOf(blocks, at, bounds) : sum),
        0,
      )
    const coarsest = levelOf(most, side)
    let level = levelOf(least, side)
    while (level > coarsest && shown(level) > shownAtBest) level--
    return level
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
    found: Found,
    { bounds, copy, cells, grain }: Search,
    { speakerOf, isCounted }: Round,
  ): void {
    const data = new Float64Array(this.#block(-1, number))
    const { points, blocks } = this.#head
    const count = blocks[6 * number + 5]!
    const [toRight, toTop] = points ? [count, 2 * count] : [3 * count, 4 * count]
    const { crowds } = found
    // Whoever is counted tells of itself alone.
    const depth = isCounted ? Infinity : cells.level - blocks[6 * number]!
    const told = crowds && new CrowdsOfBlock(this.#block(crowdsCopy, number), count, depth, cells.width)
    const hasShapes = copy >= 0 && !(told && areSmall(data, count, grain))
    const numbers = hasShapes ? new Int32Array(this.#block(copy, number)) : undefined
    const changed = this.#changed.size > 0 ? this.#changed : undefined
    for (let i = 0, at = 0; i < count; i++) {
      const start = at
      if (numbers) at = afterShape(numbers, at)
      told?.read(i)
      const id = data[i]!
      const left = data[count + i]!
      const bottom = data[2 * count + i]!
      const right = data[toRight + i]!
      const top = data[toTop + i]!
      const outside = left > bounds.right || right < bounds.left || bottom > bounds.top || top < bounds.bottom
      if (outside || changed?.has(id)) continue
      const shape = points ? 0 : data[5 * count + i]!
      if (speakerOf) {
        const box = { left, bottom, right, top }
        const speaker = speakerOf(id, shape, box, found.count)
        if (speaker < 0) continue
        if (isCounted && told && cells.isSmall(shape, box)) {
          crowds!.count(speaker, cells.markOf(box), told.width)
          if (speaker === found.count) add(found, id, shape, left, bottom, right, top)
          continue
        }
        if (speaker < found.count) continue
      }
      const n = add(found, id, shape, left, bottom, right, top)
      if (told) crowds!.take(n, told)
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

/** Who stands for an object: `next` where that is the object itself, which is found then, −1 where it isn't wanted. */
type SpeakerOf = (id: number, shape: number, box: Bounds, next: number) => number

/** Blocks that are read, all their objects or those that somebody speaks for. */
interface Round {
  meeting: number[]
  speakerOf?: SpeakerOf | undefined
  /** Whether regions are counted one by one, whatever the index tells of their cells. */
  isCounted?: boolean
}

interface Search {
  bounds: Bounds
  copy: number
  cells: Cells
  grain: number
}

/** The cells of a level, in which small objects are counted. */
class Cells {
  readonly level: number
  readonly size: { width: number; height: number }
  /** Of a square as large as a cell. */
  readonly width: number
  readonly #area: Bounds

  constructor(area: Bounds, level: number) {
    this.level = level
    this.#area = area
    this.size = cellOf(level, sideOf(area))
    this.width = Math.sqrt(this.size.width * this.size.height)
  }

  /** Whether an object may be left out where another one of its cell is shown. */
  isSmall(shape: number, box: Bounds): boolean {
    return widthOf(shape, box) < this.width
  }

  at(box: Bounds): number {
    return Math.floor(this.#north(box)) * 2 ** 26 + Math.floor(this.#east(box))
  }

  markOf(box: Bounds): number {
    return markFor(this.level, this.#east(box) % 1, this.#north(box) % 1)
  }

  around(box: Bounds): Bounds {
    const { width, height } = this.size
    const left = this.#area.left + Math.floor(this.#east(box)) * width
    const bottom = this.#area.bottom + Math.floor(this.#north(box)) * height
    return { left, bottom, right: left + width, top: bottom + height }
  }

  #east = ({ left, right }: Bounds) => ((left + right) / 2 - this.#area.left) / this.size.width
  #north = ({ bottom, top }: Bounds) => ((bottom + top) / 2 - this.#area.bottom) / this.size.height
}

const themselves =
  (wanted: Keys): SpeakerOf =>
  (id, _shape, _box, next) =>
    placeOfKey(wanted, id) < 0 ? -1 : next

/** The first in each cell stands for the others. */
function speakersAmong(cells: Cells, isWanted: (id: number) => boolean): SpeakerOf {
  const speakers = new Map<number, number>()
  return (id, shape, box, next) => {
    if (!isWanted(id)) return -1
    if (!cells.isSmall(shape, box)) return next
    const place = cells.at(box)
    const speaker = speakers.get(place)
    if (speaker === undefined) speakers.set(place, next)
    return speaker ?? next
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

const widened = ({ left, bottom, right, top }: Bounds, by: number): Bounds => ({
  left: left - by,
  bottom: bottom - by,
  right: right + by,
  top: top + by,
})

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
