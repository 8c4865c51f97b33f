import { belongsTo } from '@/platform/files/belongsTo'
import { DatasetType } from '../../codes/DatasetType'
import type { DataFile } from '../DataFile'
import { describeRaster } from '../raster/describeRaster'
import type { Table } from '../Table'
import type { RasterClass } from '../types'
import type { ByteStore } from './CachedFile'
import { deviceBytes } from './deviceBytes'
import type { Library, Source } from './Library'
import { type FreeFile, LibraryFolder } from './LibraryFolder'
import { longCellsFile, withLongCells, writeLongCells } from './longCells'
import { valueOfHoles, withHoles } from './pictureHoles'
import { withClasses } from './rasterClasses'

export const rasterFormats: Record<string, { driver: string; options: string[]; keepsMask?: boolean }> = {
  tif: {
    driver: 'GTiff',
    options: ['-co', 'COMPRESS=DEFLATE', '-co', 'TILED=YES', '-co', 'BIGTIFF=IF_SAFER'],
    keepsMask: true,
  },
  img: { driver: 'HFA', options: ['-co', 'COMPRESSED=YES'] },
}

const bandList = 'bands.vrt'

/** Tables of a picture or grid, one for each band that has one of its own. */
export interface RasterTables {
  tables: string[]
  bands: number
  isPicture: boolean
  /** Some cells of a picture hide only a part of what lies below them. */
  isSheer: boolean
  /** Of a classified grid, with its greatest value. */
  classes?: { list: RasterClass[]; greatest: number }
  /** All cells of a grid whose values have more digits than its tables show to other programs. */
  longCells?: ByteStore
}

/** The last free file is taken for cells that need one. Whoever writes `tiles` one by one sees what they are like. */
export async function rasterTables(
  file: DataFile,
  table: Table,
  free: FreeFile[],
  tiles = false,
): Promise<RasterTables> {
  const { tables, bands, classes: list, hasDigits } = describeRaster(file.db, table)
  const greatest = 'SELECT max(max) FROM gpkg_2d_gridded_tile_ancillary WHERE tpudt_name = ?'
  const classes = list && { list, greatest: Number(file.db.value(greatest, [table.name])) }
  const longCells = hasDigits ? deviceBytes(free.pop()!.handle) : undefined
  if (longCells) await writeLongCells(file, table, longCells)
  const isPicture = table.kind === DatasetType.IMAGE
  const isSheer = isPicture && !tiles && (await file.raster(table).isSheer())
  return { tables, bands, classes, isPicture, isSheer, longCells }
}

/** Answers the files that were made, by the names they should have. */
export function writeRaster(
  library: Library,
  kind: string,
  source: ByteStore,
  { tables, bands, isPicture, isSheer, classes, longCells }: RasterTables,
  name: string,
  free: FreeFile[],
  more: string[] = [],
): { name: string; path: string }[] {
  const { driver, options, keepsMask } = rasterFormats[kind]!
  const given = { 'source.gpkg': source, ...(longCells && { [longCellsFile]: longCells }) }
  const folder = new LibraryFolder(library, '/raster', given, free)
  const path = `${folder.path}/source.gpkg`
  const list = `${folder.path}/${bandList}`
  const opened: Source[] = []
  /** Opens what the library says about a picture, after a change. */
  const openChanged = (change: (description: string) => string) => {
    const description = new TextDecoder().decode(folder.take(bandList))
    library.files.writeFile(list, new TextEncoder().encode(change(description)))
    opened.push(library.open(list, ['VRT']))
  }
  try {
    for (const table of longCells ? tables.slice(0, 1) : tables) {
      // The last band of a picture says where it is seen through.
      const more = isPicture ? [`BAND_COUNT=${bands + 1}`] : []
      // Whoever opens it again must find the same table by its name alone.
      const named = `GPKG:${path}:"${table.replace(/["\\]/g, '\\$&')}"`
      opened.push(library.open(named, ['GPKG'], more))
    }
    if (opened.length > 1) {
      library.translate('GDALBuildVRT', opened, list, ['-separate'])
      opened.push(library.open(list, ['VRT']))
    }
    if (longCells) {
      library.translate('GDALTranslate', [opened.at(-1)!], list, ['-of', 'VRT'])
      openChanged((description) => withLongCells(description, bands))
    }
    if (classes) {
      // Cells without a value get the first that no other has.
      const empty = Math.min(255, classes.greatest + 1)
      const options = ['-vrtnodata', String(empty)]
      library.translate('GDALBuildVRT', opened, list, options)
      openChanged((description) => withClasses(description, classes.list))
    }
    const holes = isPicture && !keepsMask && valueOfHoles(library, opened.at(-1)!, bands + 1, list)
    if (holes) {
      library.translate('GDALTranslate', [opened.at(-1)!], list, ['-of', 'VRT'])
      openChanged((description) => withHoles(description, holes))
    }
    const chosen = isPicture ? Array.from({ length: bands }, (_, band) => ['-b', `${band + 1}`]).flat() : []
    if (isPicture && keepsMask) chosen.push(isSheer ? '-b' : '-mask', `${bands + 1}`)
    const target = `${folder.path}/${name}.${kind}`
    library.translate('GDALTranslate', [opened.at(-1)!], target, [
      '-of',
      driver,
      ...chosen,
      ...options,
      ...more,
    ])
  } finally {
    for (const source of opened.reverse()) library.close(source)
    folder.close()
  }
  // The library notes much beside a picture; only the names of classes are nowhere else.
  const isNeeded = (file: string) =>
    file !== bandList && belongsTo(file, `${name}.${kind}`) && (classes || !file.endsWith('.aux.xml'))
  return folder.made.filter((file) => isNeeded(file.name))
}
