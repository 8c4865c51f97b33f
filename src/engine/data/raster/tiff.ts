/**
 * Tiles of real cell values: one band of 32-bit numbers, as the file format wants them. Libraries for TIFF files are made
 * for any kind of them and take several times as long for each tile.
 */
import { DataError } from '../DataError'
import type { Cells } from './Cells'

const tags = {
  width: 256,
  height: 257,
  bits: 258,
  packing: 259,
  places: 273,
  lengths: 279,
  predictor: 317,
  format: 339,
}

export const isTiff = (bytes: Uint8Array) => bytes[0] === bytes[1] && (bytes[0] === 0x49 || bytes[0] === 0x4d)

export function encodeTiff(width: number, height: number, cells: Float32Array): Uint8Array {
  const size = cells.length * 4
  const entries = [
    [tags.width, width],
    [tags.height, height],
    [tags.bits, 32],
    [tags.packing, 1],
    [262, 1], // The least value is black.
    [tags.places, 8],
    [277, 1], // One band.
    [278, height], // All rows lie together.
    [tags.lengths, size],
    [tags.format, 3],
  ] as const
  const bytes = new Uint8Array(8 + size + 2 + entries.length * 12 + 4)
  const view = new DataView(bytes.buffer)
  bytes.set([0x49, 0x49, 42, 0])
  view.setUint32(4, 8 + size, true)
  bytes.set(new Uint8Array(cells.buffer, cells.byteOffset, size), 8)
  view.setUint16(8 + size, entries.length, true)
  entries.forEach(([tag, value], index) => {
    const at = 10 + size + index * 12
    view.setUint16(at, tag, true)
    view.setUint16(at + 2, 4, true)
    view.setUint32(at + 4, 1, true)
    view.setUint32(at + 8, value, true)
  })
  return bytes
}

export function decodeTiff(bytes: Uint8Array): Cells {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const little = bytes[0] === 0x49
  const directory = view.getUint32(4, little)
  const found = new Map<number, number[]>()
  for (let i = 0; i < view.getUint16(directory, little); i++) {
    const at = directory + 2 + i * 12
    const isShort = view.getUint16(at + 2, little) === 3
    const count = view.getUint32(at + 4, little)
    const start = count * (isShort ? 2 : 4) > 4 ? view.getUint32(at + 8, little) : at + 8
    found.set(
      view.getUint16(at, little),
      Array.from({ length: count }, (_, n) =>
        isShort ? view.getUint16(start + n * 2, little) : view.getUint32(start + n * 4, little),
      ),
    )
  }
  const one = (tag: number, usual: number) => found.get(tag)?.[0] ?? usual
  const [width, height, packing] = [one(tags.width, 0), one(tags.height, 0), one(tags.packing, 1)]
  const isReal = one(tags.format, 1) === 3 && one(tags.bits, 1) === 32
  if (!isReal || one(tags.predictor, 1) !== 1 || (packing !== 1 && packing !== 5))
    throw new DataError('WrongKind', 'A tile of cell values is packed in an unknown way')
  const plain = new Uint8Array(width * height * 4)
  let at = 0
  found.get(tags.places)?.forEach((place, n) => {
    const strip = bytes.subarray(place, place + found.get(tags.lengths)![n]!)
    const unpacked = packing === 5 ? unpacked5(strip, plain.length - at) : strip
    plain.set(unpacked, at)
    at += unpacked.length
  })
  const cells = new Float32Array(width * height)
  const values = new DataView(plain.buffer)
  for (let i = 0; i < cells.length; i++) cells[i] = values.getFloat32(i * 4, little)
  return { width, height, bands: [cells] }
}

/** LZW: codes stand for runs of bytes met before. 256 begins anew, 257 ends. */
function unpacked5(packed: Uint8Array, length: number): Uint8Array {
  const bytes = new Uint8Array(length)
  /** Where each code's run lies in what is unpacked already. */
  const starts = new Uint32Array(4097)
  const lengths = new Uint32Array(4097)
  let [written, next, width, bits, held, lastStart, lastLength] = [0, 258, 9, 0, 0, 0, 0]
  for (const byte of packed) {
    held = ((held << 8) | byte) & 0xffffff
    bits += 8
    if (bits < width) continue
    bits -= width
    const code = (held >>> bits) & ((1 << width) - 1)
    if (code === 257) break
    if (code === 256) {
      ;[next, width, lastLength] = [258, 9, 0]
      continue
    }
    const start = written
    if (code < 256) bytes[written++] = code
    else {
      // A code that is only being made is the last run and its own first byte.
      const from = code < next ? starts[code]! : lastStart
      const count = code < next ? lengths[code]! : lastLength + 1
      for (let i = 0; i < count && written < length; i++) bytes[written++] = bytes[from + i]!
    }
    if (lastLength > 0 && next < 4096) {
      starts[next] = lastStart
      lengths[next++] = lastLength + 1
    }
    lastStart = start
    lastLength = written - start
    if (next >= (1 << width) - 1 && width < 12) width++
  }
  return bytes
}
