import { DataError } from '../DataError'
import type { Cells } from './Cells'
import { decodePng, isDeepPng, isPng } from './png'
import { decodeTiff, isTiff } from './tiff'

/** Reads a tile of whatever kind a file may hold: ordinary pictures by the browser, values to the last bit by us. */
export async function decodeTile(bytes: Uint8Array): Promise<Cells> {
  if (isTiff(bytes)) return decodeTiff(bytes)
  const hasBrowser = typeof createImageBitmap === 'function'
  if (isPng(bytes) && (isDeepPng(bytes) || !hasBrowser)) return decodePng(bytes)
  if (!hasBrowser) throw new DataError('WrongKind', 'This picture needs a browser')
  const options = { colorSpaceConversion: 'none' } as const
  const picture = await createImageBitmap(new Blob([bytes.slice()]), options).catch((cause) => {
    throw new DataError('Damaged', 'A picture is damaged', { cause })
  })
  const { width, height } = picture
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  canvas.drawImage(picture, 0, 0)
  picture.close()
  // Red is the lowest byte of each pixel.
  const pixels = new Uint32Array(canvas.getImageData(0, 0, width, height).data.buffer)
  const band = (place: number) => {
    const values = new Uint8Array(pixels.length)
    for (let i = 0; i < values.length; i++) values[i] = pixels[i]! >>> place
    return values
  }
  const mask = band(31)
  return { width, height, bands: [0, 8, 16].map(band), mask: mask.includes(0) ? mask : undefined }
}
