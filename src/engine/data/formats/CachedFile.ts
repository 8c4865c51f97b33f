/** A place for bytes: a file of the device, or one that was lent for reading. */
export interface ByteStore {
  readonly size: number
  /** Fills `into` from a place that lies within the size. */
  read(into: Uint8Array, at: number): void
  write?(bytes: Uint8Array, at: number): void
  truncate?(size: number): void
  close?(): void
}

const blockSize = 2 ** 21
const blocksKept = 8

interface Block {
  bytes: Uint8Array
  isChanged: boolean
}

/** A file that is read and written in small pieces; the device sees large ones. */
export class CachedFile {
  size: number
  /** The furthest place that was read. */
  reached = 0
  readonly #store: ByteStore
  readonly #blocks = new Map<number, Block>()
  /** Most reading and writing goes on where it was. */
  #last: { number: number; block: Block } | undefined

  constructor(store: ByteStore) {
    this.#store = store
    this.size = store.size
  }

  /** Answers how many bytes there were to read. */
  read(into: Uint8Array, at: number): number {
    const length = Math.max(0, Math.min(into.length, this.size - at))
    for (let done = 0; done < length; ) {
      const { bytes } = this.#block(Math.floor((at + done) / blockSize))
      const start = (at + done) % blockSize
      const part = bytes.subarray(start, Math.min(blockSize, start + length - done))
      into.set(part, done)
      done += part.length
    }
    this.reached = Math.max(this.reached, at + length)
    return length
  }

  /** The same without a copy where that can be: some formats are read in millions of small pieces. Good until the next call. */
  piece(at: number, most: number): Uint8Array {
    const length = Math.max(0, Math.min(most, this.size - at))
    const start = at % blockSize
    if (length === 0 || start + length > blockSize) {
      const bytes = new Uint8Array(length)
      this.read(bytes, at)
      return bytes
    }
    this.reached = Math.max(this.reached, at + length)
    return this.#block(Math.floor(at / blockSize)).bytes.subarray(start, start + length)
  }

  write(from: Uint8Array, at: number): void {
    this.size = Math.max(this.size, at + from.length)
    for (let done = 0; done < from.length; ) {
      const block = this.#block(Math.floor((at + done) / blockSize))
      const start = (at + done) % blockSize
      const part = from.subarray(done, done + blockSize - start)
      block.bytes.set(part, start)
      block.isChanged = true
      done += part.length
    }
  }

  truncate(size: number): void {
    this.#last = undefined
    for (const [number, { bytes }] of this.#blocks) {
      const start = number * blockSize
      if (start >= size) this.#blocks.delete(number)
      else bytes.fill(0, Math.min(blockSize, size - start))
    }
    if (this.#store.size > size) this.#store.truncate?.(size)
    this.size = size
  }

  close(): void {
    try {
      for (const [number, block] of this.#blocks) this.#keep(number, block)
    } finally {
      this.#store.close?.()
      this.#blocks.clear()
      this.#last = undefined
    }
  }

  #block(number: number): Block {
    if (this.#last?.number === number) return this.#last.block
    let block = this.#blocks.get(number)
    this.#blocks.delete(number)
    block ??= this.#fetch(number)
    // The one unused for longest stands first.
    this.#blocks.set(number, block)
    this.#last = { number, block }
    return block
  }

  #fetch(number: number): Block {
    let bytes: Uint8Array | undefined
    if (this.#blocks.size >= blocksKept) {
      const [oldest, unused] = this.#blocks.entries().next().value!
      this.#keep(oldest, unused)
      this.#blocks.delete(oldest)
      bytes = unused.bytes.fill(0)
    }
    bytes ??= new Uint8Array(blockSize)
    const start = number * blockSize
    const length = Math.min(blockSize, this.#store.size - start)
    if (length > 0) this.#store.read(bytes.subarray(0, length), start)
    return { bytes, isChanged: false }
  }

  #keep(number: number, block: Block): void {
    if (!block.isChanged) return
    const start = number * blockSize
    this.#store.write?.(block.bytes.subarray(0, Math.min(blockSize, this.size - start)), start)
    block.isChanged = false
  }
}
