/*
 * Gathers text in memory and appends it to the handle as UTF-8, from offset 0 on; what is still
 * waiting gets there only through `close`, which has to be the last call.
 */
import type { DataHandle } from '../storage/DataHandle'

const blockSize = 1 << 18

/** Writes a text piece by piece; the device sees large blocks. */
export class TextFile {
  readonly #handle: DataHandle
  readonly #encoder = new TextEncoder()
  #waiting = ''
  #size = 0

  constructor(handle: DataHandle) {
    this.#handle = handle
  }

  write(text: string): void {
    this.#waiting += text
    if (this.#waiting.length >= blockSize) this.#pass()
  }

  close(): void {
    try {
      this.#pass()
      this.#handle.flush()
    } finally {
      this.#handle.close()
    }
  }

  #pass(): void {
    const bytes = this.#encoder.encode(this.#waiting)
    this.#waiting = ''
    if (this.#handle.write(bytes, { at: this.#size }) < bytes.length)
      throw new DOMException('The device is full', 'QuotaExceededError')
    // Offsets count bytes, not characters: a single "é" in `#waiting` moves the next block on by
    // two.
    this.#size += bytes.length
  }
}
