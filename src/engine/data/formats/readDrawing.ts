import { extension } from '@/platform/files/path'
import { isPlaced, unknownSystem } from '../../geometry/crs'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import type { Field, Value } from '../types'
import { areNumbers } from '../unplacedObjects'
import type { ByteStore } from './CachedFile'
import { readLook } from './drawingStyle'
import { eachFeature } from './eachFeature'
import type { Library, Source } from './Library'
import { type FreeFile, LibraryFolder } from './LibraryFolder'
import { withLegibleHead } from './legibleHead'
import { holdsCollections } from './mif/holdsCollections'
import { rowsIn } from './mif/rowsIn'
import { withNamedCharset } from './namedCharset'
import type { ForeignFeatures, Lost } from './storeFeatures'

const looks = 'OGR_STYLE'
const made = 'made.gpkg'

interface LayerList {
  layers: { name: string; featureCount?: number }[]
}

/**
 * Lets the library turn a file with objects into a data file, the looks of the objects among their values. `driver` is
 * the one that knows the format.
 */
export function translateDrawing(
  library: Library,
  driver: string,
  name: string,
  files: Record<string, ByteStore>,
  into: FreeFile,
  onRead: (share: number) => void,
): void {
  if (driver === 'CAD' || driver === 'DXF') refuseOther(files[name]!)
  if (driver === 'DXF') library.choose('DXF_ENCODING', oldLetters(files[name]!))
  const table = Object.keys(files).find((each) => extension(each) === 'mid')
  const legible = () => withLegibleHead(withNamedCharset(files[name]!, table ? files[table] : undefined))
  const given = driver === 'MapInfo File' ? { ...files, [name]: legible() } : files
  const folder = new LibraryFolder(library, '/drawing', given, [into])
  folder.onRead = onRead
  try {
    const source = library.open(`${folder.path}/${name}`, [driver])
    const layersOf = (each: Source, ...options: string[]) =>
      (library.describe(each, 'GDALVectorInfo', ['-so', '-noextent', ...options]) as LayerList).layers
    const target = `${folder.path}/${made}`
    // What is gathered from several kinds of shape comes apart; everything else stays one object.
    const kinds = driver === 'MapInfo File' && !holdsCollections(files[name]!) ? [false] : [false, true]
    let isBegun = false
    // To count its objects, the library reads the whole file.
    for (const layer of layersOf(source, '-nocount'))
      for (const gathered of kinds) {
        const from = `"${layer.name.replaceAll('"', '\\"')}"`
        const condition = gathered
          ? "OGR_GEOMETRY = 'GEOMETRYCOLLECTION'"
          : "OGR_GEOMETRY IS NULL OR OGR_GEOMETRY <> 'GEOMETRYCOLLECTION'"
        library.translate('GDALVectorTranslate', [source], target, [
          ...['-f', 'GPKG', '-sql', `SELECT *, ${looks} FROM ${from} WHERE ${condition}`],
          ...['-nln', gathered ? `${layer.name} parts` : layer.name, '-lco', 'SPATIAL_INDEX=NO'],
          ...['-lco', 'FID=ov_key', '-lco', 'GEOMETRY_NAME=ov_shape', '-nlt', 'GEOMETRY'],
          ...(gathered ? ['-explodecollections'] : []),
          ...(isBegun ? ['-update'] : []),
        ])
        isBegun = true
      }
    if (table) {
      const rows = rowsIn(files[table]!)
      const taken = library.open(target, ['GPKG'])
      const isWhole = [taken, source].some((each) => (layersOf(each)[0]?.featureCount ?? rows) >= rows)
      library.close(taken)
      // The library takes the end of a file for that of the drawing, wherever it is.
      if (!isWhole) throw new DataError('Damaged', 'This drawing has fewer objects than its table')
    }
    library.close(source)
  } finally {
    folder.close()
  }
}

/** Most drawings of today are whole, but in forms that only few programs know. */
function refuseOther(drawing: ByteStore): void {
  const start = new Uint8Array(Math.min(22, drawing.size))
  drawing.read(start, 0)
  if (otherDrawing.test(new TextDecoder('latin1').decode(start)))
    throw new DataError('Untaken', 'A drawing of another version', { code: 'other-drawing' })
}

/** The library knows what newer drawings say of their letters, not "dos850". */
function oldLetters(drawing: ByteStore): string | null {
  const head = new Uint8Array(Math.min(headSize, drawing.size))
  drawing.read(head, 0)
  const said = /\$DWGCODEPAGE\s+3\s+dos(\d+)/i.exec(new TextDecoder('latin1').decode(head))
  return said && `CP${said[1]}`
}

/** What a drawing says of itself stands within so many bytes. */
const headSize = 1 << 16

/** A DWG file begins with its version, one of bytes in place of texts with its name. */
const otherDrawing = /^(?:AC(?!1015)\d|AutoCAD Binary DXF)/

/** Objects between two words on how far the reading is. */
const toldEvery = 5000

/** The objects that `translateDrawing` has left in a data file. They are read twice. */
export function drawnFeatures(
  file: DataFile,
  swapsBlackAndWhite: boolean,
  onRead: (share: number) => void = () => {},
): ForeignFeatures {
  const tables = file.tables
  const systems = tables.map(({ crs }) => crs)
  const fields = tables.flatMap((table) => table.fields).filter(({ name }) => name !== looks)
  const lost: Lost = { objects: 0, values: [] }
  const toRead = 2 * tables.reduce((sum, table) => sum + file.count(table), 0)
  let seen = 0
  /** Most objects look like the one before. */
  let last = { look: '', seen: readLook('') }
  const lookOf = (look: string) => {
    if (look !== last.look) last = { look, seen: readLook(look, swapsBlackAndWhite) }
    return last.seen
  }
  return {
    lost,
    crs: systems.find(isPlaced) ?? systems.find(({ original }) => original) ?? unknownSystem,
    described: new Map(fields.map((field) => [field.name, unlimited(field)])),
    *read() {
      lost.objects = 0
      for (const table of tables)
        for (const { geometry, values } of eachFeature(file, table)) {
          if (++seen % toldEvery === 0) onRead(Math.min(1, seen / toRead))
          // The library takes the word "nan" for one.
          if (geometry && !areNumbers(geometry.coordinates)) {
            lost.objects++
            continue
          }
          const { [looks]: look, ...others } = values
          const texts = Object.entries(others).map(([name, value]) => [name, withLetters(value)])
          yield { geometry, values: Object.fromEntries(texts), ...lookOf(String(withLetters(look ?? ''))) }
        }
    },
  }
}

/** Drawings write letters beyond those of their own language as "\U+00E4". */
const withLetters = (value: Value) =>
  typeof value === 'string'
    ? value.replace(/\\U\+([\da-f]{4})/gi, (_, code: string) =>
        String.fromCharCode(Number.parseInt(code, 16)),
      )
    : value

/** A text as wide as a format allows has no limit of its own. */
const unlimited = (field: Field) => (field.length >= 254 ? { ...field, length: 0 } : field)
