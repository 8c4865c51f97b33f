import type { ByteStore } from '../CachedFile'

const [quotationMark, lineEnd, blank] = [34, 10, 32]

/** Rows of the table beside a MIF file (".mid") that say something. A text in quotation marks may go over several lines. */
export function rowsIn(table: ByteStore): number {
  const block = new Uint8Array(1 << 20)
  let rows = 0
  let isText = false
  let isEmpty = true
  for (let start = 0; start < table.size; start += block.length) {
    const part = block.subarray(0, Math.min(block.length, table.size - start))
    table.read(part, start)
    for (let at = 0; at < part.length; at++) {
      const byte = part[at]!
      if (byte === quotationMark) isText = !isText
      if (byte > blank) isEmpty = false
      if (byte !== lineEnd || isText) continue
      if (!isEmpty) rows++
      isEmpty = true
    }
  }
  return isEmpty ? rows : rows + 1
}
