import { inOrder } from '@/platform/inOrder'
import { startTileWorkers } from '../../worker/startTileWorkers'
import type { DataFile } from '../DataFile'
import { isComplete } from '../raster/jpeg'
import type { PackedTile } from '../raster/RasterTiles'
import type { Table } from '../Table'
import type { CellWindow } from '../types'
import type { PhotoTiles } from './tiff/photoTiles'

interface Photo {
  tiles: PhotoTiles
  width: number
  height: number
  /** The colour, band by band, that stands for none. */
  empty?: number[] | undefined
  /** For each cell of a window 0 where it is hidden; absent when none is. */
  maskOf?(window: CellWindow): Uint8Array
}

/** Tiles that are looked through at a time, and those that are written at a time. */
const [atOnce, together] = [24, 256]

/** Fills a new dataset with the tiles of a photo as they come, except for what is hidden. */
export async function takePhoto(
  { tiles, width, height, empty, maskOf }: Photo,
  into: DataFile,
  table: Table,
  onProgress: (share: number) => void,
): Promise<void> {
  const { side } = tiles
  const columns = Math.ceil(width / side)
  const count = columns * Math.ceil(height / side)
  let workers: ReturnType<typeof startTileWorkers> | undefined
  const look = async (place: number): Promise<PackedTile | undefined> => {
    const [column, row] = [place % columns, Math.floor(place / columns)]
    const photo = tiles.at(column, row)
    if (!photo) return undefined
    const part = {
      width: Math.min(side, width - column * side),
      height: Math.min(side, height - row * side),
    }
    const mask = maskOf?.({ column: column * side, row: row * side, ...part })
    const isSeen = part.width === side && part.height === side && !mask?.includes(0) && !empty
    if (isSeen && isComplete(photo, side, side)) return { column, row, data: photo }
    workers ??= startTileWorkers(count)
    const data = await workers.visiblePart(photo, side, { part, mask, empty })
    return data && { column, row, data }
  }
  try {
    let [done, found] = [0, [] as PackedTile[]]
    for await (const tile of inOrder(count, atOnce, look)) {
      done++
      if (tile) found.push(tile)
      if (found.length < together && done < count) continue
      await into.writePacked(table, found)
      found = []
      onProgress(done / count)
    }
  } finally {
    workers?.end()
  }
}
