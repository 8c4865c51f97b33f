import { decodeTile } from '../../raster/decodeTile'
import { isSheer } from '../../raster/RasterTiles'

/** A tile as a TIFF file keeps it. */
export interface PackedTile {
  cells: Uint8Array<ArrayBuffer>
  /** One bit for each pixel; absent when all of the picture that lies in the tile is seen. */
  mask?: Uint8Array<ArrayBuffer>
  /** Some pixels hide only a part of what lies below them, and a mask can't say that. */
  needsAlpha?: boolean
}

/** What of a tile belongs to the picture, from its upper left corner on. */
export interface TilePart {
  width: number
  height: number
}

/**
 * Turns a tile of a data file into one of a TIFF file. With `alpha`, a further band says how much is seen of each pixel, else a
 * mask whether anything is.
 */
export async function packTile(
  picture: Uint8Array,
  bands: number,
  part: TilePart,
  withAlpha: boolean,
): Promise<PackedTile> {
  const { width, height, bands: found, opacity } = await decodeTile(picture)
  if (!withAlpha && opacity && isSheer(opacity)) return { cells: new Uint8Array(), needsAlpha: true }
  const colours = Array.from({ length: bands }, (_, band) => found[band] ?? found[0]!)
  const all = withAlpha ? [...colours, opacity ?? new Uint8Array(width * height).fill(255)] : colours
  const cells = new Uint8Array(width * height * all.length)
  for (const [band, values] of all.entries())
    for (let i = 0, at = band; i < width * height; i++, at += all.length) cells[at] = values[i]!
  const packed = await deflated(cells)
  if (withAlpha || !opacity || !hides(opacity, width, part)) return { cells: packed }
  const bits = new Uint8Array((width * height) / 8)
  for (let i = 0; i < opacity.length; i++) if (opacity[i]) bits[i >> 3]! |= 128 >> (i & 7)
  return { cells: packed, mask: await deflated(bits) }
}

export async function deflated(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const packed = new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate'))
  return new Uint8Array(await new Response(packed).arrayBuffer())
}

function hides(opacity: Uint8Array, across: number, { width, height }: TilePart): boolean {
  for (let row = 0; row < height; row++)
    if (opacity.subarray(row * across, row * across + width).includes(0)) return true
  return false
}
