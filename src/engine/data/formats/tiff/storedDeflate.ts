const mostStored = 65535

/** Bytes that so many take when they are stored. */
export const storedSize = (length: number) => length + 5 * Math.ceil(length / mostStored) + 6

/** Wraps bytes as the deflate format has them when nothing is made smaller. */
export function storedDeflate(bytes: Uint8Array): Uint8Array {
  const stored = new Uint8Array(storedSize(bytes.length))
  stored.set([0x78, 0x01])
  let at = 2
  for (let from = 0; from < bytes.length; from += mostStored) {
    const block = bytes.subarray(from, from + mostStored)
    const { length } = block
    const isLast = from + length === bytes.length
    stored.set([isLast ? 1 : 0, length & 255, length >> 8, ~length & 255, (~length >> 8) & 255], at)
    stored.set(block, at + 5)
    at += 5 + length
  }
  let [sum, sums] = [1, 0]
  for (let i = 0; i < bytes.length; ) {
    // So many can be added before the sums must be cut.
    for (const end = Math.min(i + 3800, bytes.length); i < end; i++) {
      sum += bytes[i]!
      sums += sum
    }
    sum %= 65521
    sums %= 65521
  }
  stored.set([sums >> 8, sums & 255, sum >> 8, sum & 255], at)
  return stored
}
