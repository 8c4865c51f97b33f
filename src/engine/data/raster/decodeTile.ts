import { DataError } from '../DataError'
import type { Cells, Pixels } from './Cells'
import { decodePng, isDeepPng, isPng, pixelsOf } from './png'
import { sheet } from './sheet'
import { decodeTiff, isTiff } from './tiff'

/** Reads a tile of whatever kind a file may hold: ordinary pictures by the browser, values to the last bit by us. */
export async function decodeTile(bytes: Uint8Array): Promise<Cells> {
  if (isTiff(bytes)) return decodeTiff(bytes)
  if (isPng(bytes) && (isDeepPng(bytes) || !hasBrowser())) return decodePng(bytes)
  const { width, height, pixels } = await pixelsIn(bytes)
  const band = (place: number) => {
    const values = new Uint8Array(pixels.length)
    for (let i = 0; i < values.length; i++) values[i] = pixels[i]! >>> place
    return values
  }
  const opacity = band(24)
  const isWhole = opacity.every((part) => part === 255)
  return { width, height, bands: [0, 8, 16].map(band), opacity: isWhole ? undefined : opacity }
}

/** Reads a tile of a picture in one piece. */
export async function decodePixels(bytes: Uint8Array): Promise<Pixels> {
  return hasBrowser() && !(isPng(bytes) && isDeepPng(bytes))
    ? pixelsIn(bytes)
    : pixelsOf(await decodeTile(bytes))
}

/** As the browser reads it, with its colours as they are. */
async function openPicture(bytes: Uint8Array): Promise<ImageBitmap> {
  if (!hasBrowser()) throw new DataError('WrongKind', 'This picture needs a browser')
  try {
    return await createImageBitmap(new Blob([bytes.slice()]), { colorSpaceConversion: 'none' })
  } catch (cause) {
    throw new DataError('Damaged', 'A picture is damaged', { cause })
  }
}

const hasBrowser = () => typeof createImageBitmap === 'function'

async function pixelsIn(bytes: Uint8Array): Promise<Pixels> {
  const picture = await openPicture(bytes)
  const { width, height } = picture
  const drawn = sheet(width, height)
  drawn.drawImage(picture, 0, 0)
  picture.close()
  return { width, height, pixels: new Uint32Array(drawn.getImageData(0, 0, width, height).data.buffer) }
}
