/**
 * Writes a picture of a data file as a TIFF file. Its tiles go over one by one, several at a time; how the file describes
 * the picture and its place is taken from a small piece that the library for other formats has written.
 */
import { inOrder } from '@/platform/inOrder'
import type { DataFile } from '../../DataFile'
import { quoteName } from '../../quoteName'
import { describeRaster } from '../../raster/describeRaster'
import type { Table } from '../../Table'
import type { ByteStore } from '../CachedFile'
import {
  type Directories,
  type Directory,
  numbersOf,
  placesEntry,
  shortEntry,
  shortsEntry,
  writeDirectories,
  writeHead,
} from './directories'
import { deflated, type packTile } from './packTile'
import { tags } from './tags'

type Pack = typeof packTile

const headSize = 16
/** Colours are those of the pixel alone, whatever is seen of it. */
const alphaBeside = 2
const largestSmall = 2 ** 32 - 2 ** 26
/** Tiles that are packed at a time. */
const atOnce = 64

/** Other programs may cut their pictures elsewhere. */
export function hasWholeTiles(file: DataFile, table: Table): boolean {
  const { left, top, bounds, levels, tables, values } = describeRaster(file.db, table)
  const { tileWidth, tileHeight } = levels.at(-1)!
  const isAligned = left === bounds.left && top === bounds.top
  return isAligned && !values && tables.length === 1 && tileWidth === tileHeight && tileWidth % 16 === 0
}

/**
 * `piece` describes the upper left corner of the same picture, and then its mask. Few pictures need `alpha`: whether one does
 * shows on the way, and then all is written anew.
 */
export async function writePicture(
  file: DataFile,
  table: Table,
  piece: Directories,
  target: ByteStore,
  pack: Pack,
  alpha = false,
): Promise<void> {
  const { width, height, bands, levels } = describeRaster(file.db, table)
  const { tileWidth: tileSide } = levels.at(-1)!
  const samples = bands + Number(alpha)
  const [columns, rows] = [Math.ceil(width / tileSide), Math.ceil(height / tileSide)]
  const sql = `SELECT tile_data FROM ${quoteName(table.name)} WHERE zoom_level = ? AND tile_column = ? AND tile_row = ?`
  let end = headSize
  const put = (bytes: Uint8Array) => {
    const place = { at: end, length: bytes.length }
    target.write!(bytes, end)
    end += bytes.length + (bytes.length % 2)
    return place
  }
  const blank = put(await deflated(new Uint8Array(tileSide * tileSide * samples)))
  const [hidden, seen] = [0, 255].map((bits) => new Uint8Array((tileSide * tileSide) / 8).fill(bits))
  const [none, all] = [put(await deflated(hidden!)), put(await deflated(seen!))]

  const cells: (typeof blank)[] = []
  const masks: (typeof blank)[] = []
  const packAt = async (number: number) => {
    const [column, row] = [number % columns, Math.floor(number / columns)]
    const picture = file.db.value(sql, [levels.at(-1)!.zoom, column, row])
    if (!(picture instanceof Uint8Array)) return undefined
    const part = {
      width: Math.min(tileSide, width - column * tileSide),
      height: Math.min(tileSide, height - row * tileSide),
    }
    return pack(picture, bands, part, alpha)
  }
  for await (const tile of inOrder(columns * rows, atOnce, packAt)) {
    if (tile?.needsAlpha) {
      target.truncate?.(0)
      return writePicture(file, table, piece, target, pack, true)
    }
    cells.push(tile ? put(tile.cells) : blank)
    masks.push(tile ? (tile.mask ? put(tile.mask) : all) : none)
  }

  const isLarge = end > largestSmall
  const { isLittle } = piece
  const whole = (directory: Directory, tiles: (typeof blank)[]): Directory => {
    const entry = (values: number[]) => placesEntry(values, isLittle, isLarge)
    return new Map([
      ...directory,
      [tags.width, entry([width])],
      [tags.height, entry([height])],
      [tags.tileWidth, entry([tileSide])],
      [tags.tileHeight, entry([tileSide])],
      [tags.tileOffsets, entry(tiles.map(({ at }) => at))],
      [tags.tileLengths, entry(tiles.map(({ length }) => length))],
    ])
  }
  const [picture, mask] = piece.list as [Directory, Directory]
  const list = [whole(alpha ? withAlpha(picture, samples, isLittle) : picture, cells)]
  if (!alpha && masks.some((place) => place !== all)) list.push(whole(mask, masks))
  const start = Math.ceil(end / 8) * 8
  target.write!(writeDirectories({ isLittle, list }, start, isLarge), start)
  target.write!(writeHead(start, isLittle, isLarge), 0)
}

/** The same picture with a further band that says how much is seen of each pixel. */
function withAlpha(picture: Directory, samples: number, isLittle: boolean): Directory {
  const forEach = (value: number) => shortsEntry(Array(samples).fill(value), isLittle)
  const [format = 1] = numbersOf(picture, tags.formats, isLittle)
  return new Map([
    ...picture,
    [tags.samples, shortEntry(samples, isLittle)],
    [tags.bits, forEach(8)],
    [tags.formats, forEach(format)],
    [tags.furtherSamples, shortEntry(alphaBeside, isLittle)],
  ])
}
