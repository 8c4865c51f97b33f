import { transformer } from '../geometry/crs'
import type { DataFile } from './DataFile'
import { foremost } from './foremost'
import type { Hit, SpatialIndex } from './index/SpatialIndex'
import { QuickWay, type Way } from './QuickWay'
import { quoteName } from './quoteName'
import { columnNamed, type RecordPages } from './RecordPages'
import { readStyle } from './readFeatures'
import { styleColumn, type Table, textColumn } from './Table'
import type { ViewBlock, ViewQuery } from './types'
import { movedBounds, ViewBlockBuilder } from './viewBlock'

/** Of objects that fall on each other one is shown for each square of so many pixels. */
const cellPixels = { points: 4, shapes: 3, foremost: 8 }
/** How far off a position may be drawn, in pixels. */
const drawnOff = 0.2

/** What a map needs of one dataset for one picture. */
export function readView(
  file: DataFile,
  pages: RecordPages,
  table: Table,
  index: SpatialIndex,
  query: ViewQuery,
): ViewBlock {
  const area = movedBounds(query.bounds, transformer(query.crs, table.crs))
  const scale = (area.right - area.left) / (query.bounds.right - query.bounds.left) || 1
  const pixel = query.pixel * scale
  const meeting = query.filter ? pages.ids(table, { filter: query.filter }) : undefined
  // A field may have gone since a map was made to tell of it.
  const fields = query.fields?.filter((name) => columnNamed(table, name)) ?? []
  const chosen =
    query.thinning === 'foremost'
      ? foremost({ pages, table, index }, { area, cell: pixel * cellPixels.foremost, fields }, meeting)
      : undefined
  const cell = pixel * (table.shape === 'POINT' ? cellPixels.points : cellPixels.shapes)
  const found = index.find(area, pixel, query.thinning ? 0 : cell, chosen ?? meeting)
  const { hits } = found
  // Later objects cover earlier ones, whatever order the index has.
  hits.sort((a, b) => a.id - b.id)

  const way = new QuickWay(transformer(table.crs, query.crs), area, query.pixel * drawnOff)
  const builder = new ViewBlockBuilder(way, query.pixel)
  const sql = `SELECT ${quoteName(table.key)}, ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  const add = (hit: Hit) => {
    const { id, shape, simple } = hit
    if (shape === 0 && table.shape === 'POINT') builder.point(id, hit.left, hit.bottom)
    else if (shape > 0 && isTiny(hit, found.cell)) builder.box(id, shape, widened(hit, found.cell))
    else if (simple && simple.numbers[simple.at]! > 0)
      builder.simple(id, shape, simple.numbers, simple.at, found.grid)
    else if (simple && shape > 0) builder.box(id, shape, hit)
    else file.db.each(sql, [id], (row) => builder.stored(id, row.bytes(1)))
  }
  file.db.transaction(() => hits.forEach(add))
  const block = builder.finish(found.cell > 0 || chosen !== undefined)
  if (query.thinning === 'none') block.boxes = boxesOf(block.ids, hits, transformer(table.crs, query.crs))
  addValues(file, pages, table, block, fields)
  return block
}

/** Of the objects that came into the block, in the system of the map. Both are in the order of ids. */
function boxesOf(ids: Float64Array, hits: Hit[], way: Way): Float64Array {
  const boxes = new Float64Array(4 * ids.length)
  let at = 0
  for (const { id, left, bottom, right, top } of hits) {
    if (id !== ids[at]) continue
    const corners = [
      [left, bottom],
      [right, bottom],
      [left, top],
      [right, top],
    ].map((corner) => way?.(corner) ?? corner)
    const [xs, ys] = [0, 1].map((axis) => corners.map((corner) => corner[axis]!)) as [number[], number[]]
    boxes.set([Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)], 4 * at++)
  }
  return boxes
}

const isTiny = ({ left, bottom, right, top }: Hit, cell: number) =>
  Math.max(right - left, top - bottom) < cell

/** The one that stands for its neighbours fills their square, so that together they still look like an area. */
function widened({ left, bottom, right, top }: Hit, cell: number) {
  const [x, y] = [(left + right) / 2, (bottom + top) / 2]
  return { left: x - cell / 2, bottom: y - cell / 2, right: x + cell / 2, top: y + cell / 2 }
}

/** Attributes, words and looks of the objects in a block. */
function addValues(
  file: DataFile,
  pages: RecordPages,
  table: Table,
  block: ViewBlock,
  fields: string[],
): void {
  for (const name of fields) block.values[name] = pages.values(table, name, block.ids)
  if (!table.hasText && !table.hasStyle) return
  const columns = [table.hasText ? textColumn : 'NULL', table.hasStyle ? styleColumn : 'NULL']
  const sql = `SELECT ${columns.join(', ')} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  const texts: (string | null)[] = []
  const styles: NonNullable<ViewBlock['styles']> = []
  file.db.eachKey(sql, block.ids, (row) => {
    texts.push(row.cell(0) as string | null)
    const style = row.cell(1)
    styles.push(typeof style === 'string' ? (readStyle(style) ?? null) : null)
  })
  if (table.hasText) block.texts = texts
  if (table.hasStyle) block.styles = styles
}
