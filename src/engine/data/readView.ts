import { transformer } from '../geometry/crs'
import type { CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import type { Hit, SpatialIndex } from './index/SpatialIndex'
import { QuickWay } from './QuickWay'
import { quoteName } from './quoteName'
import { columnNamed } from './RecordPages'
import { cellValue, readStyle } from './readFeatures'
import { styleColumn, type Table, textColumn } from './Table'
import type { Value, ViewBlock, ViewQuery } from './types'
import { movedBounds, ViewBlockBuilder } from './viewBlock'

/** Of objects that fall on each other one is shown for each square of so many pixels. */
const cellPixels = { points: 4, shapes: 3 }
/** How far off a position may be drawn, in pixels. */
const drawnOff = 0.2

/** What a map needs of one dataset for one picture. `meeting` holds the ids that meet the query's condition, sorted. */
export function readView(
  file: DataFile,
  table: Table,
  index: SpatialIndex,
  query: ViewQuery,
  meeting?: ArrayLike<number>,
): ViewBlock {
  const area = movedBounds(query.bounds, wayBetween(query.crs, table.crs))
  const scale = (area.right - area.left) / (query.bounds.right - query.bounds.left) || 1
  const pixel = query.pixel * scale
  const found = index.find(
    area,
    pixel,
    pixel * (table.shape === 'POINT' ? cellPixels.points : cellPixels.shapes),
  )
  const hits = meeting ? found.hits.filter(({ id }) => holds(meeting, id)) : found.hits
  // Later objects cover earlier ones, whatever order the index has.
  hits.sort((a, b) => a.id - b.id)

  const way = new QuickWay(wayBetween(table.crs, query.crs), area, query.pixel * drawnOff)
  const builder = new ViewBlockBuilder(way, query.pixel)
  const sql = `SELECT ${quoteName(table.key)}, ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  for (const hit of hits) {
    const { id, shape, simple } = hit
    if (shape === 0 && table.shape === 'POINT') builder.point(id, hit.left, hit.bottom)
    else if (shape > 0 && isTiny(hit, found.cell)) builder.box(id, shape, widened(hit, found.cell))
    else if (simple && simple.numbers[simple.at]! > 0)
      builder.simple(id, shape, simple.numbers, simple.at, found.grid)
    else if (simple && shape > 0) builder.box(id, shape, hit)
    else file.db.eachBlob(sql, [id], (_, blob) => builder.stored(id, blob))
  }
  const block = builder.finish(found.cell > 0)
  addValues(file, table, block, query.fields ?? [])
  return block
}

/** Data without a known system are drawn as they are. */
export const wayBetween = (from: CoordinateSystem, to: CoordinateSystem) =>
  from.definition && to.definition ? transformer(from, to) : null

const isTiny = ({ left, bottom, right, top }: Hit, cell: number) =>
  Math.max(right - left, top - bottom) < cell

/** The one that stands for its neighbours fills their square, so that together they still look like an area. */
function widened({ left, bottom, right, top }: Hit, cell: number) {
  const [x, y] = [(left + right) / 2, (bottom + top) / 2]
  return { left: x - cell / 2, bottom: y - cell / 2, right: x + cell / 2, top: y + cell / 2 }
}

function holds(sorted: ArrayLike<number>, id: number): boolean {
  let [start, end] = [0, sorted.length]
  while (start < end) {
    const middle = (start + end) >>> 1
    if (sorted[middle]! < id) start = middle + 1
    else end = middle
  }
  return sorted[start] === id
}

/** Attributes, words and looks of the objects in a block. */
function addValues(file: DataFile, table: Table, block: ViewBlock, fields: string[]): void {
  const columns = fields.map((name) => {
    const column = columnNamed(table, name)
    if (column) return column
    throw new DataError('NotFound', `There is no field ${name}`)
  })
  const types = columns.map((column) => table.fields.find((field) => field.name === column)?.type ?? 0)
  const lists = columns.map((): Value[] => [])
  const texts: (string | null)[] = []
  const styles: NonNullable<ViewBlock['styles']> = []
  const all = [...columns]
  if (table.hasText) all.push(textColumn)
  if (table.hasStyle) all.push(styleColumn)
  if (all.length > 0) {
    const sql = `SELECT ${all.map(quoteName).join(', ')} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
    for (const id of block.ids)
      file.db.each(sql, [id], (row) => {
        lists.forEach((list, index) => {
          list.push(cellValue(types[index]!, row.get(index) as Value))
        })
        if (table.hasText) texts.push(row.get(columns.length) as string | null)
        if (!table.hasStyle) return
        const style = row.get(all.length - 1)
        styles.push(typeof style === 'string' ? (readStyle(style) ?? null) : null)
      })
  }
  block.values = Object.fromEntries(fields.map((name, index) => [name, lists[index]!]))
  if (table.hasText) block.texts = texts
  if (table.hasStyle) block.styles = styles
}
