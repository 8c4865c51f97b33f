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
  const { data } = canvas.getImageData(0, 0, width, height)
  const bands = [0, 1, 2].map(() => new Uint8Array(width * height))
  const mask = new Uint8Array(width * height)
  for (let i = 0, at = 0; i < mask.length; i++) {
    for (const band of bands) band[i] = data[at++]!
    mask[i] = data[at++]! > 127 ? 1 : 0
  }
  return { width, height, bands, mask }
}
