import { decodePixels } from './decodeTile'
import { isJpeg, packJpeg } from './jpeg'
import { isOpaque, packPng } from './png'

/** One of four tiles that lie side by side: left or right, above or below. */
export const quarters = [
  [0, 0],
  [1, 0],
  [0, 1],
  [1, 1],
] as const

export interface SmallTile {
  data: Uint8Array<ArrayBuffer>
  /** Least and greatest value of red, green and blue in the tiles that it was made of. */
  ranges: [least: number, greatest: number][]
}

/** Makes one tile of a picture out of the four, as they are packed, that lie where it does. Some may not be there. */
export async function shrinkPicture(
  parts: (Uint8Array | undefined)[],
  width: number,
  height: number,
): Promise<SmallTile> {
  const small = new Uint32Array(width * height)
  const found = [0, 8, 16].map(() => new Uint8Array(256))
  for (const [quarter, part] of parts.entries()) {
    if (!part) continue
    const { pixels } = await decodePixels(part)
    const [dx, dy] = quarters[quarter]!
    mixInto(small, pixels, width, (dy * height * width) / 2 + (dx * width) / 2)
    note(found, pixels)
  }
  // What came as a photo takes little room as one, and is packed sooner.
  const pack = isOpaque(small) && parts.every((part) => part && isJpeg(part)) ? packJpeg : packPng
  const ranges = found.map((values): [number, number] => [values.indexOf(1), values.lastIndexOf(1)])
  return { data: await pack({ width, height, pixels: small }), ranges }
}

/** Each pixel becomes the mean of four. */
function mixInto(small: Uint32Array, pixels: Uint32Array, width: number, start: number): void {
  const mix = isOpaque(pixels) ? mixedOpaque : mixed
  const height = pixels.length / width
  for (let y = 0; y < height; y += 2)
    for (let x = 0, at = y * width, to = start + (y * width) / 2; x < width; x += 2, at += 2)
      small[to++] = mix(pixels[at]!, pixels[at + 1]!, pixels[at + width]!, pixels[at + width + 1]!)
}

/** Two of its four bytes, with room between them for sums. */
const two = 0x00ff00ff

function mixedOpaque(a: number, b: number, c: number, d: number): number {
  const low = (a & two) + (b & two) + (c & two) + (d & two) + 0x00020002
  const high = ((a >>> 8) & two) + ((b >>> 8) & two) + ((c >>> 8) & two) + ((d >>> 8) & two) + 0x00020002
  return ((low >>> 2) & two) | (((high >>> 2) & two) << 8)
}

/** Those that are hardly seen give little of their colour. */
function mixed(...four: number[]): number {
  let [red, green, blue, all] = [0, 0, 0, 0]
  for (const pixel of four) {
    const opacity = pixel >>> 24
    red += (pixel & 255) * opacity
    green += ((pixel >> 8) & 255) * opacity
    blue += ((pixel >> 16) & 255) * opacity
    all += opacity
  }
  if (all === 0) return 0
  const half = all / 2
  const part = (sum: number) => Math.floor((sum + half) / all)
  return part(red) | (part(green) << 8) | (part(blue) << 16) | (((all + 2) >> 2) << 24)
}

/** Marks the values that are there. */
function note([reds, greens, blues]: Uint8Array[], pixels: Uint32Array): void {
  for (let i = 0; i < pixels.length; i++) {
    const pixel = pixels[i]!
    if (pixel >>> 24 === 0) continue
    reds![pixel & 255] = 1
    greens![(pixel >> 8) & 255] = 1
    blues![(pixel >> 16) & 255] = 1
  }
}
