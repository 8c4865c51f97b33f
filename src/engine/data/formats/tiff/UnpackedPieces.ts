import { DataError } from '../../DataError'
import type { ByteStore, CachedFile } from '../CachedFile'
import type { Unpack } from './packings'
import type { Pieces } from './pieces'
import { storedDeflate, storedSize } from './storedDeflate'

/** The pieces of a picture side by side, each unpacked when it is read. */
export class UnpackedPieces implements ByteStore {
  readonly size: number
  /** Bytes from the start of a piece to that of the next. */
  readonly step: number
  readonly #file: CachedFile
  readonly #pieces: Pieces
  readonly #unpack: Unpack
  readonly #isWrapped: boolean
  /** Readers go on where they were, often in the middle of a piece. */
  #last: { index: number; bytes: Uint8Array } | undefined

  /** Wrapped, they look packed: whoever reads them undoes what was done to the values before packing. */
  constructor(file: CachedFile, pieces: Pieces, unpack: Unpack, isWrapped: boolean) {
    this.#file = file
    this.#pieces = pieces
    this.#unpack = unpack
    this.#isWrapped = isWrapped
    this.step = this.#sizeOf(pieces.largest.size)
    this.size = this.step * pieces.offsets.length
  }

  get lengths(): number[] {
    return this.#pieces.lengths.map((length, index) => length && this.#sizeOf(this.#pieces.at(index).size))
  }

  read(into: Uint8Array, at: number): void {
    for (let done = 0; done < into.length; ) {
      const index = Math.floor((at + done) / this.step)
      const within = (at + done) % this.step
      const length = Math.min(into.length - done, this.step - within)
      const part = this.#piece(index).subarray(within, within + length)
      into.set(part, done)
      into.fill(0, done + part.length, done + length)
      done += length
    }
  }

  #sizeOf(length: number): number {
    return this.#isWrapped ? storedSize(length) : length
  }

  #piece(index: number): Uint8Array {
    if (this.#last?.index === index) return this.#last.bytes
    const length = this.#pieces.lengths[index]!
    if (length === 0) return new Uint8Array()
    const packed = new Uint8Array(Math.min(length, this.#file.size))
    if (this.#file.read(packed, this.#pieces.offsets[index]!) < length)
      throw new DataError('Damaged', 'This picture ends too early')
    const piece = this.#pieces.at(index)
    const plain = this.#unpack(packed, piece)
    if (plain.length !== piece.size) throw new DataError('Damaged', 'A part of this picture is damaged')
    const bytes = this.#isWrapped ? storedDeflate(plain) : plain
    this.#last = { index, bytes }
    return bytes
  }
}
