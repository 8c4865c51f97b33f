/*
 * Cuts each named dataset along one ring and writes what is left into another data file. The ring
 * is first brought into the dataset's own coordinate system; then objects are clipped in batches,
 * while rasters are reduced to a window of cells or blanked with NaN. Objects pass three sieves in
 * turn: the blob must be readable, the box must meet that of the area, and clipping must leave
 * something. Damaged objects are summed over the datasets and reported once at the end.
 */
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { createDataset, createRasterDataset } from '../data/defineDataset'
import { storedBounds } from '../data/geopackage/geometryBlob'
import { meets } from '../data/index/SpatialIndex'
import { quoteName } from '../data/quoteName'
import { RecordPages } from '../data/RecordPages'
import { isRaster } from '../data/raster/describeRaster'
import { readFeatures } from '../data/readFeatures'
import type { Table } from '../data/Table'
import type { CellWindow, Feature } from '../data/types'
import { boundsOf } from '../geometry/bounds'
import { clipGeometry } from '../geometry/clipGeometry'
import { transformer } from '../geometry/crs'
import { geos } from '../geometry/geos'
import { pointInRegion } from '../geometry/pointInRegion'
import type { Region } from '../geometry/region'
import type { Bounds, CoordinateSystem, Line } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'

/** What happens to one dataset. */
export interface Cut {
  /** What lies there is kept. */
  side: 'inside' | 'outside'
  /** False: objects stay whole, and grids are cut along their cells. */
  isExact: boolean
  /** Only the objects that meet it are cut at all. */
  filter: string
}

interface ClipOrder {
  /** The area's closed edge. */
  ring: Line
  crs: CoordinateSystem
  /** One for each dataset. */
  cuts: Cut[]
}

/** Objects read and written at a time, and cells to a side. */
const atOnce = 500
const cellsAtOnce = 1024
/** An edge that is straight on the map may bend in another system: it gets so many vertices more. */
const bends = 16

type Tell = (share: number) => void

/**
 * Cuts datasets along an area. What is left of each becomes one of the same name; a picture that lies elsewhere leaves
 * nothing, and its name is answered empty.
 */
export async function clipDatasets({
  from,
  names,
  into,
  order,
  tell,
  leaveOut,
}: SideJob<ClipOrder>): Promise<string[]> {
  const made: string[] = []
  let damaged = 0
  for (const [place, name] of names.entries()) {
    const table = from.table(name)
    const area: Region = { type: 'Polygon', coordinates: [inSystem(order.ring, order.crs, table.crs)] }
    const cut = order.cuts[place]
    // Datasets share the progress equally: halfway through the second of four gives (1 + 0.5) / 4
    // = 0.375.
    const tellPart = (share: number) => tell((place + share) / names.length)
    if (!isRaster(table)) damaged += await clipObjects(from, table, into, area, cut, tellPart)
    else if (!(await clipCells(from, table, into, area, cut, tellPart))) {
      // The empty name holds the place, so that the answers stay in step with `names`.
      made.push('')
      continue
    }
    made.push(name)
  }
  if (damaged) leaveOut(damaged)
  return made
}

/** Answers how many objects are damaged beyond repair. */
async function clipObjects(
  from: DataFile,
  table: Table,
  into: DataFile,
  area: Region,
  { side, isExact, filter }: Cut,
  tell: Tell,
): Promise<number> {
  const engine = await geos()
  const { name, kind: type, crs, description, fields, shape } = table
  createDataset(into, { name, type, crs, description, fields, multiPoint: shape === 'MULTIPOINT' })
  const near = nearTo(from, table, boundsOf(area))
  let damaged = 0
  // An object away from the area needs no clipping: 'outside' keeps it whole, 'inside' drops it.
  // One without a shape is never in `near` and is dropped for both sides.
  const cut = (feature: Feature): Feature[] => {
    if (!near.has(feature.id)) return side === 'outside' && feature.geometry ? [feature] : []
    try {
      // Clipping decides even when `isExact` is false: an object with nothing left on the wanted
      // side goes, any other keeps its uncut shape.
      const geometry = feature.geometry && clipGeometry(feature.geometry, area, side, engine)
      return geometry ? [{ ...feature, geometry: isExact ? geometry : feature.geometry }] : []
    } catch {
      damaged++
      return []
    }
  }
  const ids = new RecordPages(from).ids(table, { filter })
  for (let at = 0; at < ids.length; at += atOnce) {
    const some = Array.from({ length: Math.min(atOnce, ids.length - at) }, (_, i) => ids.at(at + i)!)
    const sound = readSound(from, table, some)
    // Unreadable objects never reach `cut`, so none is counted twice.
    damaged += some.length - sound.length
    const kept = sound.flatMap(cut)
    // By their ids others know them: an animation of plot symbols does.
    into.write((writer) => {
      for (const feature of kept) writer.insert(into.table(name), feature)
    })
    tell(at / ids.length)
  }
  return damaged
}

/** A damaged shape costs no other object. */
function readSound(from: DataFile, table: Table, ids: number[]): Feature[] {
  // Reads the batch at once and halves it only when something in it is damaged, until the bad
  // object stands alone and is dropped. With ids 1 to 3 and 1 damaged, [1] answers nothing and [2,
  // 3] is read whole. Ids stay in order, and the caller finds the loss from the difference in
  // length.
  try {
    return readFeatures(from.db, table, ids)
  } catch (error) {
    if (!(error instanceof DataError) || error.name !== 'Damaged') throw error
    if (ids.length === 1) return []
    const half = ids.length >> 1
    return [ids.slice(0, half), ids.slice(half)].flatMap((some) => readSound(from, table, some))
  }
}

/** The objects whose boxes meet these bounds, found without unpacking their shapes. */
function nearTo({ db }: DataFile, table: Table, reach: Bounds): Set<number> {
  const near = new Set<number>()
  const [key, shape] = [table.key, table.geometry!].map(quoteName)
  db.each(`SELECT ${key}, ${shape} FROM ${quoteName(table.name)} WHERE ${shape} IS NOT NULL`, [], (row) => {
    if (isNear(row.bytes(1), reach)) near.add(row.number(0))
  })
  return near
}

/** A damaged shape may lie anywhere: reading it tells. */
function isNear(shape: Uint8Array, reach: Bounds): boolean {
  try {
    const box = storedBounds(shape)
    return box !== null && meets(box, reach)
  } catch {
    return true
  }
}

/** False: nothing lies there. */
async function clipCells(
  from: DataFile,
  table: Table,
  into: DataFile,
  area: Region,
  { side, isExact }: Cut,
  tell: Tell,
): Promise<boolean> {
  const { name, bounds, crs, kind: type } = table
  const raster = from.raster(table)
  const { width, height, bands, classes } = raster.size
  if (!bounds) throw new DataError('Damaged', `${name} holds no cells`)
  const cell = { width: (bounds.right - bounds.left) / width, height: (bounds.top - bounds.bottom) / height }
  const reach = boundsOf(area)
  const within = (place: number, most: number) => Math.min(most, Math.max(0, place))
  // Rows count down from the top edge. With cells 10 wide from 0 to 80 and an area from 23 to 57,
  // `first.column` is 2 and `behind.column` is 6: columns 2 to 5 are taken, those touched in part
  // included.
  const first = {
    column: within(Math.floor((reach.left - bounds.left) / cell.width), width),
    row: within(Math.floor((bounds.top - reach.top) / cell.height), height),
  }
  const behind = {
    column: within(Math.ceil((reach.right - bounds.left) / cell.width), width),
    row: within(Math.ceil((bounds.top - reach.bottom) / cell.height), height),
  }
  const isInside = side === 'inside'
  const box = { ...first, width: behind.column - first.column, height: behind.row - first.row }
  const window: CellWindow = isInside ? box : { column: 0, row: 0, width, height }
  // For an area beside the raster both ends are clamped to the same edge, which leaves a width or
  // height of 0. This has to be answered before the dataset is created, or an empty one would be
  // left.
  if (!(window.width > 0 && window.height > 0)) return false
  // The new edges are whole cells away from the old ones, so values can be copied without
  // resampling.
  createRasterDataset(into, {
    ...{ name, type, crs, bands, classes, width: window.width, height: window.height },
    bounds: {
      left: bounds.left + window.column * cell.width,
      right: bounds.left + (window.column + window.width) * cell.width,
      top: bounds.top - window.row * cell.height,
      bottom: bounds.top - (window.row + window.height) * cell.height,
    },
  })
  // A cell goes by its middle. The box comes first and spares the polygon test for cells far off;
  // without `isExact` the box alone stands for the area, so 'outside' then blanks a rectangle.
  const isKept = (column: number, row: number) => {
    const x = bounds.left + (column + 0.5) * cell.width
    const y = bounds.top - (row + 0.5) * cell.height
    const isBoxed = x > reach.left && x < reach.right && y > reach.bottom && y < reach.top
    return (isExact ? isBoxed && pointInRegion([x, y], area) : isBoxed) === isInside
  }
  for (let row = 0; row < window.height; row += cellsAtOnce) {
    for (let column = 0; column < window.width; column += cellsAtOnce) {
      const part = {
        ...{ column, row },
        width: Math.min(cellsAtOnce, window.width - column),
        height: Math.min(cellsAtOnce, window.height - row),
      }
      const [left, top] = [window.column + column, window.row + row]
      const values = await raster.cells({ ...part, column: left, row: top })
      // For 'inside' without `isExact` the window is the answer already: border cells stay even
      // where their middles lie outside the box.
      if (isExact || !isInside)
        for (let i = 0; i < part.width * part.height; i++)
          if (!isKept(left + (i % part.width), top + Math.floor(i / part.width)))
            for (const band of values) band[i] = Number.NaN
      await into.writeCells(into.table(name), part, values)
    }
    tell(row / window.height)
  }
  return true
}

function inSystem(ring: Line, from: CoordinateSystem, to: CoordinateSystem): Line {
  const way = transformer(from, to)
  if (!way) return ring
  // `slice(1)` shifts the index, so `ring[n]` is the vertex before. Each edge gives its start and
  // 15 points between; its end comes from the next edge.
  const steps = ring.slice(1).flatMap(([bx, by], n) => {
    const [ax, ay] = ring[n]
    return Array.from({ length: bends }, (_, i) => [
      ax + ((bx - ax) * i) / bends,
      ay + ((by - ay) * i) / bends,
    ])
  })
  // The first vertex closes the ring again: a square of 5 vertices becomes 4 × 16 + 1 = 65.
  return [...steps, ring[0]].map(way)
}
