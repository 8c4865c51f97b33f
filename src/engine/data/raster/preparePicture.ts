import { inOrder } from '@/platform/inOrder'
import { startTileWorkers } from '../../worker/startTileWorkers'
import { DataError } from '../DataError'
import type { PictureNotes } from '../index/Companion'
import type { CellValues } from '../types'
import type { Level } from './describeRaster'
import { emptyBand, type RasterTiles, type Tile } from './RasterTiles'
import { quarters, type shrinkPicture } from './shrinkPicture'

/** A raster of at most so many cells is shown at any scale without smaller copies. */
const seenAtOnce = 512 * 512
/** Grows when older smaller copies no longer serve. */
export const pictureForm = 2
/** Tiles of a picture that are made at a time: more than there are processors. */
const atOnce = 12

/**
 * Finds the value ranges of a raster and makes the smaller copies that its file lacks; all of it is kept. `tell` hears
 * of each row of tiles which share is done, and may throw to end the work.
 */
export async function preparePicture(
  tiles: RasterTiles,
  tell: (share: number) => void = () => {},
): Promise<PictureNotes> {
  const { levels, width, height, bands } = tiles.about
  const ranges = noRanges(bands)
  const finest = levels.length - 1
  const missing =
    width * height > seenAtOnce ? levels.slice(0, finest).filter(({ isStored }) => !isStored) : []
  let hasPyramid = width * height > seenAtOnce
  let isSeen = false
  const count = (level: Level) => tiles.counts(level).columns * tiles.counts(level).rows
  const all = missing.reduce((sum, level) => sum + count(level), 0)
  let done = 0
  const countRow = (columns: number) => {
    done += columns
    tell(done / all)
  }
  const makers = tiles.isPicture && missing.length > 0 ? startTileWorkers(all) : undefined
  try {
    for (const level of missing.reverse()) {
      const finer = levels[levels.indexOf(level) + 1]!
      // The first copy looks at every full tile, and so finds the ranges on its way.
      const isFirst = finer === levels[finest]
      if (makers) {
        const found = await shrinkColours(tiles, finer, level, countRow, makers.shrinkPicture)
        if (isFirst) ranges.splice(0, bands, ...found)
      } else {
        const note = isFirst ? (tile: Tile) => widen(ranges, tile) : undefined
        await shrink(tiles, finer, level, countRow, note)
      }
      isSeen ||= isFirst
    }
  } catch (error) {
    // A full device shows the picture too, only slower.
    if (!(error instanceof DataError) || error.name !== 'NoRoom') throw error
    hasPyramid = false
  } finally {
    makers?.end()
  }
  if (!isSeen) await look(tiles, levels[finest]!, (tile) => widen(ranges, tile))
  const found = ranges.map(([least, greatest]): [number, number] =>
    least <= greatest ? [least, greatest] : [0, 0],
  )
  const notes = { ranges: found, hasPyramid, form: pictureForm }
  if (hasPyramid || missing.length === 0) tiles.keepNotes(notes)
  return notes
}

const noRanges = (bands: number) =>
  Array.from({ length: bands }, (): [number, number] => [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY])

async function look(tiles: RasterTiles, level: Level, take: (tile: Tile) => void): Promise<void> {
  const { columns, rows } = tiles.counts(level)
  for (let place = 0; place < columns * rows; place++) {
    const tile = await tiles.read(level, place % columns, Math.floor(place / columns))
    if (tile) take(tile)
  }
}

function widen(ranges: PictureNotes['ranges'], tile: Tile): void {
  ranges.forEach((range, band) => {
    for (const value of tile[band]!) {
      if (value < range[0]) range[0] = value
      if (value > range[1]) range[1] = value
    }
  })
}

/** Makes a level of a picture out of the next finer one, and answers the ranges of that. */
async function shrinkColours(
  tiles: RasterTiles,
  finer: Level,
  level: Level,
  countRow: (columns: number) => void,
  make: typeof shrinkPicture,
): Promise<PictureNotes['ranges']> {
  const { columns, rows } = tiles.counts(level)
  const ranges = noRanges(tiles.about.bands)
  const makeAt = async (place: number) => {
    const [column, row] = [place % columns, Math.floor(place / columns)]
    const parts = quarters.map(([dx, dy]) => tiles.packed(finer, column * 2 + dx, row * 2 + dy)[0])
    if (parts.some(Boolean)) return make(parts, level.tileWidth, level.tileHeight)
  }
  let made: [band: number, column: number, data: Uint8Array][] = []
  let place = 0
  for await (const tile of inOrder(columns * rows, atOnce, makeAt)) {
    const [column, row] = [place % columns, Math.floor(place / columns)]
    place++
    if (tile) made.push([0, column, tile.data])
    for (const [band, range] of ranges.entries()) {
      const [least, greatest] = tile?.ranges[band] ?? range
      range[0] = Math.min(range[0], least)
      range[1] = Math.max(range[1], greatest)
    }
    if (column < columns - 1) continue
    tiles.keepRow(level, row, made)
    countRow(columns)
    made = []
  }
  return ranges
}

/** Makes a level of a grid out of the next finer one, a row of tiles at a time. */
async function shrink(
  tiles: RasterTiles,
  finer: Level,
  level: Level,
  countRow: (columns: number) => void,
  note?: (tile: Tile) => void,
): Promise<void> {
  const { columns, rows } = tiles.counts(level)
  for (let row = 0; row < rows; row++) {
    const made: [band: number, column: number, data: Uint8Array][] = []
    for (let column = 0; column < columns; column++) {
      const parts = await Promise.all(
        quarters.map(([dx, dy]) => tiles.read(finer, column * 2 + dx, row * 2 + dy)),
      )
      if (!parts.some(Boolean)) continue
      const tile = Array.from({ length: tiles.about.bands }, () => emptyBand(level))
      parts.forEach((part, quarter) => {
        if (!part) return
        note?.(part)
        const [dx, dy] = quarters[quarter]!
        tile.forEach((band, index) => {
          shrinkInto(band, part[index]!, level, dx, dy)
        })
      })
      const packed = await tiles.pack(level, tile)
      made.push(...packed.map((data, band): (typeof made)[number] => [band, column, data]))
    }
    tiles.keepRow(level, row, made)
    countRow(columns)
  }
}

/** Puts a finer tile into its quarter of a coarser one. The first of four cells stands for all, so that classes stay what they are. */
function shrinkInto(
  target: CellValues,
  part: CellValues,
  { tileWidth, tileHeight }: Level,
  dx: number,
  dy: number,
): void {
  for (let y = 0; y < tileHeight / 2; y++)
    for (let x = 0; x < tileWidth / 2; x++)
      target[(y + (dy * tileHeight) / 2) * tileWidth + x + (dx * tileWidth) / 2] =
        part[y * 2 * tileWidth + x * 2]!
}
