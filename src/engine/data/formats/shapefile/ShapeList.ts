import { DatasetType } from '../../../codes/DatasetType'
import type { Bounds, Position } from '../../../geometry/types'
import { DataError } from '../../DataError'
import type { CachedFile } from '../CachedFile'
import { nestRings } from './nestRings'
import { type Positions, ShapePacker } from './ShapePacker'

const families = { point: 1, line: 3, region: 5, points: 8 } as const

/** What each family of shapes becomes. */
const kinds: Record<number, 1 | 3 | 5> = {
  [families.point]: DatasetType.POINT,
  [families.line]: DatasetType.LINE,
  [families.region]: DatasetType.REGION,
  [families.points]: DatasetType.POINT,
}
const bodies = 31
const headSize = 100
/** Whatever is less stands for no measure. */
const leastMeasure = -1e38

/** Where the only position of a point begins and ends. */
const single = [0, 1]

const damaged = () => new DataError('Damaged', 'The shapes (.shp) are damaged')

/**
 * The shapes of a shapefile (".shp") in the form that a data file keeps. Positions go over as bytes, without becoming
 * objects on the way.
 */
export class ShapeList {
  readonly kind: 1 | 3 | 5
  readonly isMultiPoint: boolean
  readonly hasHeights: boolean
  /** Whether the shapes that were read so far have measures. */
  readonly measured = new Set<boolean>()
  readonly #isPlain: boolean
  readonly #file: CachedFile
  /** Where the records begin. */
  readonly #places: ArrayLike<number>
  readonly #packer = new ShapePacker()
  readonly #head = new DataView(new ArrayBuffer(52))
  #xy = new Float64Array(256)
  #heights = new Float64Array(128)
  #measures = new Float64Array(128)

  /** The index (".shx") may be missing: it only saves looking for the places. */
  constructor(file: CachedFile, index?: CachedFile) {
    const head = new DataView(new ArrayBuffer(headSize))
    if (file.read(bytesOf(head), 0) < headSize || head.getInt32(0) !== 9994)
      throw new DataError('WrongKind', 'This is no shapefile')
    const type = head.getInt32(32, true)
    if (type === bodies) throw new DataError('Untaken', 'These shapes are bodies', { code: 'bodies' })
    const kind = kinds[type % 10]
    if (!kind || type > 30) throw new DataError('WrongKind', `Shapes of type ${type} can't be read`)
    this.kind = kind
    this.isMultiPoint = type % 10 === families.points
    // Types from 10 on have heights and perhaps measures, from 20 on measures alone.
    this.hasHeights = type > 10 && type < 20
    this.#isPlain = type < 10
    this.#file = file
    this.#places = (index && placesIn(index, file.size)) ?? placesOf(file)
  }

  get count(): number {
    return this.#places.length
  }

  /** How far the shapes reach that were read so far. */
  get reach(): Bounds | null {
    return this.#packer.reach
  }

  /**
   * A shape as a data file keeps it; null for an object without one, undefined for one with a position that is no number.
   * The bytes are good until the next call.
   */
  read(number: number, srsId: number): Uint8Array | null | undefined {
    const start = this.#places[number]! + 8
    const head = this.#head
    this.#file.read(bytesOf(head), start - 8)
    const end = start + head.getInt32(4) * 2
    const type = head.getInt32(8, true)
    if (type === 0) return null
    const family = type % 10
    if (family === families.point) {
      const positions = this.#positions(start + 4, 1, end, single)
      return positions?.count === 0 ? null : positions && this.#packer.point(positions, srsId)
    }
    if (family === families.points) {
      const count = head.getInt32(44, true)
      const positions = this.#positions(start + 40, count, end, [0, count])
      return positions && this.#packer.points(positions, srsId)
    }
    const [parts, count] = [head.getInt32(44, true), head.getInt32(48, true)]
    if (parts === 0) return null
    const starts = this.#starts(start + 44, parts, count)
    const positions = this.#positions(start + 44 + parts * 4, count, end, starts)
    if (!positions) return undefined
    if (family === families.line) return this.#packer.lines(positions, srsId)
    if (family !== families.region) throw damaged()
    return this.#packer.areas(positions, parts === 1 ? [[0]] : nestRings(positions.xy, starts), srsId)
  }

  #starts(at: number, parts: number, count: number): ArrayLike<number> {
    if (parts === 1) return [0, count]
    if (!(parts > 0 && parts <= count && at + parts * 4 <= this.#file.size)) throw damaged()
    const starts = new Int32Array(parts + 1)
    this.#file.read(new Uint8Array(starts.buffer, 0, parts * 4), at)
    starts[parts] = count
    if (starts.some((start, part) => (part === 0 ? start !== 0 : start <= starts[part - 1]!))) throw damaged()
    return starts
  }

  /**
   * The positions of a shape that ends at `end`, unless one is no number. Their heights follow them, then their measures.
   */
  #positions(at: number, count: number, end: number, starts: ArrayLike<number>): Positions | undefined {
    if (!(count > 0 && at + count * 16 <= this.#file.size)) throw damaged()
    if (this.#xy.length < count * 2) {
      this.#xy = new Float64Array(count * 4)
      this.#heights = new Float64Array(count * 2)
      this.#measures = new Float64Array(count * 2)
    }
    this.#file.read(new Uint8Array(this.#xy.buffer, 0, count * 16), at)
    // So some programs write a point that is nowhere. With a place in the other direction it is a broken one.
    if (starts === single && Number.isNaN(this.#xy[0]) && !this.#xy[1])
      return { count: 0, xy: this.#xy, starts }
    if (!areNumbers(this.#xy, count * 2)) return undefined
    const positions: Positions = { count, xy: this.#xy, starts }
    if (this.#isPlain) return positions
    let next = at + count * 16
    const read = (numbers: Float64Array) => {
      // Unless a single point has them, their least and their greatest value stand before them.
      const from = next + (starts === single ? 0 : 16)
      next = from + count * 8
      this.#file.read(new Uint8Array(numbers.buffer, 0, count * 8), from)
      return numbers
    }
    if (this.hasHeights) positions.heights = read(this.#heights)
    if (positions.heights && !areNumbers(positions.heights, count))
      for (let i = 0; i < count; i++) if (!Number.isFinite(positions.heights[i])) positions.heights[i] = 0
    const room = count * 8 + (starts === single ? 0 : 16)
    const measures = next + room <= Math.min(end, this.#file.size) ? read(this.#measures) : undefined
    let known = 0
    for (let i = 0; measures && i < count; i++)
      if (measures[i]! > leastMeasure) known++
      else measures[i] = Number.NaN
    this.measured.add(known > 0)
    return known > 0 ? { ...positions, measures } : positions
  }
}

/** The middle of the area that a shapefile says its shapes lie in. */
export function middleOf(file: CachedFile): Position {
  const reach = new DataView(new ArrayBuffer(32))
  file.read(bytesOf(reach), 36)
  const [left, bottom, right, top] = [0, 8, 16, 24].map((at) => reach.getFloat64(at, true))
  return [(left + right) / 2, (bottom + top) / 2]
}

function areNumbers(numbers: Float64Array, count: number): boolean {
  let sum = 0
  for (let i = 0; i < count; i++) sum += numbers[i]! - numbers[i]!
  // A number less itself is nothing, unless it is none or has no end.
  return sum === 0
}

const bytesOf = (view: DataView) => new Uint8Array(view.buffer)

/** Undefined for an index that doesn't belong to these shapes. */
function placesIn(index: CachedFile, size: number): Float64Array | undefined {
  const count = Math.floor((index.size - headSize) / 8)
  if (count < 0) return undefined
  const entries = new DataView(new ArrayBuffer(count * 8))
  index.read(bytesOf(entries), headSize)
  const places = Float64Array.from({ length: count }, (_, i) => entries.getInt32(i * 8) * 2)
  return places.every((place) => place >= headSize && place < size) ? places : undefined
}

function placesOf(file: CachedFile): number[] {
  const places: number[] = []
  const head = new DataView(new ArrayBuffer(8))
  for (let at = headSize; at + 8 < file.size; at += 8 + head.getInt32(4) * 2) {
    file.read(bytesOf(head), at)
    if (head.getInt32(4) < 2) throw damaged()
    places.push(at)
  }
  return places
}
