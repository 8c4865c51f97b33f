/*
 * Keeps a file in one growing buffer, of which only the first `#size` bytes count; reads stop
 * there and may come out short.
 */
import type { DataHandle } from './DataHandle'

/** A file that lives only as long as its handle: what the database spills while it works. */
export class MemoryHandle implements DataHandle {
  #bytes = new Uint8Array(0)
  #size = 0

  getSize(): number {
    return this.#size
  }

  read(into: Uint8Array, { at }: { at: number }): number {
    const part = this.#bytes.subarray(at, Math.min(this.#size, at + into.length))
    into.set(part)
    return part.length
  }

  write(bytes: Uint8Array, { at }: { at: number }): number {
    const end = at + bytes.length
    if (end > this.#bytes.length) {
      // Doubling spares a copy on every append: 100 bytes written at 65536 enlarge a full buffer
      // of 65536 to 131072.
      const larger = new Uint8Array(Math.max(end, this.#bytes.length * 2, 65536))
      larger.set(this.#bytes.subarray(0, this.#size))
      this.#bytes = larger
    }
    this.#bytes.set(bytes, at)
    this.#size = Math.max(this.#size, end)
    return bytes.length
  }

  truncate(size: number): void {
    // Otherwise a later write beyond the new end would bring old bytes back in the gap.
    this.#bytes.fill(0, size)
    this.#size = size
  }

  flush(): void {}
  close(): void {}
}
