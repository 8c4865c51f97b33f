/*
 * Takes a picture or grid from a foreign file into a new raster dataset, window by window. The
 * source is first remade where needed, by turning it upright or spreading its palette into
 * colours, and the last source opened is the one that is read. Its notes then decide between a
 * picture, whose tiles workers pack, and a grid, whose numbers are stored as values. Photo tiles
 * that fit as they are take a shorter way and skip the windows.
 */
import { inOrder } from '@/platform/inOrder'
import { DatasetType } from '../../codes/DatasetType'
import type { CoordinateSystem, Position } from '../../geometry/types'
import { startTileWorkers } from '../../worker/startTileWorkers'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { createRasterDataset } from '../defineDataset'
import { usualSide } from '../raster/createRaster'
import type { CellWindow, RasterClass } from '../types'
import type { ByteStore } from './CachedFile'
import type { Library, Source } from './Library'
import { LibraryFolder } from './LibraryFolder'
import { packTiles } from './packTiles'
import { type BandNotes, bandsIn, scalingOf, toValues } from './rasterBands'
import { readBands, readColours, readValues, setUpright } from './rasterCells'
import { bandsOfPalette, readClasses } from './rasterClasses'
import { refuseWithoutRoom, sampledSize } from './refuseWithoutRoom'
import { takePhoto } from './takePhoto'
import type { PhotoTiles } from './tiff/photoTiles'

interface RasterNotes {
  size: [width: number, height: number]
  /**
   * A cell's x is left + column * cellWidth + row * the first turn; y works likewise from top.
   * Both turns are 0 in an upright picture.
   */
  geoTransform?: [
    left: number,
    cellWidth: number,
    turn: number,
    top: number,
    turn: number,
    cellHeight: number,
  ]
  coordinateSystem?: { wkt: string }
  gcps?: object
  bands: BandNotes[]
}

/** Cells read at a time: rows of tiles as the data file keeps them. */
const window = { width: 4096, height: 256 }

/** Takes a picture or grid into a dataset of its own. */
export async function readRaster(
  library: Library,
  driver: string,
  name: string,
  files: Record<string, ByteStore>,
  into: DataFile,
  dataset: string,
  systemIn: (text: string, at: Position) => Promise<CoordinateSystem>,
  onProgress: (share: number) => void,
  photo?: PhotoTiles,
): Promise<void> {
  const folder = new LibraryFolder(library, '/raster', files)
  // The last entry is the current source. Earlier ones stay open, because the descriptions made
  // from them still read their cells.
  const opened: Source[] = []
  let workers: ReturnType<typeof startTileWorkers> | undefined
  const open = (path: string, kind: string) => {
    opened.push(library.open(`${folder.path}/${path}`, [kind]))
    return opened.at(-1)!
  }
  const about = () => library.describe(opened.at(-1)!, 'GDALInfo', ['-wkt_format', 'WKT1']) as RasterNotes
  // Writes only a description that refers to the current source, then makes it the current one and
  // answers its notes.
  const remake = (work: 'GDALWarp' | 'GDALTranslate', path: string, options: string[]) => {
    library.translate(work, [opened.at(-1)!], `${folder.path}/${path}`, ['-of', 'VRT', ...options])
    open(path, 'VRT')
    return about()
  }
  try {
    open(name, driver)
    let notes = about()
    if (notes.bands.length === 0) throw new DataError('Damaged', 'This picture holds no cells')
    /** Corners that come up when the picture is turned are empty as the others, or seen through. */
    const hasEmpty = notes.bands[0]!.noDataValue !== undefined
    const isTurned = Boolean(notes.gcps || notes.geoTransform?.[2] || notes.geoTransform?.[4])
    // Read before the warp. An alpha band that the warp adds has no entry here and counts as
    // unscaled.
    const scalings = notes.bands.map(scalingOf)
    if (isTurned) notes = remake('GDALWarp', 'upright.vrt', hasEmpty ? [] : ['-dstalpha'])
    let classes: RasterClass[] | undefined
    if (notes.bands[0]!.colorInterpretation === 'Palette') {
      library.translate('GDALTranslate', [opened.at(-1)!], `${folder.path}/classes.vrt`, ['-of', 'VRT'])
      const description = new TextDecoder().decode(folder.take('classes.vrt'))
      classes = readClasses(description)
      // Colours that are no classes are spread into bands of their own, so new notes must replace
      // those of the single palette band.
      if (!classes) notes = remake('GDALTranslate', 'coloured.vrt', ['-expand', bandsOfPalette(description)])
    }

    const { seen, isPicture, isLong } = bandsIn(notes.bands, scalings, classes !== undefined)
    const [width, height] = notes.size
    // Without a place, cells themselves are the units: a picture of 300 by 200 spans 0 to 300 and
    // 0 to 200, with its first row on top.
    const [x, cellWidth, , y, , cellHeight] = notes.geoTransform ?? [0, 1, 0, height, 0, -1]
    const [endX, endY] = [x + width * cellWidth, y + height * cellHeight]
    const middle = [(x + endX) / 2, (y + endY) / 2]
    const flipped = { isMirrored: cellWidth < 0, isSouthUp: cellHeight > 0 }
    // Photo tiles are taken over only where the cells need no turning, flipping or scaling.
    const tiles = isPicture && !isTurned && !flipped.isMirrored && !flipped.isSouthUp ? photo : undefined
    const crs = await systemIn(notes.coordinateSystem?.wkt ?? '', middle)
    createRasterDataset(into, {
      name: dataset,
      type: isPicture ? DatasetType.IMAGE : DatasetType.GRID,
      crs,
      ...{ width, height, bands: seen.length, classes, tileSide: tiles?.side },
      bounds: {
        ...{ left: Math.min(x, endX), right: Math.max(x, endX) },
        ...{ bottom: Math.min(y, endY), top: Math.max(y, endY) },
      },
    })
    const table = into.table(dataset)
    const source = opened.at(-1)!
    if (tiles) {
      const maskOf =
        seen[0]!.mask && ((part: CellWindow) => readBands(library, folder, source, part, 'Byte', ['mask,1']))
      // One band without an empty value is enough to drop them all, as a cell is empty only when
      // all its colours are.
      const empty = seen.some((band) => Number.isNaN(band.empty)) ? undefined : seen.map((band) => band.empty)
      await refuseWithoutRoom(tiles.size)
      await takePhoto({ tiles, width, height, empty, maskOf }, into, table, onProgress)
      return
    }
    // Stays undefined for grids, and take tells the two kinds apart by that.
    if (isPicture) workers = startTileWorkers((width * height) / usualSide ** 2)
    /** Reads a part, and answers what writes it. */
    const take = async (column: number, row: number, size: typeof window) => {
      // Windows at the right and lower edges are cut: at a width of 5000, the second one starts at
      // column 4096 and is 904 wide.
      const part = {
        ...{ column, row },
        width: Math.min(size.width, width - column),
        height: Math.min(size.height, height - row),
      }
      // The same window where the file keeps it. In a mirrored picture that second window is read
      // from column 5000 - 4096 - 904 = 0, and setUpright then turns its rows around.
      const there = {
        ...part,
        ...(flipped.isMirrored && { column: width - column - part.width }),
        ...(flipped.isSouthUp && { row: height - row - part.height }),
      }
      if (workers) {
        const cells = readColours(library, folder, source, there, seen)
        for (const band of cells.bands) setUpright(band, part.width, flipped)
        if (cells.opacity) setUpright(cells.opacity, part.width, flipped)
        // The part's corner must lie on a tile's corner, since packTiles divides it by the tile
        // side.
        const tiles = await packTiles(cells, part, workers.encodePng)
        // Writing is left to the caller, so that parts can be prepared ahead of their turn.
        return () => into.writePacked(table, tiles)
      }
      const cells = readValues(library, folder, source, there, seen, isLong)
      for (const band of cells) setUpright(band, part.width, flipped)
      toValues(cells, seen)
      return () => into.writeCells(table, part, cells)
    }
    const mostBytes = width * height * seen.length * (isPicture ? 1 : isLong ? 12 : 4)
    await refuseWithoutRoom(mostBytes, () =>
      sampledSize(into, { width, height }, async (...part) => (await take(...part))()),
    )
    const across = Math.ceil(width / window.width)
    const count = across * Math.ceil(height / window.height)
    // Places run along a row of windows, then down: at a width of 10000 there are 3 across, and
    // place 4 begins at column 4096, row 256.
    const takeAt = (place: number) =>
      take((place % across) * window.width, Math.floor(place / across) * window.height, window)
    let done = 0
    // The next part of a picture is read while workers pack this one.
    for await (const write of inOrder(count, workers ? 2 : 1, takeAt)) {
      await write()
      onProgress(++done / count)
    }
  } finally {
    workers?.end()
    // Newest first, since later sources read from earlier ones; the folder that holds their files
    // goes last.
    for (const source of opened.reverse()) library.close(source)
    folder.close()
  }
}
