import { DatasetType } from '../../codes/DatasetType'
import { DataError } from '../DataError'
import { digitTable, emptyCell } from '../geopackage/rasterSchema'
import type { Companion, PictureNotes } from '../index/Companion'
import { quoteName } from '../quoteName'
import type { Database } from '../storage/Database'
import type { Table } from '../Table'
import type { CellValues } from '../types'
import type { Cells } from './Cells'
import { cellSummary } from './cellSummary'
import { decodeTile } from './decodeTile'
import { describeRaster, type Level, type RasterDescription } from './describeRaster'
import { isJpeg } from './jpeg'
import { encodePng, isOpaquePng, isPng } from './png'
import { encodeTiff } from './tiff'

/** Cells kept unpacked: a screen full and its neighbours. */
const cellsKept = 64 * 256 * 256

/**
 * The bands of a tile as values, rows from the top. NaN: no value. A picture that is seen through in part has one more:
 * how much is seen of each cell, up to 255.
 */
export type Tile = CellValues[]

/** The tiles of one picture or grid: full ones in the data file, smaller copies there or in its companion. */
export class RasterTiles {
  about: RasterDescription
  readonly isPicture: boolean
  readonly #db: Database
  readonly #companion: Companion
  readonly #table: Table
  readonly #kept = new Map<string, Promise<Tile | undefined>>()
  #isOver = false

  constructor(db: Database, companion: Companion, table: Table) {
    this.#db = db
    this.#companion = companion
    this.#table = table
    this.isPicture = table.kind === DatasetType.IMAGE
    this.about = describeRaster(db, table)
  }

  /** Undefined where there is none. */
  read(level: Level, column: number, row: number): Promise<Tile | undefined> {
    const name = `${level.zoom}/${column}/${row}`
    const tile = this.#kept.get(name) ?? this.#unpack(level, column, row)
    this.#kept.delete(name)
    this.#kept.set(name, tile)
    tile.catch(() => this.#kept.delete(name))
    if (this.#kept.size * level.tileWidth * level.tileHeight > cellsKept)
      this.#kept.delete(this.#kept.keys().next().value!)
    return tile
  }

  /** The dataset is gone, or another has its name: whoever still looks at this one hears so. */
  end(): void {
    this.#isOver = true
  }

  #refuseOver(): void {
    if (this.#isOver) throw new DataError('Stopped', `${this.#table.name} is another dataset now`)
  }

  /** Keeps a row of smaller copies beside the data file. */
  keepRow(level: Level, row: number, tiles: Parameters<Companion['keepTiles']>[3]): void {
    this.#refuseOver()
    this.#companion.keepTiles(this.#table.name, level.zoom, row, tiles)
  }

  keepNotes(notes: PictureNotes): void {
    this.#refuseOver()
    this.#companion.keepPicture(this.#table.name, notes)
  }

  /** Forgets what was unpacked, and looks again which levels there are. */
  refresh(): void {
    this.#kept.clear()
    this.about = describeRaster(this.#db, this.#table)
  }

  /** How many tiles hold something at a level. */
  counts(level: Level): { columns: number; rows: number } {
    const { left, top, bounds } = this.about
    return {
      columns: Math.ceil((bounds.right - left) / level.cellWidth / level.tileWidth - 1e-6),
      rows: Math.ceil((top - bounds.bottom) / level.cellHeight / level.tileHeight - 1e-6),
    }
  }

  /** Whether some cells of a picture hide only a part of what lies below them. */
  async isSheer(): Promise<boolean> {
    const level = this.about.levels.at(-1)!
    const { columns, rows } = this.counts(level)
    for (let place = 0; place < columns * rows; place++) {
      const [packed] = this.packed(level, place % columns, Math.floor(place / columns))
      // Most tiles say that they hide everything, and needn't be unpacked.
      if (!packed || !mayBeSheer(packed)) continue
      const { opacity } = await decodeTile(packed)
      if (opacity && isSheer(opacity)) return true
    }
    return false
  }

  /** A picture is packed in one piece, a grid band by band. */
  async pack({ tileWidth, tileHeight }: Level, tile: Tile): Promise<Uint8Array[]> {
    if (!this.isPicture) {
      const filled = tile.map((band) =>
        new Float32Array(band).map((value) => (Number.isNaN(value) ? emptyCell : value)),
      )
      return filled.map((band) => encodeTiff(tileWidth, tileHeight, band))
    }
    // Clamped arrays round, and keep what is too large or small at their ends.
    const bands = tile.map((band) => new Uint8Array(new Uint8ClampedArray(band).buffer))
    const [opacity = new Uint8Array(tileWidth * tileHeight).fill(255)] = bands.splice(this.about.bands)
    for (let i = 0; i < opacity.length; i++) if (Number.isNaN(tile[0]![i])) opacity[i] = 0
    return [await encodePng({ width: tileWidth, height: tileHeight, bands, opacity })]
  }

  /** Puts a packed tile into the data file, within the transaction of the caller. */
  store(level: Level, column: number, row: number, packed: Uint8Array[], tile: Tile): void {
    packed.forEach((data, band) => {
      const table = this.about.tables[band]!
      const place = [level.zoom, column, row]
      const id = this.#db.value(`SELECT id FROM ${quoteName(table)} WHERE ${at}`, place)
      if (id === undefined)
        this.#db.run(
          `INSERT INTO ${quoteName(table)} (zoom_level, tile_column, tile_row, tile_data) VALUES (?, ?, ?, ?)`,
          [...place, data],
        )
      else this.#db.run(`UPDATE ${quoteName(table)} SET tile_data = ? WHERE id = ?`, [data, id])
      if (this.isPicture) return
      this.#db.run(
        `INSERT OR REPLACE INTO gpkg_2d_gridded_tile_ancillary (tpudt_name, tpudt_id, min, max, mean, std_dev)
         VALUES (?, ?, ?, ?, ?, ?)`,
        [table, id ?? this.#db.lastId, ...cellSummary(tile[band]!)],
      )
      this.#storeDigits([table, ...place], tile[band]!)
    })
  }

  #storeDigits(place: (string | number)[], cells: CellValues): void {
    if (needsDigits(cells)) {
      this.#db.script(digitTable)
      const bytes = new Uint8Array(cells.buffer, cells.byteOffset, cells.byteLength)
      this.#db.run('INSERT OR REPLACE INTO gpkgext_quorvi_digits VALUES (?, ?, ?, ?, ?)', [...place, bytes])
    } else if (this.about.hasDigits)
      this.#db.run(`DELETE FROM gpkgext_quorvi_digits WHERE dataset = ? AND ${at}`, place)
  }

  #digits(table: string, place: number[]): Float64Array | undefined {
    if (!this.about.hasDigits) return undefined
    const sql = `SELECT cells FROM gpkgext_quorvi_digits WHERE dataset = ? AND ${at}`
    const cells = this.#db.value(sql, [table, ...place])
    return cells instanceof Uint8Array ? new Float64Array(cells.buffer) : undefined
  }

  /** A tile as it is stored: a picture in one piece, a grid band by band. */
  packed(level: Level, column: number, row: number): (Uint8Array | undefined)[] {
    this.#refuseOver()
    const place = [level.zoom, column, row]
    return this.about.tables.map((table, band) => {
      const bytes = level.isStored
        ? this.#db.value(`SELECT tile_data FROM ${quoteName(table)} WHERE ${at}`, place)
        : this.#companion.tile(this.#table.name, band, level.zoom, column, row)
      return bytes instanceof Uint8Array ? bytes : undefined
    })
  }

  async #unpack(level: Level, column: number, row: number): Promise<Tile | undefined> {
    const packed = this.packed(level, column, row)
    if (!packed.some(Boolean)) return undefined
    if (!this.about.values) return this.#colours(await decodeTile(packed[0]!))
    // The file may have changed by the time that a tile is unpacked.
    const notes = this.about.tables.map((table) => this.#notes(table, level, column, row))
    return Promise.all(
      packed.map(async (bytes, band) =>
        bytes ? valuesOf(await decodeTile(bytes), notes[band]!) : emptyBand(level),
      ),
    )
  }

  #colours({ bands, opacity }: Cells): Tile {
    const tile: Tile = Array.from(
      { length: this.about.bands },
      (_, band) => new Float32Array(bands[band] ?? bands[0]!),
    )
    if (!opacity) return tile
    for (const band of tile) for (let i = 0; i < band.length; i++) if (opacity[i] === 0) band[i] = Number.NaN
    return isSheer(opacity) ? [...tile, new Float32Array(opacity)] : tile
  }

  #notes(table: string, level: Level, column: number, row: number): CellNotes {
    // Smaller copies of our own hold the values themselves.
    if (!level.isStored) return { empty: emptyCell, scalings: [] }
    const { scale, offset, empty } = this.about.values!
    const place = [level.zoom, column, row]
    // Other programs spread the numbers of each tile anew, to lose less of the values.
    const sql = `SELECT scale, offset FROM gpkg_2d_gridded_tile_ancillary
      WHERE tpudt_name = ? AND tpudt_id = (SELECT id FROM ${quoteName(table)} WHERE ${at})`
    const scalings = [...this.#db.rows(sql, [table, ...place]), [scale, offset]] as [number, number][]
    return {
      digits: this.#digits(table, place),
      empty,
      scalings: scalings.filter(([scale, offset]) => scale !== 1 || offset !== 0),
    }
  }
}

/** How the numbers of a tile become values. */
interface CellNotes {
  digits?: Float64Array | undefined
  /** The number that stands for no value. */
  empty: number | null
  /** One after the other. */
  scalings: [scale: number, offset: number][]
}

function valuesOf({ bands: [band], opacity }: Cells, { digits, empty, scalings }: CellNotes): CellValues {
  const cells = digits ? withDigits(band!, digits) : new Float32Array(band!)
  for (let i = 0; i < cells.length; i++)
    if (opacity?.[i] === 0 || cells[i] === empty) cells[i] = Number.NaN
    else for (const [scale, offset] of scalings) cells[i] = cells[i]! * scale + offset
  return cells
}

/** A tile of a picture as the data file keeps it. */
export interface PackedTile {
  column: number
  row: number
  data: Uint8Array
}

const mayBeSheer = (packed: Uint8Array) => !isJpeg(packed) && !(isPng(packed) && isOpaquePng(packed))

/** Whether some cells are seen, but not whole. */
export function isSheer(opacity: Uint8Array | CellValues): boolean {
  for (const part of opacity) if (part > 0 && part < 255) return true
  return false
}

const at = 'zoom_level = ? AND tile_column = ? AND tile_row = ?'

const needsDigits = (cells: CellValues) =>
  cells instanceof Float64Array && cells.some((value) => Math.fround(value) !== value && !Number.isNaN(value))

/** Another program may have written some of the cells since. */
function withDigits(cells: Cells['bands'][number], digits: Float64Array): Float64Array {
  const whole = new Float64Array(cells)
  for (let i = 0; i < whole.length; i++) if (Math.fround(digits[i]!) === whole[i]) whole[i] = digits[i]!
  return whole
}

/** Cells without a value, with room for the digits of 64 or of 32 bits. */
export const noValues = (length: number, isLong: boolean): CellValues =>
  (isLong ? new Float64Array(length) : new Float32Array(length)).fill(Number.NaN)

/** Room for `length` cells with as many digits as those of a band in these tiles have. */
export const roomFor = (tiles: (Tile | undefined)[], band: number, length: number): CellValues =>
  noValues(
    length,
    tiles.some((tile) => tile && (tile[band] ?? tile[0]) instanceof Float64Array),
  )

export const emptyBand = ({ tileWidth, tileHeight }: Level) =>
  new Float32Array(tileWidth * tileHeight).fill(Number.NaN)
