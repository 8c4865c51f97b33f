import type { Cells } from '../raster/Cells'
import { usualSide as side } from '../raster/createRaster'
import type { PackedTile } from '../raster/RasterTiles'

/** Packs the tiles that a part of a picture covers, whose upper left corner is that of a tile. */
export async function packTiles(
  cells: Cells,
  corner: { column: number; row: number },
  pack: (tile: Cells) => Promise<Uint8Array>,
): Promise<PackedTile[]> {
  const columns = Math.ceil(cells.width / side)
  const count = columns * Math.ceil(cells.height / side)
  const tiles = Array.from({ length: count }, async (_, place) => {
    const [x, y] = [place % columns, Math.floor(place / columns)]
    const tile = cutTile(cells, x * side, y * side)
    return tile && { column: corner.column / side + x, row: corner.row / side + y, data: await pack(tile) }
  })
  return (await Promise.all(tiles)).filter((tile) => tile !== undefined)
}

/** Undefined where nothing is seen: most of a huge picture may be empty, and then takes no room. */
function cutTile({ width, height, bands, opacity }: Cells, left: number, top: number): Cells | undefined {
  const [across, down] = [Math.min(side, width - left), Math.min(side, height - top)]
  const cut = (cells: Cells['bands'][number]) => {
    const tile = new Uint8Array(side * side)
    for (let row = 0; row < down; row++) {
      const start = (top + row) * width + left
      tile.set(cells.subarray(start, start + across), row * side)
    }
    return tile
  }
  const isWhole = across === side && down === side
  const seen = opacity || !isWhole ? cut(opacity ?? new Uint8Array(width * height).fill(255)) : undefined
  if (seen?.every((part) => part === 0)) return undefined
  return { width: side, height: side, bands: bands.map(cut), opacity: seen }
}
