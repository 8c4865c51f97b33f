import type { ByteStore } from '../CachedFile'

/** Letters at the end of a block that may be the beginning of such a line. */
const longestBegin = 64

/** Whether a MIF file has an object that is gathered from several kinds of shape: a line of it begins with that word. */
export function holdsCollections(file: ByteStore): boolean {
  const letters = new TextDecoder('latin1')
  const block = new Uint8Array(1 << 20)
  let cut = ''
  for (let start = 0; start < file.size; start += block.length) {
    const part = block.subarray(0, Math.min(block.length, file.size - start))
    file.read(part, start)
    const text = cut + letters.decode(part)
    if (/^[ \t]*collection\s/im.test(text)) return true
    cut = text.slice(-longestBegin)
  }
  return false
}
