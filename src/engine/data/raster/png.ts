/** Pictures of whole numbers, exact to the last bit. */
import type { DecodedPng } from 'fast-png'
import { DataError } from '../DataError'
import type { Cells } from './Cells'

const signature = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]

export const isPng = (bytes: Uint8Array) => signature.every((byte, index) => bytes[index] === byte)

/** Sixteen bits for each value: more than a browser's canvas keeps. */
export const isDeepPng = (bytes: Uint8Array) => bytes[24] === 16

/** One or three bands of bytes; a mask becomes the alpha channel. A browser packs colours quicker than any library. */
export async function encodePng({ width, height, bands, mask }: Cells): Promise<Uint8Array<ArrayBuffer>> {
  const data = new Uint8ClampedArray(width * height * 4)
  const [red, green = red, blue = red] = bands
  for (let i = 0, at = 0; i < width * height; i++) {
    data[at++] = red![i]!
    data[at++] = green![i]!
    data[at++] = blue![i]!
    data[at++] = !mask || mask[i] ? 255 : 0
  }
  if (typeof OffscreenCanvas !== 'function') {
    const { encode } = await import('fast-png')
    return new Uint8Array(encode({ width, height, data }))
  }
  const canvas = new OffscreenCanvas(width, height)
  canvas.getContext('2d', { willReadFrequently: true })!.putImageData(new ImageData(data, width), 0, 0)
  return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/png' })).arrayBuffer())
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
  // What is half seen counts as seen.
  const mask = hasAlpha ? Uint8Array.from(band(channels - 1), (alpha) => alpha >> (depth - 1)) : undefined
  return { width, height, bands, mask }
}
