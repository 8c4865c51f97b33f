/** Cells of a picture or grid as the library reads them, a window at a time. */
import type { Cells } from '../raster/Cells'
import type { CellValues, CellWindow } from '../types'
import type { Library, Source } from './Library'
import type { LibraryFolder } from './LibraryFolder'
import { type SeenBand, withoutEmpty } from './rasterBands'

/** What is seen of a window. */
export function readColours(
  library: Library,
  folder: LibraryFolder,
  source: Source,
  window: CellWindow,
  bands: SeenBand[],
): Cells {
  const { width, height } = window
  const isMasked = Boolean(bands[0]!.mask)
  const chosen = [
    ...bands.map(({ number }) => `${number}`),
    ...(isMasked ? [`mask,${bands[0]!.number}`] : []),
  ]
  const cells = readBands(library, folder, source, window, 'Byte', chosen)
  const band = (place: number) => cells.subarray(place * width * height, (place + 1) * width * height)
  const colours = bands.map((_, place) => band(place))
  const opacity = isMasked ? band(bands.length) : undefined
  return { width, height, bands: colours, opacity: withoutEmpty(colours, bands, opacity) }
}

/** The values of a window, band by band. Cells that the file hides are NaN. */
export function readValues(
  library: Library,
  folder: LibraryFolder,
  source: Source,
  window: CellWindow,
  bands: SeenBand[],
  isLong: boolean,
): CellValues[] {
  const masked = bands.filter(({ mask }) => mask)
  const chosen = [...bands.map(({ number }) => `${number}`), ...masked.map(({ number }) => `mask,${number}`)]
  const { buffer } = readBands(library, folder, source, window, isLong ? 'Float64' : 'Float32', chosen)
  const [Values, bytes] = isLong ? [Float64Array, 8] : [Float32Array, 4]
  const size = window.width * window.height
  const values = (place: number) => new Values(buffer, place * size * bytes, size)
  return bands.map((band, place) => {
    const cells = values(place)
    const mask = band.mask && values(bands.length + masked.indexOf(band))
    if (mask) for (let i = 0; i < cells.length; i++) if (mask[i] === 0) cells[i] = Number.NaN
    return cells
  })
}

/** One band after another, as numbers of this type. */
export function readBands(
  library: Library,
  folder: LibraryFolder,
  source: Source,
  { column, row, width, height }: CellWindow,
  type: string,
  bands: string[],
): Uint8Array<ArrayBuffer> {
  library.translate('GDALTranslate', [source], `${folder.path}/cells`, [
    ...['-of', 'ENVI', '-co', 'INTERLEAVE=BSQ', '-ot', type],
    ...['-srcwin', ...[column, row, width, height].map(String)],
    // Any place will do; this format refuses that of a mirrored picture.
    ...['-a_ullr', '0', '1', '1', '0'],
    ...bands.flatMap((band) => ['-b', band]),
  ])
  return folder.take('cells')
}

/** Some pictures begin in the south, or in the east. */
export function setUpright(
  cells: CellValues | Cells['bands'][number],
  width: number,
  { isMirrored, isSouthUp }: { isMirrored: boolean; isSouthUp: boolean },
): void {
  if (isSouthUp) cells.reverse()
  if (isSouthUp === isMirrored) return
  for (let start = 0; start < cells.length; start += width) cells.subarray(start, start + width).reverse()
}
