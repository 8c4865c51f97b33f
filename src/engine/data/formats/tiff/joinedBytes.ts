/*
 * Lets several stores be read as one, splitting each read among the parts it overlaps; bytes in
 * memory can be such a part.
 */
import type { ByteStore } from '../CachedFile'

/** Several places for bytes, read as if they were one. */
export function joinedBytes(parts: ByteStore[]): ByteStore {
  const size = parts.reduce((sum, part) => sum + part.size, 0)
  return {
    size,
    read(into, at) {
      let start = 0
      for (const part of parts) {
        // With a first part of 100 bytes, reading 10 at 95 takes its last 5, then 5 from the next.
        const from = Math.max(at, start)
        const to = Math.min(at + into.length, start + part.size)
        if (from < to) part.read(into.subarray(from - at, to - at), from - start)
        start += part.size
      }
    },
    close() {
      for (const part of parts) part.close?.()
    },
  }
}

export const heldBytes = (bytes: Uint8Array): ByteStore => ({
  size: bytes.length,
  read: (into, at) => into.set(bytes.subarray(at, at + into.length)),
})
