import { DatasetType } from '../../codes/DatasetType'
import type { CoordinateSystem, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { createRasterDataset } from '../defineDataset'
import { isSheer } from '../raster/RasterTiles'
import type { CellValues, CellWindow, RasterClass } from '../types'
import type { ByteStore } from './CachedFile'
import type { Library, Source } from './Library'
import { LibraryFolder } from './LibraryFolder'
import { type BandNotes, bandsIn, type SeenBand, scalingOf, toValues } from './rasterBands'
import { hasSheerColours, readClasses } from './rasterClasses'
import { refuseWithoutRoom, sampledSize } from './refuseWithoutRoom'
import { takePhoto } from './takePhoto'
import type { PhotoTiles } from './tiff/photoTiles'

interface RasterNotes {
  size: [width: number, height: number]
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
  const opened: Source[] = []
  const open = (path: string, kind: string) => {
    opened.push(library.open(`${folder.path}/${path}`, [kind]))
    return opened.at(-1)!
  }
  const about = () => library.describe(opened.at(-1)!, 'GDALInfo', ['-wkt_format', 'WKT1']) as RasterNotes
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
    const scalings = notes.bands.map(scalingOf)
    if (isTurned) notes = remake('GDALWarp', 'upright.vrt', hasEmpty ? [] : ['-dstalpha'])
    let classes: RasterClass[] | undefined
    if (notes.bands[0]!.colorInterpretation === 'Palette') {
      library.translate('GDALTranslate', [opened.at(-1)!], `${folder.path}/classes.vrt`, ['-of', 'VRT'])
      const description = new TextDecoder().decode(folder.take('classes.vrt'))
      classes = readClasses(description)
      const colours = hasSheerColours(description) ? 'rgba' : 'rgb'
      if (!classes) notes = remake('GDALTranslate', 'coloured.vrt', ['-expand', colours])
    }

    const { seen, isPicture, isLong } = bandsIn(notes.bands, scalings, classes !== undefined)
    const [width, height] = notes.size
    const [x, cellWidth, , y, , cellHeight] = notes.geoTransform ?? [0, 1, 0, height, 0, -1]
    const [endX, endY] = [x + width * cellWidth, y + height * cellHeight]
    const middle = [(x + endX) / 2, (y + endY) / 2]
    const flipped = { isMirrored: cellWidth < 0, isSouthUp: cellHeight > 0 }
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
    if (tiles) {
      const source = opened.at(-1)!
      const maskOf = seen[0]!.mask && ((part: CellWindow) => readMask(library, folder, source, part))
      const empty = seen.some((band) => Number.isNaN(band.empty)) ? undefined : seen.map((band) => band.empty)
      await refuseWithoutRoom(tiles.size)
      await takePhoto({ tiles, width, height, empty, maskOf }, into, table, onProgress)
      return
    }
    const take = async (column: number, row: number, size: typeof window) => {
      const part = {
        ...{ column, row },
        width: Math.min(size.width, width - column),
        height: Math.min(size.height, height - row),
      }
      const there = {
        ...part,
        ...(flipped.isMirrored && { column: width - column - part.width }),
        ...(flipped.isSouthUp && { row: height - row - part.height }),
      }
      const cells = readCells(library, folder, opened.at(-1)!, there, seen, isLong, isPicture)
      for (const band of cells) setUpright(band, part.width, flipped)
      toValues(cells, seen, isPicture)
      await into.writeCells(table, part, cells)
    }
    const mostBytes = width * height * seen.length * (isPicture ? 1 : isLong ? 12 : 4)
    await refuseWithoutRoom(mostBytes, () => sampledSize(into, { width, height }, take))
    for (let row = 0; row < height; row += window.height) {
      for (let column = 0; column < width; column += window.width) await take(column, row, window)
      onProgress(Math.min(1, (row + window.height) / height))
    }
  } finally {
    for (const source of opened.reverse()) library.close(source)
    folder.close()
  }
}

/** For each cell of a window 0 where the file hides it. */
function readMask(
  library: Library,
  folder: LibraryFolder,
  source: Source,
  { column, row, width, height }: CellWindow,
): Uint8Array {
  library.translate('GDALTranslate', [source], `${folder.path}/mask`, [
    ...['-of', 'ENVI', '-b', 'mask,1', '-ot', 'Byte'],
    ...['-srcwin', ...[column, row, width, height].map(String)],
  ])
  return folder.take('mask')
}

/**
 * The values of a window, band by band. Cells that the file sees through are NaN. Where it sees in part through those of a
 * picture, one more band says how much is left of them.
 */
function readCells(
  library: Library,
  folder: LibraryFolder,
  source: Source,
  { column, row, width, height }: CellWindow,
  bands: SeenBand[],
  isLong: boolean,
  isPicture: boolean,
): CellValues[] {
  const masked = bands.filter(({ mask }) => mask)
  library.translate('GDALTranslate', [source], `${folder.path}/cells`, [
    ...['-of', 'ENVI', '-co', 'INTERLEAVE=BSQ', '-ot', isLong ? 'Float64' : 'Float32'],
    ...['-srcwin', ...[column, row, width, height].map(String)],
    // Any place will do; this format refuses that of a mirrored picture.
    ...['-a_ullr', '0', '1', '1', '0'],
    ...bands.flatMap(({ number }) => ['-b', String(number)]),
    ...masked.flatMap(({ number }) => ['-b', `mask,${number}`]),
  ])
  const { buffer } = folder.take('cells')
  const [Values, bytes] = isLong ? [Float64Array, 8] : [Float32Array, 4]
  const values = (place: number) => new Values(buffer, place * width * height * bytes, width * height)
  const cells = bands.map((band, place) => {
    const cells = values(place)
    const mask = band.mask && values(bands.length + masked.indexOf(band))
    if (mask) for (let i = 0; i < cells.length; i++) if (mask[i] === 0) cells[i] = Number.NaN
    return cells
  })
  const opacity = isPicture && masked.length > 0 && values(bands.length)
  return opacity && isSheer(opacity) ? [...cells, opacity] : cells
}

/** Some pictures begin in the south, or in the east. */
function setUpright(
  cells: CellValues,
  width: number,
  { isMirrored, isSouthUp }: { isMirrored: boolean; isSouthUp: boolean },
): void {
  if (isSouthUp) cells.reverse()
  if (isSouthUp === isMirrored) return
  for (let start = 0; start < cells.length; start += width) cells.subarray(start, start + width).reverse()
}
