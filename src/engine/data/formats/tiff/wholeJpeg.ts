const appendix = (marker: number) => marker >= 0xe0 && marker <= 0xef
const isStartOfCells = (marker: number) => marker === 0xda
const isEnd = (marker: number) => marker === 0xd9

/**
 * Makes a JPEG file out of a piece of a picture and the tables that all its pieces share. Notes on the colours that a
 * piece may carry don't count, the picture's own do.
 */
export function wholeJpeg(
  piece: Uint8Array,
  tables: Uint8Array | undefined,
  isYcc: boolean,
): Uint8Array<ArrayBuffer> {
  const colours = [0xff, 0xee, 0, 14, ...new TextEncoder().encode('Adobe'), 0, 100, 0, 0, 0, 0, isYcc ? 1 : 0]
  const parts = [
    Uint8Array.of(0xff, 0xd8, ...colours),
    ...(tables ? segments(tables) : []),
    ...segments(piece),
  ]
  const whole = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0))
  let at = 0
  for (const part of parts) {
    whole.set(part, at)
    at += part.length
  }
  return whole
}

/** What stands between the mark of the start and that of the end, without notes of programs. */
function segments(bytes: Uint8Array): Uint8Array[] {
  const found: Uint8Array[] = []
  for (let at = 2; at + 4 <= bytes.length; ) {
    const marker = bytes[at + 1]!
    if (isStartOfCells(marker)) return [...found, bytes.subarray(at)]
    if (isEnd(marker)) break
    // Any number of these may stand before a mark.
    const length = marker === 0xff ? 1 : 2 + bytes[at + 2]! * 256 + bytes[at + 3]!
    if (marker !== 0xff && !appendix(marker)) found.push(bytes.subarray(at, at + length))
    at += length
  }
  return found
}
