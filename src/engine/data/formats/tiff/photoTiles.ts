/**
 * Photos from the air come as JPEG in tiles. A data file keeps such tiles as they are, so that nothing is unpacked and packed
 * again: that would take minutes, ten times the room, and make nothing better.
 */
import { DataError } from '../../DataError'
import { type ByteStore, CachedFile } from '../CachedFile'
import { numbersOf, readDirectories } from './directories'
import { packingOf, ycc } from './packings'
import { piecesOf } from './pieces'
import { tags } from './tags'
import { wholeJpeg } from './wholeJpeg'

export interface PhotoTiles {
  /** Cells to a side. */
  side: number
  /** Bytes of all of them. */
  size: number
  /** Each tile as a file of its own; undefined where none was ever written. */
  at(column: number, row: number): Uint8Array<ArrayBuffer> | undefined
}

const jpeg = 7
/** Larger ones would be slow to draw, smaller ones to find. */
const [leastSide, mostSide] = [128, 512]
/** How colours are told, by how many values a pixel has. */
const colours: Record<number, number[]> = { 1: [1], 3: [2, ycc] }

/** Undefined for a picture that comes in any other way. */
export function photoTiles(store: ByteStore): PhotoTiles | undefined {
  const file = new CachedFile(store)
  const { isLittle, list: [picture] = [] } = readDirectories(file) ?? { isLittle: true }
  if (!picture || packingOf(picture, isLittle) !== jpeg || !picture.has(tags.tileOffsets)) return undefined
  const all = (tag: number) => numbersOf(picture, tag, isLittle)
  const [[across = 0], [samples = 1], [planes = 1], [colour = 0]] = [
    all(tags.width),
    all(tags.samples),
    all(tags.planes),
    all(tags.colours),
  ]
  const { offsets, lengths, largest } = piecesOf(picture, isLittle)
  const { width: side, height } = largest
  const isOfPhotos = colours[samples]?.includes(colour) && (planes === 1 || samples === 1)
  const isOfUse = side === height && side >= leastSide && side <= mostSide
  if (!isOfPhotos || !isOfUse || all(tags.bits).some((bits) => bits !== 8)) return undefined

  const tables = picture.get(tags.jpegTables)?.bytes
  const columns = Math.ceil(across / side)
  return {
    side,
    size: lengths.reduce((sum, length) => sum + length, 0),
    at(column, row) {
      const place = row * columns + column
      const length = lengths[place] ?? 0
      if (length === 0) return undefined
      const packed = new Uint8Array(Math.min(length, file.size))
      if (file.read(packed, offsets[place]!) < length)
        throw new DataError('Damaged', 'This picture ends too early')
      return wholeJpeg(packed, tables, colour === ycc)
    },
  }
}
