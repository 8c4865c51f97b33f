import { DatasetType } from '../../codes/DatasetType'
import { DataError } from '../DataError'
import { emptyCell } from '../geopackage/rasterSchema'
import type { Companion } from '../index/Companion'
import { QuickWay, type Way } from '../QuickWay'
import { quoteName } from '../quoteName'
import type { Database } from '../storage/Database'
import { wayBetween } from '../systemWay'
import type { Table } from '../Table'
import type { CellWindow, RasterBlock, RasterQuery } from '../types'
import type { Cells } from './Cells'
import { decodeTile } from './decodeTile'
import { describeRaster, type Level, type RasterDescription } from './describeRaster'
import { encodePng } from './png'
import { encodeTiff } from './tiff'

/** Tiles kept unpacked: a screen full and its neighbours. */
const tilesKept = 64
/** A raster of at most so many cells is shown at any scale without a pyramid. */
const seenAtOnce = 1024 * 1024

type Ranges = [least: number, greatest: number][]

/** A picture or grid of an open file, tile by tile. */
export class Raster {
  readonly #db: Database
  readonly #companion: Companion
  readonly #table: Table
  readonly #isPicture: boolean
  #about: RasterDescription
  readonly #tiles = new Map<string, Promise<Float32Array[] | undefined>>()
  #ranges: Promise<Ranges> | undefined
  /** The companion holds the levels that the data file doesn't. */
  #hasPyramid = false

  constructor(db: Database, companion: Companion, table: Table) {
    this.#db = db
    this.#companion = companion
    this.#table = table
    this.#isPicture = table.kind === DatasetType.IMAGE
    this.#about = describeRaster(db, table)
  }

  /** A window resampled to the asked size: each pixel gets the cell that its middle lies in. */
  async read(query: RasterQuery): Promise<RasterBlock> {
    const { width, height, bounds, crs } = query
    const ranges = await this.#prepared()
    const about = this.#about
    const step = (bounds.right - bounds.left) / width
    const exact = wayBetween(crs, this.#table.crs)
    const level = this.#levelFor(cellSize(exact, bounds, step))
    const way = new QuickWay(exact, bounds, level.cellWidth / 8)
    const columns = new Int32Array(width * height).fill(-1)
    const rows = new Int32Array(width * height)
    const across = Math.ceil((about.bounds.right - about.left) / level.cellWidth - 1e-6)
    const down = Math.ceil((about.top - about.bounds.bottom) / level.cellHeight - 1e-6)
    const wanted = new Map<number, Float32Array[] | undefined>()
    const tilesAcross = Math.ceil(across / level.tileWidth)
    for (let i = 0; i < columns.length; i++) {
      way.move(
        bounds.left + ((i % width) + 0.5) * step,
        bounds.top - (Math.floor(i / width) + 0.5) * ((bounds.top - bounds.bottom) / height),
      )
      const column = Math.floor((way.x - about.left) / level.cellWidth)
      const row = Math.floor((about.top - way.y) / level.cellHeight)
      if (!(column >= 0 && row >= 0 && column < across && row < down)) continue
      columns[i] = column
      rows[i] = row
      wanted.set(
        Math.floor(row / level.tileHeight) * tilesAcross + Math.floor(column / level.tileWidth),
        undefined,
      )
    }
    await Promise.all(
      [...wanted.keys()].map(async (place) => {
        wanted.set(place, await this.#tile(level, place % tilesAcross, Math.floor(place / tilesAcross)))
      }),
    )
    const bands = ranges.map(() => new Float32Array(width * height).fill(Number.NaN))
    for (let i = 0; i < columns.length; i++) {
      const [column, row] = [columns[i]!, rows[i]!]
      if (column < 0) continue
      const tile = wanted.get(
        Math.floor(row / level.tileHeight) * tilesAcross + Math.floor(column / level.tileWidth),
      )
      if (!tile) continue
      const at = (row % level.tileHeight) * level.tileWidth + (column % level.tileWidth)
      for (let band = 0; band < bands.length; band++) bands[band]![i] = (tile[band] ?? tile[0]!)[at]!
    }
    return { width, height, bands, ranges }
  }

  /**
   * Packs the cells of a window into the tiles that it meets. What comes back is written by the one who owns the
   * file, in one transaction.
   */
  async pack(window: CellWindow, bands: Float32Array[]): Promise<() => void> {
    const level = this.#about.levels.at(-1)!
    const { tileWidth, tileHeight } = level
    const packed: { column: number; row: number; tile: Float32Array[]; data: Uint8Array[] }[] = []
    const lastRow = window.row + window.height - 1
    const lastColumn = window.column + window.width - 1
    for (let row = Math.floor(window.row / tileHeight); row * tileHeight <= lastRow; row++)
      for (let column = Math.floor(window.column / tileWidth); column * tileWidth <= lastColumn; column++) {
        const old = await this.#tile(level, column, row)
        const tile = bands.map((_, band) => old?.[band]?.slice() ?? emptyTile(level))
        for (let y = 0; y < tileHeight; y++)
          for (let x = 0; x < tileWidth; x++) {
            const [wx, wy] = [column * tileWidth + x - window.column, row * tileHeight + y - window.row]
            if (wx < 0 || wy < 0 || wx >= window.width || wy >= window.height) continue
            bands.forEach((values, band) => {
              tile[band]![y * tileWidth + x] = values[wy * window.width + wx]!
            })
          }
        packed.push({ column, row, tile, data: await this.#encode(level, tile) })
      }
    return () => {
      for (const { column, row, tile, data } of packed)
        data.forEach((bytes, band) => {
          this.#store(this.#about.tables[band]!, level.zoom, column, row, bytes, tile[band]!)
        })
      this.#tiles.clear()
      this.#ranges = undefined
      this.#companion.remove(this.#table.name)
      this.#about = describeRaster(this.#db, this.#table)
    }
  }

  /** Makes pyramid and statistics anew. */
  async rebuild(): Promise<void> {
    this.#companion.remove(this.#table.name)
    this.#tiles.clear()
    this.#ranges = undefined
    await this.#prepared()
  }

  get size(): { width: number; height: number; bands: number } {
    const { width, height, bands } = this.#about
    return { width, height, bands }
  }

  #store(
    table: string,
    zoom: number,
    column: number,
    row: number,
    data: Uint8Array,
    cells: Float32Array,
  ): void {
    const place = [zoom, column, row]
    const where = 'zoom_level = ? AND tile_column = ? AND tile_row = ?'
    const id = this.#db.value(`SELECT id FROM ${quoteName(table)} WHERE ${where}`, place)
    if (id === undefined)
      this.#db.run(
        `INSERT INTO ${quoteName(table)} (zoom_level, tile_column, tile_row, tile_data) VALUES (?, ?, ?, ?)`,
        [...place, data],
      )
    else this.#db.run(`UPDATE ${quoteName(table)} SET tile_data = ? WHERE id = ?`, [data, id])
    if (this.#isPicture) return
    const [least, greatest, mean, deviation] = summary(cells)
    this.#db.run(
      `INSERT OR REPLACE INTO gpkg_2d_gridded_tile_ancillary (tpudt_name, tpudt_id, min, max, mean, std_dev)
       VALUES (?, ?, ?, ?, ?, ?)`,
      [table, id ?? this.#db.lastId, least, greatest, mean, deviation],
    )
  }

  /** The coarsest level that still shows a cell for each pixel. */
  #levelFor(size: number): Level {
    const { levels } = this.#about
    const usable = levels.filter(({ isStored }) => isStored || this.#hasPyramid)
    return usable.find(({ cellWidth }) => cellWidth <= size * 1.001) ?? levels.at(-1)!
  }

  /** The bands of a tile as values; undefined where there is none. */
  #tile(level: Level, column: number, row: number): Promise<Float32Array[] | undefined> {
    const name = `${level.zoom}/${column}/${row}`
    const tile = this.#tiles.get(name) ?? this.#readTile(level, column, row)
    this.#tiles.delete(name)
    this.#tiles.set(name, tile)
    tile.catch(() => this.#tiles.delete(name))
    if (this.#tiles.size > tilesKept) this.#tiles.delete(this.#tiles.keys().next().value!)
    return tile
  }

  async #readTile(level: Level, column: number, row: number): Promise<Float32Array[] | undefined> {
    const stored = this.#about.tables.map((table, band) =>
      level.isStored
        ? this.#db.value(
            `SELECT tile_data FROM ${quoteName(table)} WHERE zoom_level = ? AND tile_column = ? AND tile_row = ?`,
            [level.zoom, column, row],
          )
        : this.#companion.tile(this.#table.name, band, level.zoom, column, row),
    )
    if (!stored.some((bytes) => bytes instanceof Uint8Array)) return undefined
    const bands = await Promise.all(
      stored.map(async (bytes) =>
        bytes instanceof Uint8Array ? this.#values(await decodeTile(bytes)) : [emptyTile(level)],
      ),
    )
    return bands.flat()
  }

  #values({ bands, mask }: Cells): Float32Array[] {
    const { values } = this.#about
    return bands.map((band) => {
      const cells = Float32Array.from(band)
      for (let i = 0; i < cells.length; i++)
        if ((mask && !mask[i]) || (values && cells[i] === values.empty)) cells[i] = Number.NaN
        else if (values) cells[i] = cells[i]! * values.scale + values.offset
      return cells
    })
  }

  /** Pictures in one piece, grids band by band. */
  async #encode({ tileWidth, tileHeight }: Level, tile: Float32Array[]): Promise<Uint8Array[]> {
    if (!this.#isPicture)
      return tile.map((band) =>
        encodeTiff(
          tileWidth,
          tileHeight,
          band.map((value) => (Number.isNaN(value) ? emptyCell : value)),
        ),
      )
    const mask = Uint8Array.from(tile[0]!, (value) => Number(!Number.isNaN(value)))
    const bands = tile.map((band) =>
      Uint8Array.from(band, (value) => Math.min(255, Math.max(0, Math.round(value || 0)))),
    )
    const cells = { width: tileWidth, height: tileHeight, bands, mask: mask.includes(0) ? mask : undefined }
    return [await encodePng(cells)]
  }

  /** The value ranges; makes them, and the smaller copies, when they are missing. */
  #prepared(): Promise<Ranges> {
    if (!this.#ranges) {
      this.#ranges = this.#prepare()
      this.#ranges.catch(() => {
        this.#ranges = undefined
      })
    }
    return this.#ranges
  }

  async #prepare(): Promise<Ranges> {
    const kept = this.#companion.picture(this.#table.name)
    if (kept) {
      this.#hasPyramid = kept.hasPyramid
      return kept.ranges
    }
    const { levels, bands, width, height } = this.#about
    const finest = levels.length - 1
    const ranges: Ranges = Array.from({ length: bands }, () => [
      Number.POSITIVE_INFINITY,
      Number.NEGATIVE_INFINITY,
    ])
    await this.#eachTile(levels[finest]!, (tile) => {
      ranges.forEach((range, band) => {
        for (const value of tile[band] ?? tile[0]!) {
          if (value < range[0]) range[0] = value
          if (value > range[1]) range[1] = value
        }
      })
    })
    const found = ranges.map(([least, greatest]): [number, number] =>
      least <= greatest ? [least, greatest] : [0, 0],
    )
    try {
      if (width * height > seenAtOnce)
        for (let at = finest - 1; at >= 0; at--)
          if (!levels[at]!.isStored) await this.#shrink(levels[at + 1]!, levels[at]!)
      this.#hasPyramid = width * height > seenAtOnce
      this.#companion.keepPicture(this.#table.name, { ranges: found, hasPyramid: this.#hasPyramid })
    } catch (error) {
      // A full device shows the picture too, only slower.
      if (!(error instanceof DataError) || error.name !== 'NoRoom') throw error
      this.#hasPyramid = false
    }
    return found
  }

  #tileCounts(level: Level): { columns: number; rows: number } {
    const { left, top, bounds } = this.#about
    return {
      columns: Math.ceil((bounds.right - left) / level.cellWidth / level.tileWidth - 1e-6),
      rows: Math.ceil((top - bounds.bottom) / level.cellHeight / level.tileHeight - 1e-6),
    }
  }

  async #eachTile(level: Level, take: (tile: Float32Array[]) => void): Promise<void> {
    const { columns, rows } = this.#tileCounts(level)
    for (let row = 0; row < rows; row++)
      for (let column = 0; column < columns; column++) {
        const tile = await this.#tile(level, column, row)
        if (tile) take(tile)
      }
  }

  /** Makes a level out of the next finer one, a row of tiles at a time. */
  async #shrink(finer: Level, level: Level): Promise<void> {
    const { columns, rows } = this.#tileCounts(level)
    for (let row = 0; row < rows; row++) {
      const made: [band: number, column: number, data: Uint8Array][] = []
      for (let column = 0; column < columns; column++) {
        const tile = Array.from({ length: this.#about.bands }, () => emptyTile(level))
        let isEmpty = true
        for (const [dx, dy] of [
          [0, 0],
          [1, 0],
          [0, 1],
          [1, 1],
        ] as const) {
          const part = await this.#tile(finer, column * 2 + dx, row * 2 + dy)
          if (!part) continue
          isEmpty = false
          tile.forEach((band, index) => {
            shrinkInto(band, part[index] ?? part[0]!, level, dx, dy, this.#isPicture)
          })
        }
        if (isEmpty) continue
        const packed = await this.#encode(level, tile)
        made.push(...packed.map((data, band): (typeof made)[number] => [band, column, data]))
      }
      this.#companion.keepTiles(this.#table.name, level.zoom, row, made)
    }
  }
}

/**
 * Puts a finer tile into its quarter of a coarser one. A picture's pixels are mixed; of a grid's cells the first of
 * four stands for all, so that classes stay what they are.
 */
function shrinkInto(
  target: Float32Array,
  part: Float32Array,
  { tileWidth, tileHeight }: Level,
  dx: number,
  dy: number,
  mixes: boolean,
): void {
  for (let y = 0; y < tileHeight / 2; y++)
    for (let x = 0; x < tileWidth / 2; x++) {
      const from = y * 2 * tileWidth + x * 2
      const mixed =
        (part[from]! + part[from + 1]! + part[from + tileWidth]! + part[from + tileWidth + 1]!) / 4
      const to = (y + (dy * tileHeight) / 2) * tileWidth + x + (dx * tileWidth) / 2
      target[to] = mixes && !Number.isNaN(mixed) ? mixed : part[from]!
    }
}

/** Width of a pixel in the raster's own units, in the middle of the picture. */
function cellSize(way: Way, { left, right, bottom, top }: RasterQuery['bounds'], step: number): number {
  const middle = [(left + right) / 2, (bottom + top) / 2]
  const [from, to] = [middle, [middle[0]! + step, middle[1]!]].map((position) =>
    way ? way(position) : position,
  )
  const size = Math.hypot(to![0]! - from![0]!, to![1]! - from![1]!)
  return Number.isFinite(size) && size > 0 ? size : Number.POSITIVE_INFINITY
}

const emptyTile = ({ tileWidth, tileHeight }: Level) =>
  new Float32Array(tileWidth * tileHeight).fill(Number.NaN)

function summary(cells: Float32Array): (number | null)[] {
  let [count, sum, squares] = [0, 0, 0]
  let [least, greatest] = [Number.POSITIVE_INFINITY, Number.NEGATIVE_INFINITY]
  for (const value of cells) {
    if (Number.isNaN(value)) continue
    count++
    sum += value
    squares += value * value
    if (value < least) least = value
    if (value > greatest) greatest = value
  }
  if (count === 0) return [null, null, null, null]
  const mean = sum / count
  return [least, greatest, mean, Math.sqrt(Math.max(0, squares / count - mean * mean))]
}
