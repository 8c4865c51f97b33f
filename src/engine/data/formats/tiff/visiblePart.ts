import { DataError } from '../../DataError'
import { decodeTile } from '../../raster/decodeTile'
import { encodePng } from '../../raster/png'
import type { TilePart } from './packTile'

/** What nobody should see of a tile. */
export interface Hidden {
  /** From the upper left corner on, the part that belongs to the picture. */
  part: TilePart
  /** For each cell of that part 0 where it is hidden. */
  mask?: Uint8Array
  /** The colour, band by band, that stands for none. */
  empty?: number[]
}

/**
 * A photo without what is hidden of it: the same as it came where that is nothing, and undefined where it is all. Refuses one
 * that can't be shown.
 */
export async function visiblePart(
  photo: Uint8Array<ArrayBuffer>,
  side: number,
  { part, mask, empty }: Hidden,
): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const { width, height, bands } = await decodeTile(photo)
  if (width !== side || height !== side) throw new DataError('Damaged', 'A part of this picture is damaged')
  const opacity = new Uint8Array(width * height)
  let seen = 0
  for (let row = 0; row < part.height; row++)
    for (let column = 0; column < part.width; column++) {
      const cell = row * width + column
      if (mask?.[row * part.width + column] === 0) continue
      if (empty?.every((value, band) => bands[band]![cell] === value)) continue
      opacity[cell] = 255
      seen++
    }
  if (seen === width * height) return photo
  return seen === 0 ? undefined : encodePng({ width, height, bands, opacity })
}
