/** Pictures of whole numbers, exact to the last bit. */
import { DataError } from '../DataError'
import type { Cells } from './Cells'

const signature = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]
/** Channels by colour type: grey, red-green-blue, palette, grey and alpha, red-green-blue and alpha. */
const channelsOf: Record<number, number> = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 }

export const isPng = (bytes: Uint8Array) => signature.every((byte, index) => bytes[index] === byte)

/** Sixteen bits for each value: more than a browser's canvas keeps. */
export const isDeepPng = (bytes: Uint8Array) => bytes[24] === 16

/** One or three bands of bytes; a mask becomes the alpha channel. The browser packs several times quicker than we. */
export function encodePng(cells: Cells): Promise<Uint8Array<ArrayBuffer>> {
  return typeof OffscreenCanvas === 'function' ? packedByBrowser(cells) : packed(cells)
}

async function packedByBrowser({ width, height, bands, mask }: Cells): Promise<Uint8Array<ArrayBuffer>> {
  const picture = new ImageData(width, height)
  const [red, green = red, blue = red] = bands
  for (let i = 0, at = 0; i < width * height; i++) {
    picture.data[at++] = red![i]!
    picture.data[at++] = green![i]!
    picture.data[at++] = blue![i]!
    picture.data[at++] = !mask || mask[i] ? 255 : 0
  }
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d', { willReadFrequently: true })!.putImageData(picture, 0, 0)
  return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/png' })).arrayBuffer())
}

async function packed({ width, height, bands, mask }: Cells): Promise<Uint8Array<ArrayBuffer>> {
  const channels = [...bands, ...(mask ? [mask.map((value) => (value ? 255 : 0))] : [])]
  const line = width * channels.length
  const rows = new Uint8Array((line + 1) * height)
  for (let row = 0, at = 0; row < height; row++) {
    rows[at++] = 0 // No row refers to the one above.
    for (let place = row * width; place < (row + 1) * width; place++)
      for (const channel of channels) rows[at++] = channel[place]!
  }
  const header = new Uint8Array(13)
  const view = new DataView(header.buffer)
  view.setUint32(0, width)
  view.setUint32(4, height)
  header.set([8, [0, 4, 2, 6][channels.length - 1]!], 8)
  const parts = [
    new Uint8Array(signature),
    chunk('IHDR', header),
    chunk('IDAT', await through(new CompressionStream('deflate'), rows)),
    chunk('IEND', new Uint8Array(0)),
  ]
  return new Uint8Array(await new Blob(parts).arrayBuffer())
}

export async function decodePng(bytes: Uint8Array): Promise<Cells> {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const [width, height] = [view.getUint32(16), view.getUint32(20)]
  const [depth, colorType, , , interlaced] = bytes.subarray(24)
  if ((depth !== 8 && depth !== 16) || interlaced)
    throw new DataError('WrongKind', 'This picture is packed in a rare way')
  const packed: Uint8Array<ArrayBuffer>[] = []
  let palette = new Uint8Array(0)
  let alphas = new Uint8Array(0)
  for (let at = 8; at + 12 <= bytes.length; ) {
    const length = view.getUint32(at)
    const name = String.fromCharCode(...bytes.subarray(at + 4, at + 8))
    const data = bytes.slice(at + 8, at + 8 + length)
    if (name === 'IDAT') packed.push(data)
    if (name === 'PLTE') palette = data
    if (name === 'tRNS') alphas = data
    at += length + 12
  }
  const channels = channelsOf[colorType!]!
  const step = channels * (depth / 8)
  const joined = new Uint8Array(await new Blob(packed).arrayBuffer())
  const rows = await through(new DecompressionStream('deflate'), joined)
  if (rows.length < (width * step + 1) * height) throw new DataError('Damaged', 'A picture is cut short')
  const plain = unfiltered(rows, width * step, height, step)

  const count = width * height
  const read = (channel: number) => {
    const values = depth === 16 ? new Uint16Array(count) : new Uint8Array(count)
    for (let i = 0; i < count; i++) {
      const at = i * step + channel * (depth / 8)
      values[i] = depth === 16 ? (plain[at]! << 8) | plain[at + 1]! : plain[at]!
    }
    return values
  }
  if (colorType === 3) {
    const places = read(0)
    const bands = [0, 1, 2].map((band) => Uint8Array.from(places, (place) => palette[place * 3 + band]!))
    const mask =
      alphas.length > 0 ? Uint8Array.from(places, (place) => Number((alphas[place] ?? 255) > 127)) : undefined
    return { width, height, bands, mask }
  }
  const hasAlpha = colorType! >= 4
  const bands = Array.from({ length: channels - Number(hasAlpha) }, (_, channel) => read(channel))
  const half = depth === 16 ? 32767 : 127
  const mask = hasAlpha ? Uint8Array.from(read(channels - 1), (alpha) => Number(alpha > half)) : undefined
  return { width, height, bands, mask }
}

/** Takes back what each row says relative to its neighbours. */
function unfiltered(rows: Uint8Array, line: number, height: number, step: number): Uint8Array {
  // An empty row above and an empty pixel before each row save asking for the edges.
  const width = line + step
  const plain = new Uint8Array(width * (height + 1))
  for (let row = 0; row < height; row++) {
    const filter = rows[row * (line + 1)]!
    const from = row * (line + 1) + 1
    const to = (row + 1) * width + step
    const guess = guesses[filter]
    if (!guess) {
      plain.set(rows.subarray(from, from + line), to)
      continue
    }
    for (let i = 0; i < line; i++) {
      const at = to + i
      plain[at] = rows[from + i]! + guess(plain[at - step]!, plain[at - width]!, plain[at - width - step]!)
    }
  }
  const whole = new Uint8Array(line * height)
  for (let row = 0; row < height; row++) {
    const start = (row + 1) * width + step
    whole.set(plain.subarray(start, start + line), row * line)
  }
  return whole
}

type Guess = (left: number, up: number, corner: number) => number

/** What a byte is expected to be, by the number of the filter; 0 expects nothing. */
const guesses: (Guess | undefined)[] = [
  undefined,
  (left) => left,
  (_, up) => up,
  (left, up) => (left + up) >> 1,
  nearest,
]

function nearest(left: number, up: number, corner: number): number {
  const [a, b, c] = [Math.abs(up - corner), Math.abs(left - corner), Math.abs(left + up - 2 * corner)]
  if (a <= b && a <= c) return left
  return b <= c ? up : corner
}

export async function through(
  change: CompressionStream | DecompressionStream,
  bytes: Uint8Array<ArrayBuffer>,
): Promise<Uint8Array<ArrayBuffer>> {
  try {
    return new Uint8Array(await new Response(new Blob([bytes]).stream().pipeThrough(change)).arrayBuffer())
  } catch (cause) {
    throw new DataError('Damaged', 'A picture is damaged', { cause })
  }
}

function chunk(name: string, data: Uint8Array): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(data.length + 12)
  const view = new DataView(bytes.buffer)
  view.setUint32(0, data.length)
  for (let i = 0; i < 4; i++) bytes[4 + i] = name.charCodeAt(i)
  bytes.set(data, 8)
  view.setUint32(data.length + 8, checksum(bytes.subarray(4, data.length + 8)))
  return bytes
}

const remainders = Uint32Array.from({ length: 256 }, (_, byte) => {
  let value = byte
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1
  return value
})

function checksum(bytes: Uint8Array): number {
  let sum = 0xffffffff
  for (const byte of bytes) sum = (sum >>> 8) ^ remainders[(sum ^ byte) & 255]!
  return (sum ^ 0xffffffff) >>> 0
}
