/*
 * Compares the contents of two files block by block and stops at the first block that differs.
 */
import type { FileService } from './files'

/** Bytes compared at a time. */
const atOnce = 2 ** 22

export async function sameBytes(files: FileService, one: string, other: string): Promise<boolean> {
  const [here, there] = await Promise.all([files.content(one), files.content(other)])
  // With equal sizes the slices match in length, so going through the bytes of one is enough.
  if (here.size !== there.size) return false
  for (let start = 0; start < here.size; start += atOnce) {
    const parts = [here, there].map((content) => content.slice(start, start + atOnce).arrayBuffer())
    const [a, b] = (await Promise.all(parts)).map((part) => new Uint8Array(part))
    if (!a!.every((byte, place) => byte === b![place])) return false
  }
  return true
}
