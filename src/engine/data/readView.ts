import { transformer } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import type { DataFile } from './DataFile'
import { foremost } from './foremost'
import { sortBy, widthOf } from './index/curveOrder'
import type { Found, SpatialIndex } from './index/SpatialIndex'
import { QuickWay, type Way } from './QuickWay'
import { quoteName } from './quoteName'
import { columnNamed, type RecordPages } from './RecordPages'
import { readStyle } from './readFeatures'
import { styleColumn, textColumn } from './systemNames'
import type { Table } from './Table'
import type { ViewBlock, ViewQuery } from './types'
import { ViewBlockBuilder } from './viewBlock'

/**
 * Of objects that fall on each other one is shown for each square of so many pixels. Markers left out would add next to nothing,
 * for they are wider than their square. Lines and regions that are shown stand for the others too.
 */
const cellPixels = { points: 5, lines: 1.5, regions: 4 }
/** Squares of regions may be as small as this where few are shown: then fewer share a colour. */
const leastRegionPixels = 2
/** Regions smaller than so many pixels can't be told apart; half as many where none is left out. */
const grainPixels = 4
/** Where more regions share a pixel of the device, it no longer matters where each lies. */
const mostInPixel = 2
/** Among so many, a quarter of that has to do. */
const manyMarks = 300_000
const foremostCell = 8
/** For markers and lines at least so wide; smaller ones need smaller squares. */
const usualWidth = { points: 10, lines: 1.5, regions: 0 }
const leastShare = 0.25
/** How far off a position may be drawn, in pixels. */
const drawnOff = 0.2

/** What a map needs of one dataset for one picture, out of one of the areas where the dataset has it. */
export function readView(
  file: DataFile,
  pages: RecordPages,
  table: Table,
  index: SpatialIndex,
  query: ViewQuery,
  area: Bounds,
  /** How wide all these areas are together. */
  span: number,
): ViewBlock {
  const { left, bottom, right, top } = query.bounds
  // To the north a degree is longer than to the east.
  const scale = Math.sqrt((span * (area.top - area.bottom)) / ((right - left) * (top - bottom))) || 1
  const pixel = query.pixel * scale
  const meeting = query.filter ? pages.ids(table, { filter: query.filter }) : undefined
  // A field may have gone since a map was made to tell of it.
  const fields = query.fields?.filter((name) => columnNamed(table, name)) ?? []
  const chosen =
    query.thinning === 'foremost'
      ? foremost({ pages, table, index }, { area, cell: pixel * foremostCell, fields }, meeting)
      : undefined
  const kind = kindOf(table)
  const share = Math.max(leastShare, Math.min(1, (query.width ?? Infinity) / usualWidth[kind]))
  const most = query.thinning ? 0 : cellPixels[kind] * pixel * share
  const least = kind === 'regions' ? Math.min(most, leastRegionPixels * pixel) : most
  const found = index.find(area, pixel, { least, most, grain: grainPixels * pixel }, chosen ?? meeting)
  // Later objects cover earlier ones, whatever order the index has. Among thousands of one look that can't be seen.
  const isPlain = found.cell.width > 0 && fields.length === 0 && !table.hasText && !table.hasStyle
  const isUnordered = isPlain && (kind !== 'regions' || areGrains(found, pixel))
  const order = isUnordered ? undefined : ascending(found.ids)

  const way = new QuickWay(transformer(table.crs, query.crs), area, query.pixel * drawnOff)
  const marks = found.crowds?.markCount
  const builder = new ViewBlockBuilder(way, query.pixel, found.count, !table.hasStyle, marks)
  const sql = `SELECT ${quoteName(table.key)}, ${quoteName(table.geometry!)} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`
  const { ids, boxes, shapes, simple, starts, grid } = found
  const addGrain = grainAdder(found, builder, scale, pixel / (query.ratio ?? 1))
  const add = (n: number) => {
    const id = ids[n]!
    const shape = shapes[n]!
    const numbers = simple[n]
    if (shape === 0 && table.shape === 'POINT') builder.point(id, boxes[4 * n]!, boxes[4 * n + 1]!)
    else if (shape === 2 && isGrain(found, n, pixel)) addGrain(n)
    else if (shape === 1 && standsForCell(found, n)) builder.box(id, shape, throughCell(found, n))
    else if (numbers && numbers[starts[n]!]! > 0) builder.simple(id, shape, numbers, starts[n]!, grid)
    else if (numbers && shape > 0) builder.box(id, shape, boxOf(found, n))
    else file.db.each(sql, [id], (row) => builder.stored(id, row.bytes(1)))
  }
  file.db.transaction(() => {
    for (let n = 0; n < found.count; n++) add(order ? order[n]! : n)
  })
  const block = builder.finish(found.cell.width > 0 || chosen !== undefined)
  if (block.thinned && index.isProvisional) block.provisional = true
  if (query.thinning === 'none' && order)
    block.boxes = boxesOf(block.ids, found, order, transformer(table.crs, query.crs))
  addValues(file, pages, table, block, fields)
  return block
}

/** Places of ids from the least to the greatest. */
function ascending(ids: Float64Array): Uint32Array {
  const high = new Uint32Array(ids.length)
  const low = new Uint32Array(ids.length)
  for (let n = 0; n < ids.length; n++) {
    high[n] = Math.floor(ids[n]! / 2 ** 32) + 2 ** 31
    low[n] = ids[n]!
  }
  return sortBy(high, low)
}

function kindOf({ shape }: Table): keyof typeof cellPixels {
  if (shape.endsWith('POLYGON')) return 'regions'
  return shape.endsWith('LINESTRING') ? 'lines' : 'points'
}

/** Of the objects that came into the block, in the system of the map. */
function boxesOf(ids: Float64Array, found: Found, order: Uint32Array, way: Way): Float64Array {
  const boxes = new Float64Array(4 * ids.length)
  let at = 0
  for (const n of order) {
    if (found.ids[n] !== ids[at]) continue
    const { left, bottom, right, top } = boxOf(found, n)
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

function boxOf({ boxes }: Found, n: number): Bounds {
  return { left: boxes[4 * n]!, bottom: boxes[4 * n + 1]!, right: boxes[4 * n + 2]!, top: boxes[4 * n + 3]! }
}

/** Whether an object is so small that others of its cell may have been left out. */
function standsForCell(found: Found, n: number): boolean {
  const { cell } = found
  if (cell.width === 0) return false
  return widthOf(found.shapes[n]!, boxOf(found, n)) < Math.sqrt(cell.width * cell.height)
}

function isGrain({ cell, crowds, boxes }: Found, n: number, pixel: number): boolean {
  const isThinned = cell.width > 0
  const most = (isThinned ? grainPixels : grainPixels / 2) * pixel
  return (
    (isThinned || crowds !== undefined) &&
    boxes[4 * n + 2]! - boxes[4 * n]! < most &&
    boxes[4 * n + 3]! - boxes[4 * n + 1]! < most
  )
}

function areGrains(found: Found, pixel: number): boolean {
  for (let n = 0; n < found.count; n++) if (found.shapes[n] !== 2 || !isGrain(found, n, pixel)) return false
  return true
}

function cellAround({ cell, grid }: Found, { left, bottom, right, top }: Bounds): Bounds {
  const x = grid.left + Math.floor(((left + right) / 2 - grid.left) / cell.width) * cell.width
  const y = grid.bottom + Math.floor(((bottom + top) / 2 - grid.bottom) / cell.height) * cell.height
  return { left: x, bottom: y, right: x + cell.width, top: y + cell.height }
}

/** Adds regions that can hardly be told apart. `scale` makes map units of theirs, `pixel` is one of the device. */
function grainAdder(
  found: Found,
  builder: ViewBlockBuilder,
  scale: number,
  pixel: number,
): (n: number) => void {
  const { ids, crowds, cell } = found
  const ground = cell.width * cell.height
  const inPixel = crowds && crowds.markCount > manyMarks ? mostInPixel / 4 : mostInPixel
  const mostMarked = (inPixel * ground) / pixel ** 2
  /** Indexes of older versions don't know what is covered: then it is all. */
  const guessed = (n: number, width: number) => (standsForCell(found, n) ? -ground / width ** 2 : 0)
  return (n) => {
    const id = ids[n]!
    const box = boxOf(found, n)
    const width = crowds ? crowds.widths[n]! : Math.sqrt((box.right - box.left) * (box.top - box.bottom))
    const number = crowds ? crowds.numbers[n]! : guessed(n, width)
    if (number === 0) builder.grain(id, box, width / scale, 0)
    else if (number < 0 || number > mostMarked)
      builder.grain(id, cellAround(found, box), width / scale, -Math.abs(number))
    else builder.marks(id, cellAround(found, box), width / scale, found, n)
  }
}

/**
 * A line that stands for its neighbours runs through their cell the way that it goes itself, as far as they do together: aslant
 * where that is farther than across.
 */
function throughCell(found: Found, n: number): Bounds {
  const box = boxOf(found, n)
  const { width, height } = found.cell
  const length = found.share * Math.hypot(box.right - box.left, box.top - box.bottom)
  const isAcross = box.right - box.left > box.top - box.bottom
  const [most, room] = isAcross ? [width, height] : [height, width]
  const along = Math.min(length, most)
  const slant = Math.min(room, Math.sqrt(length ** 2 - along ** 2)) * (found.ids[n]! % 2 ? 1 : -1)
  const around = length < most ? box : cellAround(found, box)
  const [x, y] = [(around.left + around.right) / 2, (around.bottom + around.top) / 2]
  const [across, up] = isAcross ? [along / 2, slant / 2] : [slant / 2, along / 2]
  return { left: x - across, bottom: y - up, right: x + across, top: y + up }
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
  /** Objects that look alike share their look, which then is made ready only once. */
  const looks = new Map<string, (typeof styles)[number]>()
  const lookOf = (style: string) => {
    const known = looks.get(style)
    if (known !== undefined) return known
    const look = readStyle(style) ?? null
    looks.set(style, look)
    return look
  }
  file.db.eachKey(sql, block.ids, (row) => {
    texts.push(row.cell(0) as string | null)
    const style = row.cell(1)
    styles.push(typeof style === 'string' ? lookOf(style) : null)
  })
  if (table.hasText) block.texts = texts
  if (table.hasStyle) block.styles = styles
}
