import type { Bounds } from '../../geometry/types'
import { DataError } from '../DataError'
import { decodeGeometry, encodeGeometry, storedBounds } from '../geopackage/geometryBlob'
import { isForeign, kindOf } from '../geopackage/wellKnown'
import { quoteName } from '../quoteName'
import type { Database } from '../storage/Database'
import type { Table } from '../Table'
import { gatherCrowds } from './crowds'
import { byLevel, curveThrough, levelOf, sideOf, thinnedLevels, widthOf } from './curveOrder'
import { regionArea } from './regionArea'
import { SimpleShapes } from './SimpleShapes'

/** Most objects of one block. */
const blockSize = 1024
/** One more whenever indexes are made in another way: those on the device are then made anew. */
export const indexForm = 2
/** Milliseconds of work between two moments in which the worker can answer others. */
const workAtOnce = 30
const rowsAtOnce = 5000
/** A screen full of so many positions needs no simplified copy. */
const positionsDrawn = 60_000
/** The coarsest copy is made for a dataset that is as wide as so many pixels; each further one for four times. */
const coarsest = 1024

/** What stands before the blocks: where they lie, and which copies there are. */
export interface IndexHead {
  /** Missing in the first. */
  form?: number
  area: Bounds
  /** Positions alone; other objects have a box and a kind of shape. */
  points: boolean
  /** Whether small regions tell how many others they stand for; missing in older ones, which all versions can read. */
  crowds?: boolean
  /** For each simplified copy the pixel it was made for, the finest last. */
  copies: number[]
  /** For each block: its level, left, bottom, right, top, number of objects. */
  blocks: Float64Array
}

/** The copy that holds the crowds of regions: the last that there is room for. */
export const crowdsCopy = 14

/** Takes the block of this number and copy; copy −1 is the index itself. */
export type KeepBlock = (copy: number, number: number, data: Float64Array | Int32Array | Uint8Array) => void

/**
 * Sorts a dataset into blocks: for points [ids, x, y], for others [ids, left, bottom, right, top, shape], each
 * column after the other. `isStopped` is asked now and then.
 */
export async function buildIndex(
  db: Database,
  table: Table,
  keep: KeepBlock,
  isStopped: () => boolean,
): Promise<IndexHead> {
  const points = table.shape === 'POINT' && !table.hasText
  const columns = points ? 3 : 6
  const gathered = new Columns(points ? columns : columns + 1)
  let bytes = 0
  let rested = performance.now()
  const rest = async () => {
    if (performance.now() - rested < workAtOnce) return
    await new Promise((resolve) => setTimeout(resolve))
    if (isStopped()) throw new DataError('Stopped', 'The file was closed')
    rested = performance.now()
  }
  const scan = async (take: (id: number, blob: Uint8Array) => void) => {
    const [key, shape] = [quoteName(table.key), quoteName(table.geometry!)]
    const sql = `SELECT ${key}, ${shape} FROM ${quoteName(table.name)} WHERE ${key} > ? ORDER BY ${key} LIMIT ${rowsAtOnce}`
    for (let last = Number.NEGATIVE_INFINITY, rows = rowsAtOnce; rows === rowsAtOnce; ) {
      rows = 0
      db.each(sql, [last === Number.NEGATIVE_INFINITY ? -(2n ** 63n) : last], (row) => {
        rows++
        last = row.number(0)
        const blob = row.bytes(1)
        if (blob.length > 0) take(last, blob)
      })
      await rest()
    }
  }

  await scan((id, blob) => {
    const bounds = storedBounds(blob)
    if (!bounds || !Number.isFinite(bounds.left + bounds.bottom + bounds.right + bounds.top)) return
    bytes += blob.length
    if (points) {
      gathered.add(id, bounds.left, bounds.bottom)
      return
    }
    const known = plain(blob)
    // 0 point, 1 line, 2 region.
    const shape = (kindOf(known).code + 2) % 3
    const ground = shape === 2 ? regionArea(known) : 0
    gathered.add(id, bounds.left, bounds.bottom, bounds.right, bounds.top, shape, ground)
  })
  const [ids, lefts, bottoms, rights = lefts, tops = bottoms] = gathered.finish() as [
    Float64Array,
    Float64Array,
    Float64Array,
    ...Float64Array[],
  ]
  const count = ids.length
  const area =
    count > 0
      ? { left: least(lefts), bottom: least(bottoms), right: greatest(rights), top: greatest(tops) }
      : { left: 0, bottom: 0, right: 0, top: 0 }
  const side = sideOf(area)

  const middles = (a: Float64Array, b: Float64Array) =>
    points ? a : a.map((value, i) => (value + b[i]!) / 2)
  const [shapes, grounds] = gathered.columns.slice(5)
  const widths = shapes?.map((shape, i) =>
    widthOf(shape, { left: lefts[i]!, bottom: bottoms[i]!, right: rights[i]!, top: tops[i]! }),
  )
  await rest()
  const curve = curveThrough(middles(lefts, rights), middles(bottoms, tops), area)
  await rest()
  const widest = widths && Uint8Array.from(widths, (width) => levelOf(width, side))
  const levels = thinnedLevels(curve, widest, shapes)
  await rest()
  const crowds = shapes?.includes(2)
    ? await gatherCrowds(curve, { shapes, grounds: grounds!, widest: widest! }, levels, side, rest)
    : undefined
  const order = byLevel(curve, levels)

  // A block holds objects of one level alone: whoever wants that level gets nothing of the next.
  const starts: number[] = []
  for (let at = 0; at < count; at++)
    if (at === 0 || at - starts.at(-1)! === blockSize || levels[order[at]!] !== levels[order[at - 1]!])
      starts.push(at)
  const placesOf = (number: number) => order.subarray(starts[number], starts[number + 1])

  const blocks = new Float64Array(starts.length * 6)
  for (let number = 0; number < starts.length; number++) {
    await rest()
    const places = placesOf(number)
    const data = new Float64Array(places.length * columns)
    gathered.columns.slice(0, columns).forEach((column, index) => {
      for (let i = 0; i < places.length; i++) data[index * places.length + i] = column[places[i]!]!
    })
    keep(-1, number, data)
    if (crowds) keep(crowdsCopy, number, crowds.of(places))
    const box = (index: number) => data.subarray(index * places.length, (index + 1) * places.length)
    const last = points ? [1, 2] : [3, 4]
    blocks.set(
      [
        levels[places[0]!]!,
        least(box(1)),
        least(box(2)),
        greatest(box(last[0]!)),
        greatest(box(last[1]!)),
        places.length,
      ],
      number * 6,
    )
  }

  const copies: number[] = []
  for (let positions = bytes / 16; !points && positions > positionsDrawn; positions /= 16) {
    const pixel = side / (coarsest * 4 ** copies.length)
    const simple = new SimpleShapes(pixel / 2, area.left, area.bottom, !table.hasStyle)
    const ends = new Uint32Array(count)
    let place = 0
    await scan((id, blob) => {
      // Objects may have come and gone since the first reading; the index knows them as changed.
      while (place < count && ids[place]! < id) ends[place++] = simple.length
      if (ids[place] !== id) return
      if (widths![place]! >= pixel) simple.add(plain(blob))
      ends[place++] = simple.length
    })
    ends.fill(simple.length, place)
    for (let number = 0; number < starts.length; number++) {
      await rest()
      keep(copies.length, number, gather(simple, ends, placesOf(number)))
    }
    copies.push(pixel)
  }
  return { form: indexForm, area, points, crowds: crowds !== undefined, copies, blocks }
}

/** The shapes of a block's objects, one after another; one too small for a shape has zero parts. */
function gather(shapes: SimpleShapes, ends: Uint32Array, places: Uint32Array): Int32Array {
  const range = (place: number) => [place > 0 ? ends[place - 1]! : 0, ends[place]!] as const
  let length = 0
  for (const place of places) {
    const [start, end] = range(place)
    length += Math.max(1, end - start)
  }
  const data = new Int32Array(length)
  let at = 0
  for (const place of places) {
    const [start, end] = range(place)
    data.set(shapes.part(start, end), at)
    at += Math.max(1, end - start)
  }
  return data
}

/** A curve or collection of another program in the shape that stands for it from far. */
const plain = (blob: Uint8Array) => (isForeign(blob) ? encodeGeometry(decodeGeometry(blob)!, 0) : blob)

class Columns {
  columns: Float64Array[]
  #length = 0

  constructor(count: number) {
    this.columns = Array.from({ length: count }, () => new Float64Array(4096))
  }

  add(...values: number[]): void {
    if (this.#length === this.columns[0]!.length)
      this.columns = this.columns.map((column) => {
        const larger = new Float64Array(column.length * 2)
        larger.set(column)
        return larger
      })
    for (let i = 0; i < values.length; i++) this.columns[i]![this.#length] = values[i]!
    this.#length++
  }

  finish(): Float64Array[] {
    this.columns = this.columns.map((column) => column.subarray(0, this.#length))
    return this.columns
  }
}

function least(values: Float64Array): number {
  let found = Number.POSITIVE_INFINITY
  for (const value of values) if (value < found) found = value
  return found
}

function greatest(values: Float64Array): number {
  let found = Number.NEGATIVE_INFINITY
  for (const value of values) if (value > found) found = value
  return found
}
