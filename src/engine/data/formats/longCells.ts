/**
 * Values of a grid can have more digits than the 32 bits that the file format gives them. For other programs all of its
 * cells are laid out with 64 bits: band by band, row by row.
 */
import type { DataFile } from '../DataFile'
import { emptyCell } from '../geopackage/rasterSchema'
import type { Table } from '../Table'
import type { ByteStore } from './CachedFile'

export const longCellsFile = 'cells'

const rowsAtOnce = 256
const cellBytes = 8

export async function writeLongCells(file: DataFile, table: Table, into: ByteStore): Promise<void> {
  const raster = file.raster(table)
  const { width, height } = raster.size
  for (let row = 0; row < height; row += rowsAtOnce) {
    const part = { column: 0, row, width, height: Math.min(rowsAtOnce, height - row) }
    for (const [band, cells] of (await raster.cells(part)).entries()) {
      const long = Float64Array.from(cells, (value) => (Number.isNaN(value) ? emptyCell : value))
      into.write!(new Uint8Array(long.buffer), (band * height + row) * width * cellBytes)
    }
  }
}

/** Has the library take the cells from that file, where its description of the grid names those of one band. */
export function withLongCells(description: string, bands: number): string {
  const [, width, height] = /rasterXSize="(\d+)" rasterYSize="(\d+)"/.exec(description)!.map(Number)
  const line = width! * cellBytes
  const all = Array.from(
    { length: bands },
    (_, band) => `<VRTRasterBand dataType="Float64" band="${band + 1}" subClass="VRTRawRasterBand">
<NoDataValue>${emptyCell}</NoDataValue><SourceFilename relativetoVRT="1">${longCellsFile}</SourceFilename>
<ImageOffset>${band * height! * line}</ImageOffset><PixelOffset>${cellBytes}</PixelOffset>
<LineOffset>${line}</LineOffset><ByteOrder>LSB</ByteOrder></VRTRasterBand>`,
  )
  return description.replace(/<VRTRasterBand.*<\/VRTRasterBand>/s, all.join(''))
}
