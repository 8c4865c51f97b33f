/** Pictures of whole numbers, exact to the last bit. */
import type { DecodedPng } from 'fast-png'
import { DataError } from '../DataError'
import type { Cells, Pixels } from './Cells'
import { sheet } from './sheet'

const signature = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]

export const isPng = (bytes: Uint8Array) => signature.every((byte, index) => bytes[index] === byte)

/** Sixteen bits for each value: more than a browser's canvas keeps. */
export const isDeepPng = (bytes: Uint8Array) => bytes[24] === 16

/** Its pixels are grey or coloured, without an alpha channel. */
export const isOpaquePng = (bytes: Uint8Array) => bytes[25] === 2 || bytes[25] === 0

/** One or three bands of bytes; how much is seen becomes the alpha channel. */
export const encodePng = (cells: Cells) => packPng(pixelsOf(cells))

/** A browser packs colours quicker than any library. */
export async function packPng(picture: Pixels): Promise<Uint8Array<ArrayBuffer>> {
  if (typeof OffscreenCanvas === 'function') return packedBy(picture, { type: 'image/png' })
  const { encode } = await import('fast-png')
  const { width, height, pixels } = picture
  return new Uint8Array(encode({ width, height, data: new Uint8Array(pixels.buffer) }))
}

export async function packedBy(
  { width, height, pixels }: Pixels,
  options: ImageEncodeOptions,
): Promise<Uint8Array<ArrayBuffer>> {
  const drawn = sheet(width, height, !isOpaque(pixels))
  drawn.putImageData(new ImageData(new Uint8ClampedArray(pixels.buffer), width), 0, 0)
  return new Uint8Array(await (await drawn.canvas.convertToBlob(options)).arrayBuffer())
}

/** Whether nothing is seen through any pixel. */
export function isOpaque(pixels: Uint32Array): boolean {
  let all = 0xffffffff
  for (let i = 0; i < pixels.length; i++) all &= pixels[i]!
  return all >>> 24 === 255
}

export function pixelsOf({ width, height, bands, opacity }: Cells): Pixels {
  const pixels = new Uint32Array(width * height)
  const [red, green = red, blue = red] = bands.map((band) =>
    band instanceof Uint8Array ? band : new Uint8ClampedArray(band),
  )
  for (let i = 0; i < pixels.length; i++)
    pixels[i] = red![i]! | (green![i]! << 8) | (blue![i]! << 16) | ((opacity ? opacity[i]! : 255) << 24)
  return { width, height, pixels }
}

/** Colours by number are left to the browser. */
export async function decodePng(bytes: Uint8Array): Promise<Cells> {
  const { decode } = await import('fast-png')
  try {
    return cellsOf(decode(bytes, { checkCrc: true }))
  } catch (cause) {
    throw new DataError('Damaged', 'A picture is damaged', { cause })
  }
}

function cellsOf({ width, height, depth, channels, data }: DecodedPng): Cells {
  const band = (channel: number) => {
    const values = depth === 16 ? new Uint16Array(width * height) : new Uint8Array(width * height)
    for (let i = 0, at = channel; i < values.length; i++, at += channels) values[i] = data[at]!
    return values
  }
  const hasAlpha = channels % 2 === 0
  const bands = Array.from({ length: channels - Number(hasAlpha) }, (_, channel) => band(channel))
  const opacity = hasAlpha
    ? Uint8Array.from(band(channels - 1), (alpha) => (depth === 16 ? alpha >> 8 : alpha))
    : undefined
  return { width, height, bands, opacity }
}
