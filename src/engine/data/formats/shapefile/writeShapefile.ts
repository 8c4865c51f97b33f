/**
 * Writes the objects of a dataset as a shapefile. The library has written one with the first object alone: what that says
 * about kind, system and columns holds for all.
 */
import { FieldType } from '../../../codes/FieldType'
import type { DataFile } from '../../DataFile'
import { quoteName } from '../../quoteName'
import type { Table } from '../../Table'
import type { CachedFile } from '../CachedFile'
import { RowWriter } from './RowWriter'
import { ShapeRecords } from './ShapeRecords'

const headSize = 100
const endOfRows = 26
/** Places are counted in steps of two bytes. */
const mostBytes = 2 ** 32 - 2 ** 20

/** Whether each column of the shapefile is one of the dataset. */
export const hasPlainRows = ({ fields, hasText }: Table) =>
  fields.length > 0 && !hasText && fields.every(({ type }) => type !== FieldType.LONGBINARY)

/**
 * False, with the files unfinished, where there is more to a shape than flat positions, or not room for every column: then
 * the library must see to it.
 */
export function writeShapefile(
  file: DataFile,
  table: Table,
  { shp, shx, dbf }: Record<'shp' | 'shx' | 'dbf', CachedFile>,
): boolean {
  const head = new DataView(new ArrayBuffer(headSize))
  shp.read(new Uint8Array(head.buffer), 0)
  const shapes = new ShapeRecords(head.getInt32(32, true))

  const [key, from, shape] = [table.key, table.name, table.geometry!].map(quoteName)
  const columns = table.fields.map(({ name }) => quoteName(name))
  const longest = columns.map((column) => `coalesce(max(length(CAST(${column} AS BLOB))), 0)`)
  const [lengths] = file.db.rows(`SELECT ${longest.join(', ')} FROM ${from}`) as [number[]]
  const start = new DataView(new ArrayBuffer(32))
  dbf.read(new Uint8Array(start.buffer), 0)
  const about = new Uint8Array(start.getUint16(8, true))
  dbf.read(about, 0)
  if (about.length !== 33 + 32 * table.fields.length) return false
  const rows = new RowWriter(about, table.fields, lengths, file.count(table))

  let [count, place, rowAt, isPlain] = [0, headSize, about.length, true]
  const note = new DataView(new ArrayBuffer(8))
  const noted = new Uint8Array(note.buffer)
  file.db.each(`SELECT ${[shape, ...columns].join(', ')} FROM ${from} ORDER BY ${key}`, [], (row) => {
    const content = isPlain && place < mostBytes ? shapes.of(row.bytes(0)) : undefined
    isPlain = content !== undefined
    if (!content) return
    note.setInt32(4, content.length / 2)
    note.setInt32(0, place / 2)
    shx.write(noted, headSize + count * 8)
    note.setInt32(0, ++count)
    shp.write(noted, place)
    shp.write(content, place + 8)
    place += 8 + content.length
    const cells = rows.row(row, 1)
    dbf.write(cells, rowAt)
    rowAt += cells.length
  })
  if (!isPlain) return false

  dbf.write(about, 0)
  dbf.write(Uint8Array.of(endOfRows), rowAt)
  shapes.reach.forEach((side, n) => {
    head.setFloat64(36 + n * 8, Number.isFinite(side) ? side : 0, true)
  })
  for (const [part, size] of [
    [shp, place],
    [shx, headSize + count * 8],
  ] as const) {
    head.setInt32(24, size / 2)
    part.write(new Uint8Array(head.buffer), 0)
  }
  return true
}
