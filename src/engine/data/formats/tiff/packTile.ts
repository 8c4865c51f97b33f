import { decodeTile } from '../../raster/decodeTile'

/** A tile as a TIFF file keeps it. */
export interface PackedTile {
  cells: Uint8Array<ArrayBuffer>
  /** One bit for each pixel; absent when all of the picture that lies in the tile is seen. */
  mask?: Uint8Array<ArrayBuffer>
}

/** What of a tile belongs to the picture, from its upper left corner on. */
export interface TilePart {
  width: number
  height: number
}

/** Turns a tile of a data file into one of a TIFF file. */
export async function packTile(picture: Uint8Array, bands: number, part: TilePart): Promise<PackedTile> {
  const { width, height, bands: found, mask } = await decodeTile(picture)
  const cells = new Uint8Array(width * height * bands)
  for (let band = 0; band < bands; band++) {
    const values = found[band]!
    for (let i = 0, at = band; i < width * height; i++, at += bands) cells[at] = values[i]!
  }
  const packed = await deflated(cells)
  if (!mask || !hides(mask, width, part)) return { cells: packed }
  const bits = new Uint8Array((width * height) / 8)
  for (let i = 0; i < mask.length; i++) if (mask[i]) bits[i >> 3]! |= 128 >> (i & 7)
  return { cells: packed, mask: await deflated(bits) }
}

export async function deflated(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  const packed = new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate'))
  return new Uint8Array(await new Response(packed).arrayBuffer())
}

function hides(mask: Uint8Array, across: number, { width, height }: TilePart): boolean {
  for (let row = 0; row < height; row++)
    if (mask.subarray(row * across, row * across + width).includes(0)) return true
  return false
}
