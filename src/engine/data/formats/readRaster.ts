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
import { hasSheerColours, readClasses } from './rasterClasses'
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
  bands: {
    type: string
    colorInterpretation: string
    noDataValue?: unknown
    mask?: object
    scale?: number
    offset?: number
  }[]
}

/** Kinds of cells that need more digits than 32 bits have. */
const long = ['Int32', 'UInt32', 'Int64', 'UInt64', 'Float64']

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
    const scalings = notes.bands.map(({ scale, offset = 0 }) => ({ scale: scale || 1, offset }))
    if (isTurned) notes = remake('GDALWarp', 'upright.vrt', hasEmpty ? [] : ['-dstalpha'])
    let classes: RasterClass[] | undefined
    if (notes.bands[0]!.colorInterpretation === 'Palette') {
      library.translate('GDALTranslate', [opened.at(-1)!], `${folder.path}/classes.vrt`, ['-of', 'VRT'])
      const description = new TextDecoder().decode(folder.take('classes.vrt'))
      classes = readClasses(description)
      const colours = hasSheerColours(description) ? 'rgba' : 'rgb'
      if (!classes) notes = remake('GDALTranslate', 'coloured.vrt', ['-expand', colours])
    }

    const shown = notes.bands
      .map((_, band) => band)
      .filter((band) => notes.bands[band]!.colorInterpretation !== 'Alpha')
    const isColoured = shown.map((band) => notes.bands[band]!.colorInterpretation).join() === 'Red,Green,Blue'
    const isScaled = !classes && !isColoured && shown.some((band) => isOther(scalings[band]))
    const isPicture =
      !classes &&
      !isScaled &&
      notes.bands.every(({ type }) => type === 'Byte') &&
      [1, 3].includes(shown.length)
    const isLong =
      notes.bands.some(({ type }) => long.includes(type)) || (isScaled && scalings.some(needsDigits))
    const asStored = (value: number) => (isLong ? value : Math.fround(value))
    const seen = shown.map((band): SeenBand => {
      const { mask, noDataValue = Number.NaN } = notes.bands[band]!
      const scaling = isScaled && isOther(scalings[band]) ? scalings[band] : undefined
      return { number: band + 1, mask, empty: asStored(Number(noDataValue)), scaling }
    })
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
      await takePhoto({ tiles, width, height, empty, maskOf }, into, table, onProgress)
      return
    }
    for (let row = 0; row < height; row += window.height) {
      for (let column = 0; column < width; column += window.width) {
        const part = {
          ...{ column, row },
          width: Math.min(window.width, width - column),
          height: Math.min(window.height, height - row),
        }
        const there = {
          ...part,
          ...(flipped.isMirrored && { column: width - column - part.width }),
          ...(flipped.isSouthUp && { row: height - row - part.height }),
        }
        const cells = readCells(library, folder, opened.at(-1)!, there, seen, isLong, isPicture)
        for (const band of cells) setUpright(band, part.width, flipped)
        clearEmpty(cells, seen, isPicture)
        for (const [band, { scaling }] of seen.entries()) if (scaling) setScale(cells[band]!, scaling)
        await into.writeCells(table, part, cells)
      }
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

interface Scaling {
  scale: number
  offset: number
}

const isOther = ({ scale, offset }: Scaling = { scale: 1, offset: 0 }) => scale !== 1 || offset !== 0

/** Whether steps are too small beside the values for 32 bits to tell them apart. */
const needsDigits = ({ scale, offset }: Scaling) => Math.abs(offset) > Math.abs(scale) * 2 ** 22

/** Many grids hold whole numbers, of which the file says what they stand for. */
function setScale(cells: CellValues, { scale, offset }: Scaling): void {
  for (let i = 0; i < cells.length; i++) cells[i] = cells[i]! * scale + offset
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

/** Cells with the value that stands for none become NaN; in a picture only where all of its colours have it. */
function clearEmpty(cells: CellValues[], bands: SeenBand[], isPicture: boolean): void {
  if (bands.every(({ empty }) => Number.isNaN(empty))) return
  const isEmpty = (band: number, i: number) => cells[band]![i] === bands[band]!.empty
  const groups = isPicture ? [[...bands.keys()]] : [...bands.keys()].map((band) => [band])
  for (const group of groups)
    for (let i = 0; i < cells[0]!.length; i++)
      if (group.every((band) => isEmpty(band, i))) for (const band of group) cells[band]![i] = Number.NaN
}

/** A band that people see. */
interface SeenBand {
  number: number
  /** There is none when the band itself says which cells are empty, if any. */
  mask?: object
  /** The value that stands for none; NaN: every cell has one. */
  empty: number
  /** What makes values out of its numbers. */
  scaling?: Scaling
}
