import { DataError } from '../../DataError'
import type { Library } from '../Library'
import { type Directory, numbersOf } from './directories'
import type { Piece } from './pieces'
import { tags } from './tags'
import { wholeJpeg } from './wholeJpeg'

/** Answers the plain values of a piece, pixel by pixel. */
export type Unpack = (packed: Uint8Array, piece: Piece) => Uint8Array

type Prepare = (directory: Directory, isLittle: boolean, library: Library) => Unpack | Promise<Unpack>

export const ycc = 6

export const packingOf = (directory: Directory, isLittle: boolean) =>
  numbersOf(directory, tags.packing, isLittle)[0] ?? 1

/** Ways to pack that the library for other formats does not know within TIFF files, by their numbers there. */
export const packings: Record<number, Prepare> = {
  7: prepareJpeg,
  34887: prepareLerc,
  50000: prepareZstd,
  50001: (_directory, _isLittle, library) => (packed, piece) =>
    withAlpha(library.cellsOf('WEBP', packed, piece), piece),
}

function prepareJpeg(directory: Directory, isLittle: boolean, library: Library): Unpack {
  const [bits] = numbersOf(directory, tags.bits, isLittle)
  const [planes] = numbersOf(directory, tags.planes, isLittle)
  const [samples = 1] = planes === 2 ? [1] : numbersOf(directory, tags.samples, isLittle)
  const isYcc = numbersOf(directory, tags.colours, isLittle)[0] === ycc
  if (bits !== 8 || ![1, 3, 4].includes(samples) || (isYcc && samples !== 3))
    throw new DataError('UnknownPacking', `JPEG with ${samples} values of ${bits} bits can't be unpacked`)
  const tables = directory.get(tags.jpegTables)?.bytes
  return (packed, piece) => {
    // Four colours would be taken for those of a printer.
    library.choose('GDAL_JPEG_TO_RGB', piece.samples === 4 ? 'NO' : 'YES')
    return library.cellsOf('JPEG', wholeJpeg(packed, tables, isYcc), piece)
  }
}

/** Where nothing is seen through, pieces come without their last band. */
function withAlpha(cells: Uint8Array, { width, height, samples }: Piece): Uint8Array {
  const count = width * height
  if (samples !== 4 || cells.length !== count * 3) return cells
  const all = new Uint8Array(count * 4).fill(255)
  for (let i = 0; i < count; i++) all.set(cells.subarray(i * 3, i * 3 + 3), i * 4)
  return all
}

async function prepareZstd(): Promise<Unpack> {
  const { ZSTDDecoder } = await import('zstddec')
  const decoder = new ZSTDDecoder()
  await decoder.init()
  return (packed, { size }) => decoder.decode(packed, size)
}

async function prepareDeflate(): Promise<Unpack> {
  const { unzlibSync } = await import('fflate')
  return (packed, { size }) => unzlibSync(packed, { out: new Uint8Array(size) })
}

/** What may have been done to LERC afterwards, by its numbers. */
const packedAgain: Record<number, () => Unpack | Promise<Unpack>> = {
  0: () => (packed) => packed,
  1: prepareDeflate,
  2: prepareZstd,
}

async function prepareLerc(directory: Directory, isLittle: boolean): Promise<Unpack> {
  const [, again = 0] = numbersOf(directory, tags.lercSettings, isLittle)
  const { default: lerc } = await import('lerc')
  const unpackOuter = await packedAgain[again]?.()
  if (!unpackOuter)
    throw new DataError('UnknownPacking', `LERC can't be unpacked that was packed by ${again}`)
  return (packed, piece) => {
    // Noise may grow a little when it is packed.
    const plain = unpackOuter(packed, { ...piece, size: piece.size * 2 + 4096 })
    const { pixels, mask } = lerc.decode(plain.slice().buffer, { returnPixelInterleavedDims: true })
    const values = pixels[0]!
    if (mask && values instanceof Float32Array)
      for (let i = 0; i < values.length; i++) if (!mask[Math.floor(i / piece.samples)]) values[i] = Number.NaN
    const bytes = new Uint8Array(values.buffer, values.byteOffset, values.byteLength)
    return isLittle ? bytes : turned(bytes, values.BYTES_PER_ELEMENT)
  }
}

/** Values in the other order of bytes. */
function turned(bytes: Uint8Array, size: number): Uint8Array {
  for (let at = 0; at < bytes.length; at += size) bytes.subarray(at, at + size).reverse()
  return bytes
}
