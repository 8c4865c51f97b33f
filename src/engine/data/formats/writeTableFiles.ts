/*
 * Has the library write a table whole, or only its first object as a pattern that our own faster
 * writers complete. The datasource is first prepared and described, once for all attempts. Each
 * attempt then writes into files of its own, so one that fails is simply left for the next. For
 * MIF the first attempt also shows the head, from which the options for the place are chosen.
 */
import { extension } from '@/platform/files/path'
import type { DataFile } from '../DataFile'
import type { Table } from '../Table'
import { CachedFile } from './CachedFile'
import { deviceBytes } from './deviceBytes'
import type { MadeFile, Outgoing } from './Formats'
import type { Library } from './Library'
import type { FreeFile } from './LibraryFolder'
import { headOf, nameColumns } from './mif/columnNames'
import { placeOptions } from './mif/placeOptions'
import { writeMif } from './mif/writeMif'
import { hasPlainRows, writeShapefile } from './shapefile/writeShapefile'
import { TextFile } from './TextFile'
import { withDatasource } from './withDatasource'
import { freeFiles, openFile } from './workFiles'
import { addNeededField, describeTable, tableFormats, writeTable } from './writeTable'

/**
 * Writes a dataset in one of the formats that the library knows. It takes long for many objects: where these are plain
 * ones it writes the first alone, and we go on from there.
 */
export async function writeTableFiles(
  library: Library,
  { kind, datasource, name, folder }: Outgoing,
  free: FreeFile[],
): Promise<MadeFile[]> {
  const read = async <T>(work: (file: DataFile, table: Table) => T) =>
    withDatasource(await openFile(datasource), (file) => work(file, file.tables[0]!))
  // Must come before the description, which lists the fields that the table has by then.
  await read((file, table) => addNeededField(file, table, tableFormats[kind]!))
  // Run only once: describing may add a column for looks to the copy, and adding it again would
  // fail. A kind without an entry in `rest`, such as dxf, is never plain here.
  const { text, names, isPlain, crs } = await read((file, table) => ({
    ...describeTable(file, table, tableFormats[kind]!),
    isPlain: rest[kind] !== undefined && hasPlainRows(table),
    crs: table.crs,
  }))
  const room = free.length
  let begun = 0
  const write = async (more?: string[]) => {
    // With 8 free files, the first attempt takes those, the second asks for 8 from number 8, the
    // third from 16.
    const into = begun === 0 ? free : await freeFiles(folder, begun, room)
    begun += room
    const source = deviceBytes(await openFile(datasource))
    const made = writeTable(library, kind, source, text, name, into, more)
    if (names.size > 0) nameColumns(await partOf(made, kind), names)
    return made
  }
  // A MIF file goes on even without plain rows, because its head must be seen before the options
  // are known.
  if (!isPlain && kind !== 'mif') return write()
  const onlyFirst = ['-limit', '1']
  let made = await write(onlyFirst)
  const place = kind === 'mif' ? placeOptions(await headIn(made), crs) : []
  // What goes out in another system is moved by the library.
  if (!isPlain || place.includes('-t_srs')) return write(place)
  // The pattern is made again, so that its head follows the options too.
  if (place.length > 0) made = await write([...place, ...onlyFirst])
  return (await rest[kind]!(made, read)) ? made : write(place)
}

async function headIn(made: MadeFile[]): Promise<string> {
  const mif = await partOf(made, 'mif')
  try {
    return headOf(mif)
  } finally {
    mif.close()
  }
}

type Read = (work: (file: DataFile, table: Table) => boolean) => Promise<boolean>

const partOf = (made: MadeFile[], ending: string) =>
  openFile(made.find((each) => extension(each.name) === ending)!.path)

/** Write what comes after the first object. False: the library must see to it. */
const rest: Record<string, (made: MadeFile[], read: Read) => Promise<boolean>> = {
  async shp(made, read) {
    const part = async (ending: string) => new CachedFile(deviceBytes(await partOf(made, ending)))
    const parts = { shp: await part('shp'), shx: await part('shx'), dbf: await part('dbf') }
    const isWritten = await read((file, table) => writeShapefile(file, table, parts))
    for (const each of Object.values(parts)) each.close()
    return isWritten
  },
  async mif(made, read) {
    const [mif, mid] = [await partOf(made, 'mif'), await partOf(made, 'mid')]
    // Read before the files are emptied. The library's first object goes with the rest, and only
    // this head is handed on.
    const head = headOf(mif)
    for (const handle of [mif, mid]) handle.truncate(0)
    const parts = { mif: new TextFile(mif), mid: new TextFile(mid) }
    const isWritten = await read((file, table) => writeMif(file, table, head, parts))
    for (const each of Object.values(parts)) each.close()
    return isWritten
  },
}
