/**
 * The library for other formats reads TIFF files, but not every way in which their pictures are packed. This shows it
 * such a file as if it had never been packed: pieces are unpacked at the moment when they are read, so that a picture
 * of any size takes neither memory nor room on the device.
 */
import { DataError } from '../../DataError'
import { type ByteStore, CachedFile } from '../CachedFile'
import type { Library } from '../Library'
import {
  type Directories,
  type Directory,
  entryOf,
  numbersOf,
  readDirectories,
  shortEntry,
  writeDirectories,
  writeHead,
} from './directories'
import { heldBytes, joinedBytes } from './joinedBytes'
import { packingOf, packings, ycc } from './packings'
import { piecesOf } from './pieces'
import { tags } from './tags'
import { UnpackedPieces } from './UnpackedPieces'

const headSize = 16
/** A piece is held in memory as a whole. */
const largestPiece = 2 ** 28
const [plain, deflated, rgb] = [1, 8, 2]

/** Entries that speak of the packed form, or of places in the file that nobody needs. */
const dropped = [
  ...[tags.jpegTables, tags.colourWeights, tags.colourSampling, tags.colourRange, tags.lercSettings],
  ...[tags.smallerPictures, tags.camera, tags.position],
]

/** Answers the same file where the library can read it itself, or where it is of another kind. */
export async function unpackedTiff(store: ByteStore, library: Library): Promise<ByteStore> {
  const file = new CachedFile(store)
  const found = readDirectories(file)
  if (!found) return store
  const { isLittle } = found
  const shown = pictureWithMask(found)
  if (!shown.some((directory) => packings[packingOf(directory, isLittle)])) return store

  const parts: ByteStore[] = [store]
  const list: Directory[] = []
  let end = headSize + store.size
  for (const directory of shown) {
    const pieces = piecesOf(directory, isLittle)
    const prepare = packings[packingOf(directory, isLittle)]
    const changed: Directory = new Map([...directory].filter(([tag]) => !dropped.includes(tag as never)))
    list.push(changed)
    if (!prepare) {
      const moved = pieces.offsets.map((offset) => offset && offset + headSize)
      changed.set(pieces.offsetsTag, entryOf(moved, isLittle))
      continue
    }
    if (pieces.largest.size > largestPiece)
      throw new DataError('UnknownPacking', 'This picture is packed in one piece that is too large')
    const isWrapped = (numbersOf(directory, tags.predictor, isLittle)[0] ?? 1) !== 1
    const unpack = await prepare(directory, isLittle, library)
    const unpacked = new UnpackedPieces(file, pieces, unpack, isWrapped)
    const start = end
    const places = pieces.lengths.map((length, index) => length && start + index * unpacked.step)
    changed.set(pieces.offsetsTag, entryOf(places, isLittle))
    changed.set(pieces.lengthsTag, entryOf(unpacked.lengths, isLittle))
    changed.set(tags.packing, shortEntry(isWrapped ? deflated : plain, isLittle))
    if (numbersOf(directory, tags.colours, isLittle)[0] === ycc)
      changed.set(tags.colours, shortEntry(rgb, isLittle))
    parts.push(unpacked)
    end += unpacked.size
  }
  const directories = writeDirectories({ isLittle, list }, end)
  return joinedBytes([heldBytes(writeHead(end, isLittle)), ...parts, heldBytes(directories)])
}

/** Smaller copies of the picture are not needed, nor are further pictures. */
function pictureWithMask({ isLittle, list }: Directories): Directory[] {
  const [picture, ...others] = list
  if (!picture) return []
  const first = (directory: Directory, tag: number) => numbersOf(directory, tag, isLittle)[0]
  const mask = others.find(
    (other) =>
      first(other, tags.subfileType) === 4 &&
      [tags.width, tags.height].every((tag) => first(other, tag) === first(picture, tag)),
  )
  return mask ? [picture, mask] : [picture]
}
