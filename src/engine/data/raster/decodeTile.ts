import { DataError } from '../DataError'
import type { Cells } from './Cells'
import { decodePng, isPng } from './png'
import { decodeTiff, isTiff } from './tiff'

/** Reads a tile of whatever kind a file may hold: exactly where it is exact, else by the browser. */
export async function decodeTile(bytes: Uint8Array): Promise<Cells> {
  if (isTiff(bytes)) return decodeTiff(bytes)
  const exact = isPng(bytes) ? await decodePng(bytes) : undefined
  if (exact) return exact
  if (typeof createImageBitmap !== 'function')
    throw new DataError('WrongKind', 'This picture needs a browser')
  const picture = await createImageBitmap(new Blob([bytes.slice()])).catch((cause) => {
    throw new DataError('Damaged', 'A picture is damaged', { cause })
  })
  const { width, height } = picture
  const canvas = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  canvas.drawImage(picture, 0, 0)
  const { data } = canvas.getImageData(0, 0, width, height)
  const channel = (offset: number) =>
    Uint8Array.from({ length: width * height }, (_, i) => data[i * 4 + offset]!)
  return {
    width,
    height,
    bands: [0, 1, 2].map(channel),
    mask: channel(3).map((alpha) => Number(alpha > 127)),
  }
}
