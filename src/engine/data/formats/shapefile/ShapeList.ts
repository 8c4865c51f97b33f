import { DatasetType } from '../../../codes/DatasetType'
import type { Bounds, Position } from '../../../geometry/types'
import { DataError } from '../../DataError'
import type { CachedFile } from '../CachedFile'
import { nestRings } from './nestRings'
import { type Positions, ShapePacker } from './ShapePacker'

const families = { point: 1, line: 3, region: 5, points: 8 } as const

/** What each family of shapes becomes, and what a GeoPackage calls it. */
const kinds: Record<number, { kind: 1 | 3 | 5; name: string }> = {
  [families.point]: { kind: DatasetType.POINT, name: 'POINT' },
  [families.line]: { kind: DatasetType.LINE, name: 'MULTILINESTRING' },
  [families.region]: { kind: DatasetType.REGION, name: 'MULTIPOLYGON' },
  [families.points]: { kind: DatasetType.POINT, name: 'MULTIPOINT' },
}
const headSize = 100

const damaged = () => new DataError('Damaged', 'The shapes (.shp) are damaged')

/**
 * The shapes of a shapefile (".shp") in the form that a data file keeps. Positions go over as bytes, without becoming
 * objects on the way.
 */
export class ShapeList {
  readonly kind: 1 | 3 | 5
  readonly name: string
  readonly hasHeights: boolean
  readonly #file: CachedFile
  /** Where the records begin. */
  readonly #places: ArrayLike<number>
  readonly #packer = new ShapePacker()
  readonly #head = new DataView(new ArrayBuffer(44))
  #xy = new Float64Array(256)
  #heights = new Float64Array(128)

  /** The index (".shx") may be missing: it only saves looking for the places. */
  constructor(file: CachedFile, index?: CachedFile) {
    const head = new DataView(new ArrayBuffer(headSize))
    if (file.read(bytesOf(head), 0) < headSize || head.getInt32(0) !== 9994)
      throw new DataError('WrongKind', 'This is no shapefile')
    const type = head.getInt32(32, true)
    const found = kinds[type % 10]
    if (!found || type > 30) throw new DataError('WrongKind', `Shapes of type ${type} can't be read`)
    this.kind = found.kind
    this.name = found.name
    // Types from 10 on have heights, from 20 on measures alone.
    this.hasHeights = type > 10 && type < 20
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

  /** A shape as a data file keeps it; null for an object without one. The bytes are good until the next call. */
  read(number: number, srsId: number): Uint8Array | null {
    const start = this.#places[number]! + 8
    const head = this.#head
    this.#file.read(bytesOf(head), start)
    const type = head.getInt32(0, true)
    if (type === 0) return null
    const family = type % 10
    if (family === families.point) {
      const positions = this.#positions(start + 4, 1, 16, [0, 1])
      return Number.isNaN(positions.xy[0]) ? null : this.#packer.point(positions, srsId)
    }
    if (family === families.points) {
      const count = head.getInt32(36, true)
      return this.#packer.points(this.#positions(start + 40, count, 32, [0, count]), srsId)
    }
    const [parts, count] = [head.getInt32(36, true), head.getInt32(40, true)]
    if (parts === 0) return null
    const starts = this.#starts(start + 44, parts, count)
    const positions = this.#positions(start + 44 + parts * 4, count, 32, starts)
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

  /** Heights follow the positions: right after a single point, else after their least and greatest value. */
  #positions(at: number, count: number, gap: 16 | 32, starts: ArrayLike<number>): Positions {
    if (!(count > 0 && at + count * 16 <= this.#file.size)) throw damaged()
    if (this.#xy.length < count * 2) {
      this.#xy = new Float64Array(count * 4)
      this.#heights = new Float64Array(count * 2)
    }
    this.#file.read(new Uint8Array(this.#xy.buffer, 0, count * 16), at)
    const positions = { count, xy: this.#xy, starts }
    if (!this.hasHeights) return positions
    this.#file.read(new Uint8Array(this.#heights.buffer, 0, count * 8), at + count * 16 + gap - 16)
    return { ...positions, heights: this.#heights }
  }
}

/** The middle of the area that a shapefile says its shapes lie in. */
export function middleOf(file: CachedFile): Position {
  const reach = new DataView(new ArrayBuffer(32))
  file.read(bytesOf(reach), 36)
  const [left, bottom, right, top] = [0, 8, 16, 24].map((at) => reach.getFloat64(at, true))
  return [(left + right) / 2, (bottom + top) / 2]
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
