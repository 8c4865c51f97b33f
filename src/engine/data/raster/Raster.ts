import { createQueue } from '@/platform/queue'
import { transformer } from '../../geometry/crs'
import { DataError } from '../DataError'
import type { Companion, PictureNotes } from '../index/Companion'
import { QuickWay, type Way } from '../QuickWay'
import type { Database } from '../storage/Database'
import type { Table } from '../Table'
import type { CellValues, CellWindow, DatasetInfo, RasterBlock, RasterQuery } from '../types'
import type { Level } from './describeRaster'
import { pictureForm, preparePicture } from './preparePicture'
import { noValues, type PackedTile, RasterTiles, roomFor, type Tile } from './RasterTiles'

/** How much is seen of an ordinary cell. */
const wholly = 255

/** A large window never has all of its tiles in memory. */
const tilesAtOnce = 16

/** A picture or grid of an open file. */
export class Raster {
  readonly #db: Database
  readonly #companion: Companion
  readonly #table: Table
  readonly #tiles: RasterTiles
  #notes: Promise<PictureNotes> | undefined
  /** Writing and preparing happen one after another: windows that share a tile must not undo each other. */
  readonly #inTurn = createQueue()

  constructor(db: Database, companion: Companion, table: Table) {
    this.#db = db
    this.#companion = companion
    this.#table = table
    this.#tiles = new RasterTiles(db, companion, table)
  }

  get size(): NonNullable<DatasetInfo['raster']> {
    const { width, height, bands, classes } = this.#tiles.about
    return { width, height, bands, ...(classes && { classes }) }
  }

  /** A window resampled to the asked size: each pixel gets the cell that its middle lies in. */
  async read({ width, height, bounds, crs }: RasterQuery): Promise<RasterBlock> {
    const { ranges, hasPyramid } = await this.#prepared()
    const { left, top, levels, bounds: reach, classes } = this.#tiles.about
    const across = (bounds.right - bounds.left) / width
    const down = (bounds.top - bounds.bottom) / height
    const exact = transformer(crs, this.#table.crs)
    const size = cellSize(exact, bounds, across)
    // The coarsest level that still has a cell for each pixel. Thin lines of a picture would have gaps where cells are left
    // out, so there the level counts whose cells come closest to a pixel.
    const usable = levels.filter(({ isStored }) => isStored || hasPyramid)
    const level =
      usable.find(({ cellWidth }) => cellWidth <= size * (this.#tiles.isPicture ? Math.SQRT2 : 1.001)) ??
      levels.at(-1)!
    const { cellWidth, cellHeight, tileWidth, tileHeight } = level
    const columns = Math.ceil((reach.right - left) / cellWidth - 1e-6)
    const rows = Math.ceil((top - reach.bottom) / cellHeight - 1e-6)
    const tileColumns = Math.ceil(columns / tileWidth)

    /** For each pixel the number of its tile and its place in there; −1 outside. */
    const tileOf = new Int32Array(width * height).fill(-1)
    const placeOf = new Int32Array(width * height)
    const way = new QuickWay(exact, bounds, cellWidth / 8)
    for (let i = 0; i < tileOf.length; i++) {
      way.move(bounds.left + ((i % width) + 0.5) * across, bounds.top - (Math.floor(i / width) + 0.5) * down)
      const column = Math.floor((way.x - left) / cellWidth)
      const row = Math.floor((top - way.y) / cellHeight)
      if (!(column >= 0 && row >= 0 && column < columns && row < rows)) continue
      tileOf[i] = Math.floor(row / tileHeight) * tileColumns + Math.floor(column / tileWidth)
      placeOf[i] = (row % tileHeight) * tileWidth + (column % tileWidth)
    }
    const tiles: (Tile | undefined)[] = []
    await Promise.all(
      [...new Set(tileOf)].map(async (number) => {
        if (number < 0) return
        const tile = this.#tiles.read(level, number % tileColumns, Math.floor(number / tileColumns))
        tiles[number] = await tile
      }),
    )
    const bands = ranges.map((_, band) => {
      const values = roomFor(tiles, band, tileOf.length)
      for (let i = 0; i < values.length; i++) {
        const tile = tiles[tileOf[i]!]
        if (tile) values[i] = tile[band]![placeOf[i]!]!
      }
      return values
    })
    const block = { width, height, bands, ranges, ...(classes && { classes }) }
    if (!tiles.some((tile) => tile?.[ranges.length])) return block
    const opacity = new Uint8Array(tileOf.length)
    for (let i = 0; i < opacity.length; i++)
      opacity[i] = tiles[tileOf[i]!]?.[ranges.length]?.[placeOf[i]!] ?? wholly
    return { ...block, opacity }
  }

  /**
   * The cells of a window just as they are, band by band. Where a picture is seen through in part there is one more, which
   * says how much is seen, up to 255.
   */
  async cells(window: CellWindow): Promise<CellValues[]> {
    const { levels, hasDigits, bands: count } = this.#tiles.about
    const level = levels.at(-1)!
    const bands = Array.from({ length: count }, () => noValues(window.width * window.height, hasDigits))
    const places = tilesOf(window, level)
    const take = async ([column, row]: (typeof places)[number]) => {
      const tile = await this.#tiles.read(level, column, row)
      if (!tile) return
      if (tile.length > count) bands[count] ??= new Float32Array(window.width * window.height).fill(wholly)
      eachCell(level, column, row, window, (inTile, inWindow) => {
        for (let band = 0; band < tile.length; band++) bands[band]![inWindow] = tile[band]![inTile]!
      })
    }
    while (places.length > 0) await Promise.all(places.splice(0, tilesAtOnce).map(take))
    return bands
  }

  /** Whether some cells of this picture hide only a part of what lies below them. */
  isSheer(): Promise<boolean> {
    return this.#tiles.isSheer()
  }

  /** Writes a window of cells in one transaction. */
  write(window: CellWindow, bands: CellValues[]): Promise<void> {
    return this.#inTurn(async () => {
      this.#check(window, bands)
      const level = this.#tiles.about.levels.at(-1)!
      const packed: [column: number, row: number, data: Uint8Array[], tile: Tile][] = []
      for (const [column, row] of tilesOf(window, level)) {
        const old = await this.#tiles.read(level, column, row)
        const tile = Array.from({ length: Math.max(bands.length, old?.length ?? 0) }, (_, band) => {
          const cells = roomFor([bands, old], band, level.tileWidth * level.tileHeight)
          if (old?.[band]) cells.set(old[band])
          else if (band === this.#tiles.about.bands) cells.fill(wholly)
          return cells
        })
        eachCell(level, column, row, window, (inTile, inWindow) => {
          for (let band = 0; band < tile.length; band++)
            tile[band]![inTile] = bands[band]?.[inWindow] ?? wholly
        })
        // Most of a huge picture may be empty, and then takes no room.
        if (!old && tile[0]!.every(Number.isNaN) && tile.every((band) => band.every(Number.isNaN))) continue
        packed.push([column, row, await this.#tiles.pack(level, tile), tile])
      }
      this.#db.transaction(() => {
        for (const [column, row, data, tile] of packed) this.#tiles.store(level, column, row, data, tile)
      })
      this.#forget()
    })
  }

  /** Takes tiles of a picture over as they are packed, in one transaction. */
  writePacked(tiles: PackedTile[]): Promise<void> {
    return this.#inTurn(async () => {
      const level = this.#tiles.about.levels.at(-1)!
      this.#db.transaction(() => {
        for (const { column, row, data } of tiles) this.#tiles.store(level, column, row, [data], [])
      })
      this.#forget()
    })
  }

  #check({ column, row, width, height }: CellWindow, bands: CellValues[]): void {
    const { about, isPicture } = this.#tiles
    const isInside = column >= 0 && row >= 0 && column + width <= about.width && row + height <= about.height
    const further = bands.length - about.bands
    const isComplete = further === 0 || (isPicture && further === 1)
    if (isInside && isComplete && bands.every(({ length }) => length === width * height)) return
    throw new DataError('BadValue', `These cells don't fit into ${this.#table.name}`)
  }

  /** Makes the smaller copies and the value ranges anew. */
  async rebuild(tell?: (share: number) => void): Promise<void> {
    await this.#inTurn(async () => this.#forget())
    await this.#prepared(tell)
  }

  /** Work that is under way starts again, with the dataset that has its name now. */
  end(): void {
    this.#tiles.end()
  }

  #forget(): void {
    this.#companion.remove(this.#table.name)
    this.#tiles.refresh()
    this.#notes = undefined
  }

  #prepared(tell?: (share: number) => void): Promise<PictureNotes> {
    if (!this.#notes) {
      const { name, bands } = this.#table
      // What other programs had made was understood less well before.
      const serves = (kept?: PictureNotes) => kept && (bands > 0 || kept.form === pictureForm)
      const notes = this.#inTurn(async () => {
        const kept = this.#companion.picture(name)
        return kept && serves(kept) ? kept : preparePicture(this.#tiles, tell)
      })
      notes.catch(() => {
        this.#notes = undefined
      })
      this.#notes = notes
    }
    return this.#notes
  }
}

/** Column and row of each tile that a window meets. */
function tilesOf({ column, row, width, height }: CellWindow, { tileWidth, tileHeight }: Level) {
  const found: [column: number, row: number][] = []
  for (let y = Math.floor(row / tileHeight); y * tileHeight < row + height; y++)
    for (let x = Math.floor(column / tileWidth); x * tileWidth < column + width; x++) found.push([x, y])
  return found
}

/** Calls `take` with the places of each cell that a tile and a window share: in the tile, and in the window. */
function eachCell(
  { tileWidth, tileHeight }: Level,
  column: number,
  row: number,
  window: CellWindow,
  take: (inTile: number, inWindow: number) => void,
): void {
  const [left, top] = [column * tileWidth - window.column, row * tileHeight - window.row]
  const [fromX, toX] = [Math.max(0, -left), Math.min(tileWidth, window.width - left)]
  const toY = Math.min(tileHeight, window.height - top)
  for (let y = Math.max(0, -top); y < toY; y++)
    for (let x = fromX; x < toX; x++) take(y * tileWidth + x, (top + y) * window.width + left + x)
}

/** Width of a pixel in the raster's own units, in the middle of the picture. */
function cellSize(way: Way, { left, right, bottom, top }: RasterQuery['bounds'], step: number): number {
  const middle = [(left + right) / 2, (bottom + top) / 2]
  const ends = [middle, [middle[0]! + step, middle[1]!]]
  const [from, to] = way ? ends.map(way) : ends
  const size = Math.hypot(to![0]! - from![0]!, to![1]! - from![1]!)
  return Number.isFinite(size) && size > 0 ? size : Number.POSITIVE_INFINITY
}
