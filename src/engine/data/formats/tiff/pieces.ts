import { DataError } from '../../DataError'
import { type Directory, numbersOf } from './directories'
import { tags } from './tags'

/** What a tile or strip is once it is unpacked. */
export interface Piece {
  width: number
  height: number
  /** Values of each pixel; one where every band has pieces of its own. */
  samples: number
  bits: number
  /** In bytes. */
  size: number
}

export interface Pieces {
  offsetsTag: number
  lengthsTag: number
  /** Where each piece lies in the file, and how long it is; 0 for one that was never written. */
  offsets: number[]
  lengths: number[]
  largest: Piece
  at(index: number): Piece
}

export function piecesOf(directory: Directory, isLittle: boolean): Pieces {
  const all = (tag: number) => numbersOf(directory, tag, isLittle)
  const one = (tag: number, usual: number) => all(tag)[0] ?? usual
  const isTiled = directory.has(tags.tileOffsets)
  const offsetsTag = isTiled ? tags.tileOffsets : tags.stripOffsets
  const lengthsTag = isTiled ? tags.tileLengths : tags.stripLengths
  const [offsets, lengths] = [all(offsetsTag), all(lengthsTag)]

  const [pictureWidth, pictureHeight] = [one(tags.width, 0), one(tags.height, 0)]
  const rows = Math.min(one(tags.rowsPerStrip, pictureHeight), pictureHeight)
  const width = isTiled ? one(tags.tileWidth, 0) : pictureWidth
  const height = isTiled ? one(tags.tileHeight, 0) : rows
  const samples = one(tags.planes, 1) === 2 ? 1 : one(tags.samples, 1)
  const bits = one(tags.bits, 1)
  if (!(width > 0 && height > 0) || offsets.length !== lengths.length)
    throw new DataError('Damaged', 'This picture does not say how it is cut')
  const stripsOfBand = Math.ceil(pictureHeight / rows)
  const piece = (tall: number): Piece => ({
    ...{ width, height: tall, samples, bits },
    size: Math.ceil((width * samples * bits) / 8) * tall,
  })
  return {
    ...{ offsetsTag, lengthsTag, offsets, lengths },
    largest: piece(height),
    // The last strip of a band ends with the picture; tiles reach beyond it.
    at: (index) => piece(isTiled ? height : Math.min(rows, pictureHeight - (index % stripsOfBand) * rows)),
  }
}
