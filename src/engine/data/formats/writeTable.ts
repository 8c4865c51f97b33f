import { DatasetType } from '../../codes/DatasetType'
import { type FieldKind, FieldType } from '../../codes/FieldType'
import { DataError, type Misfit } from '../DataError'
import type { DataFile } from '../DataFile'
import { decodeGeometry, encodeGeometry, measuresOf } from '../geopackage/geometryBlob'
import { soundHeights } from '../geopackage/soundHeights'
import { quoteName } from '../quoteName'
import { readStyle } from '../readFeatures'
import { MemoryHandle } from '../storage/MemoryHandle'
import { styleColumn, textColumn } from '../systemNames'
import type { Table } from '../Table'
import type { Field, Value } from '../types'
import type { ByteStore } from './CachedFile'
import { deviceBytes } from './deviceBytes'
import { dimensionsOf } from './dimensionsOf'
import { writeLook } from './drawingStyle'
import { escapeXml } from './escapeXml'
import type { Library } from './Library'
import { type FreeFile, LibraryFolder } from './LibraryFolder'
import { standIn } from './mif/columnNames'
import { holdsOnlyDays } from './onlyDays'
import { outlinePlots } from './outlinePlots'
import { tableNames } from './tableNames'

const looks = 'OGR_STYLE'

interface TableFormat {
  driver: string
  options: string[]
  /** What the library must hear as the name of the objects; absent: the file's. */
  layer?: string
  /** Objects keep their own looks and words. */
  keepsLooks?: boolean
  /** All kinds of shape fit into one file. */
  takesAll?: boolean
  /** Only these attributes have a place; absent: all. */
  attributes?: RegExp
  /** What has no shape has no place at all. */
  shapesOnly?: boolean
  /** Stands for a measure that nobody knows. */
  noMeasure?: number
  /** There must be a field. */
  needsField?: boolean
  /** A moment has a place; otherwise days alone do. */
  keepsTimes?: boolean
  /** Bytes that the name of a field has room for. */
  longestName: number
  /** The library takes names of English letters alone, though the format has a place for all. */
  plainNames?: boolean
  /** Whole numbers below this have a place as such. */
  largest?: bigint
  /** How long whole numbers are described, where not as such. */
  longWhole?: [type: string, digits: number]
}

export const tableFormats: Record<string, TableFormat> = {
  shp: {
    driver: 'ESRI Shapefile',
    options: ['-lco', 'ENCODING=UTF-8'],
    longestName: 10,
    largest: 10n ** 18n,
    noMeasure: -Number.MAX_VALUE,
  },
  mif: {
    driver: 'MapInfo File',
    options: ['-dsco', 'FORMAT=MIF', '-lco', 'ENCODING=UTF-8'],
    keepsLooks: true,
    takesAll: true,
    keepsTimes: true,
    longestName: 31,
    plainNames: true,
    needsField: true,
    largest: 2n ** 53n,
    // What the library would write else, programs of a few years ago don't open. It adds two places for a sign and a point.
    longWhole: ['Real', 16],
  },
  dxf: {
    driver: 'DXF',
    // It knows no object of several points.
    options: ['-explodecollections'],
    // Those called "blocks" would be hidden definitions.
    layer: 'entities',
    keepsLooks: true,
    takesAll: true,
    attributes: /^layer$/i,
    shapesOnly: true,
    longestName: 31,
  },
}

/** How a field is described to the library, so that it comes out as the same kind of field. */
const typeNames: Partial<Record<FieldKind, [type: string, more?: string]>> = {
  [FieldType.BOOLEAN]: ['Integer', 'Boolean'],
  [FieldType.BYTE]: ['Integer', 'Int16'],
  [FieldType.INT16]: ['Integer', 'Int16'],
  [FieldType.INT32]: ['Integer'],
  [FieldType.INT64]: ['Integer64'],
  [FieldType.SINGLE]: ['Real', 'Float32'],
  [FieldType.DOUBLE]: ['Real'],
  [FieldType.DATETIME]: ['DateTime'],
}
/** A text without a limit gets the widest field that a table of any format has. */
const widest = 254
/** Millimetres of a screen that shows the whole dataset: there texts look as they do here. */
const screenWidth = 150

/** Numbers the objects where a format has no place for some without any field. The file is a copy, made for this alone. */
export function addNeededField(file: DataFile, table: Table, { needsField }: TableFormat): void {
  if (!needsField || table.fields.length > 0) return
  const from = quoteName(table.name)
  file.db.run(`ALTER TABLE ${from} ADD COLUMN ID INTEGER`)
  file.db.run(`UPDATE ${from} SET ID = ${quoteName(table.key)}`)
}

export interface TableDescription {
  /** Tells the library what to write. */
  text: string
  /** Fields that it must call something else for now, by what it calls them. */
  names: Map<string, string>
}

/**
 * What goes out of the only dataset in a file: its attributes, but not the columns that are ours, and the looks of its
 * objects in words that drawing formats share.
 */
export function describeTable(file: DataFile, table: Table, format: TableFormat): TableDescription {
  const { keepsLooks, takesAll, shapesOnly, attributes = /./, longestName, plainNames, noMeasure } = format
  if (!table.geometry) throw noPlace('no-shapes', `${table.name} is a table without shapes`)
  if (table.kind === DatasetType.CAD && !takesAll)
    throw noPlace('mixed-shapes', 'A drawing holds several kinds of shape, which this format keeps apart')
  outlinePlots(file, table)
  const [column, from] = [table.geometry, table.name].map(quoteName)
  // The file is a copy, made for this alone.
  if (shapesOnly) file.db.run(`DELETE FROM ${from} WHERE ${column} IS NULL`)
  const given = table.fields.filter(({ name }) => attributes.test(name))
  const words = table.hasText && !keepsLooks ? ['TEXT'] : []
  const plain = (name: string) => (plainNames ? name.replace(/[^\p{L}\p{M}\p{N}]/gu, '_') : name)
  const own = tableNames([...given.map(({ name }) => plain(name)), ...words], longestName)
  const called = own.map((name, index) => (plainNames ? standIn(name, index + 1) : name))
  const fields = given.map((field, index) => fieldOf(file, table, field, called[index]!, format))
  if (words.length > 0) fields.push(`<Field name="${called.at(-1)}" src="${textColumn}" type="String"/>`)
  if (keepsLooks && table.hasStyle) addLooks(file, table)
  const text = `<OGRVRTDataSource><OGRVRTLayer name="objects">
<SrcDataSource relativeToVRT="1">source.gpkg</SrcDataSource>
<SrcLayer>${escapeXml(table.name)}</SrcLayer>
<GeometryType>${kindOfShapes(file, table, noMeasure)}</GeometryType>
${keepsLooks && table.hasStyle ? `<Style>${looks}</Style>` : ''}
${fields.join('\n')}
</OGRVRTLayer></OGRVRTDataSource>`
  return { text, names: new Map(own.flatMap((name, i) => (name === called[i] ? [] : [[called[i]!, name]]))) }
}

/** What the library calls the shapes of a dataset: "wkbMultiLineStringZM". */
function kindOfShapes(file: DataFile, table: Table, noMeasure?: number): string {
  const shape = table.shape.replace(/^(MULTI)?(.)(.*)$/, (_, many: string, start: string, rest: string) => {
    const name = `${start}${rest.toLowerCase()}`.replace('string', 'String')
    return `${many ? 'Multi' : ''}${name}`
  })
  const dimensions = dimensionsOf(file, table)
  const heights = dimensions.delete('heights') ? 'Z' : ''
  if (heights) mendHeights(file, table)
  if (shape === 'Geometry') return 'wkbUnknown'
  // Moments are measures too.
  if (dimensions.size === 0) return `wkb${shape}${heights}`
  if (noMeasure) nameNoMeasure(file, table, noMeasure)
  return `wkb${shape}${heights}M`
}

const noPlace = (code: Misfit, message: string) => new DataError('NoPlace', message, { code })

function fieldOf(file: DataFile, table: Table, field: Field, called: string, format: TableFormat): string {
  const { keepsTimes, largest, longWhole } = format
  const { name, type, length } = field
  const column = quoteName(name)
  const holds = (condition: string) =>
    file.db.value(`SELECT 1 FROM ${quoteName(table.name)} WHERE ${condition} LIMIT 1`) !== undefined
  let [kind, more] = typeNames[type] ?? ['String']
  let width = 0
  if (type === FieldType.DATETIME && !keepsTimes) kind = holdsOnlyDays(file, table, field) ? 'Date' : 'String'
  if (type === FieldType.INT64 && largest) {
    if (holds(`${column} >= ${largest} OR ${column} <= -${largest}`)) kind = 'String'
    else if (longWhole) [kind, width] = longWhole
  }
  if (kind === 'String') {
    const sizes = `SELECT max(length(CAST(${column} AS BLOB))) FROM ${quoteName(table.name)}`
    const longest = Number(file.db.value(sizes))
    // Cut off without a word it would be lost.
    if (longest > widest) throw noPlace('long-text', `${name} holds longer texts than this format`)
    width = Math.min(widest, Math.max(length || widest, longest))
  }
  const [subtype, room] = [more && ` subtype="${more}"`, width && ` width="${width}"`]
  return `<Field name="${escapeXml(called)}" src="${escapeXml(name)}" type="${kind}"${subtype || ''}${room || ''}/>`
}

/** The library writes a height as it is stored, or nothing at all. */
function mendHeights({ db }: DataFile, table: Table): void {
  const shape = quoteName(table.geometry!)
  const mended = (stored: Value) => (stored instanceof Uint8Array ? soundHeights(stored) : stored)
  db.define('is_odd', (stored) => Number(mended(stored) !== stored))
  db.define('with_heights', mended)
  db.run(`UPDATE ${quoteName(table.name)} SET ${shape} = with_heights(${shape}) WHERE is_odd(${shape})`)
}

function nameNoMeasure({ db }: DataFile, table: Table, noMeasure: number): void {
  const shape = quoteName(table.geometry!)
  db.define('with_measures', (stored) => {
    const measures = stored instanceof Uint8Array ? measuresOf(stored) : []
    if (!measures.some(Number.isNaN)) return stored
    const known = measures.map((measure) => (Number.isNaN(measure) ? noMeasure : measure))
    return encodeGeometry(decodeGeometry(stored as Uint8Array)!, table.srsId, known)
  })
  db.run(`UPDATE ${quoteName(table.name)} SET ${shape} = with_measures(${shape})`)
}

function addLooks({ db }: DataFile, table: Table): void {
  const { left = 0, right = 0, bottom = 0, top = 0 } = table.bounds ?? {}
  const millimetre = Math.max(right - left, top - bottom) / screenWidth
  db.define('drawing_look', (both) => {
    const [style, text] = JSON.parse(String(both)) as [string | null, string | null]
    return writeLook((style && readStyle(style)) || {}, text ?? undefined, millimetre)
  })
  db.run(`ALTER TABLE ${quoteName(table.name)} ADD COLUMN ${looks} TEXT`)
  db.run(
    `UPDATE ${quoteName(table.name)} SET ${looks} = drawing_look(json_array(${styleColumn}, ${textColumn}))`,
  )
}

/** Answers the files that were made, by the names they should have. */
export function writeTable(
  library: Library,
  kind: string,
  source: ByteStore,
  description: string,
  name: string,
  free: FreeFile[],
  more: string[] = [],
): { name: string; path: string }[] {
  const { driver, options, layer = name } = tableFormats[kind]!
  const about = new MemoryHandle()
  about.write(new TextEncoder().encode(description), { at: 0 })
  const folder = new LibraryFolder(
    library,
    '/table',
    { 'source.gpkg': source, 'source.vrt': deviceBytes(about) },
    free,
  )
  try {
    const opened = library.open(`${folder.path}/source.vrt`, ['OGR_VRT', 'GPKG'])
    const target = `${folder.path}/${name}.${kind}`
    library.translate('GDALVectorTranslate', [opened], target, [
      '-f',
      driver,
      '-nln',
      layer,
      ...options,
      ...more,
    ])
    library.close(opened)
  } finally {
    folder.close()
  }
  return folder.made
}
