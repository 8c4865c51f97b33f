import type { ByteStore } from './CachedFile'

/** The names of fields stand within so many bytes. */
const headSize = 1 << 16

/**
 * Other programs cut names of Chinese fields into halves of letters when they write a MIF file in UTF-8: nobody could
 * ask for such a field. Those halves become "_".
 */
export function withLegibleHead(file: ByteStore): ByteStore {
  const start = new Uint8Array(Math.min(headSize, file.size))
  file.read(start, 0)
  const text = new TextDecoder('latin1').decode(start)
  const end = text.search(/^data\s*$/im)
  const head = start.subarray(0, Math.max(end, 0))
  const saysOther = /^charset\s+"(?!neutral|utf)/im.test(text)
  if (saysOther || !new TextDecoder().decode(head).includes('\ufffd')) return file
  return {
    size: file.size,
    read(into, at) {
      file.read(into, at)
      const last = Math.min(into.length, head.length - at)
      for (let i = 0; i < last; i++) if (into[i]! > 127) into[i] = 95
    },
    close: () => file.close?.(),
  }
}
