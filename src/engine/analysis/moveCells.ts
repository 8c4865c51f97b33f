/*
 * Works backwards from the result: the old bounds are carried along the way to find the new area
 * and cell size, and the raster is defined there before any block is written. Then, block by
 * block, new cells look up where their middles lay in the old data. placesOf answers in map units,
 * moveCells turns that into counts of old cells, windowOf picks the cells to read, and a sampler
 * makes the values.
 */
import { DatasetType } from '../codes/DatasetType'
import type { Move } from '../data/copyTables'
import { DataError } from '../data/DataError'
import { createRasterDataset } from '../data/defineDataset'
import { QuickWay } from '../data/QuickWay'
import { roomFor } from '../data/raster/RasterTiles'
import type { Table } from '../data/Table'
import type { CellWindow } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import type { Bounds, Position } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { inverseWay } from './inverseWay'
import { samples } from './sampleCells'

/** How the cells of a result are made. */
export interface Resampling {
  /** 0 nearest neighbour, 1 bilinear, 2 cubic. */
  mode?: number
  /** In units of the result; as fine as before without it. */
  cellSize?: number
}

interface CellMove extends Move, Resampling {
  way: (position: Position) => Position
  /** Rows stay rows: cells can be taken over one by one. */
  isUpright: boolean
}

/** Cells to a side that are read at a time. */
const cellsAtOnce = 1024

/** Copies a picture or grid with its cells taken elsewhere. */
export async function moveCells(job: SideJob<unknown>, table: Table, goal: CellMove): Promise<string[]> {
  const { from, into, tell } = job
  const { name, crs, way, isUpright } = goal
  const { kind: type, bounds, description } = table
  if (!bounds) throw new DataError('Damaged', `${table.name} holds no cells`)
  const raster = from.raster(table)
  const { bands, classes, ...old } = raster.size
  const cell = sizeOf(bounds, old)
  const middle = [(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2]

  const reach = movedBounds(bounds, way)
  // Size of an old cell after the way, measured at the middle of the dataset and taken for the
  // whole of it. Lengths follow the moved sides, so a turned cell of 2 by 3 still gives 2 and 3.
  const moved = {
    width: lengthOf(way, middle, [middle[0] + cell.width, middle[1]]),
    height: lengthOf(way, middle, [middle[0], middle[1] + cell.height]),
  }
  const finest = Math.min(moved.width, moved.height)
  // A chosen size makes square cells. Without one, upright rows keep both sides, while others get
  // squares of the finer side: 2 by 3 becomes 2 by 2, so that neither direction loses detail.
  const wanted = goal.cellSize
    ? { width: goal.cellSize, height: goal.cellSize }
    : isUpright
      ? moved
      : { width: finest, height: finest }
  const width = Math.max(1, Math.round((reach.right - reach.left) / wanted.width))
  const height = Math.max(1, Math.round((reach.top - reach.bottom) / wanted.height))
  // Taken again from the rounded counts, so that the cells fill the area exactly: 100 units at a
  // wanted 30 give 3 cells of 33.3.
  const made = sizeOf(reach, { width, height })
  createRasterDataset(into, { name, type, crs, description, bands, classes, width, height, bounds: reach })

  const back = inverseWay(way, middle, Math.min(cell.width, cell.height), cell.width / 1000)
  // Values of classes have nothing between them.
  const sample = samples[classes ? 0 : (goal.mode ?? 0)] ?? samples[0]
  const isPicture = type === DatasetType.IMAGE
  // Coarse cells of the result lie far apart in the old one.
  const apart = Math.max(1, made.width / moved.width, made.height / moved.height)
  // Where new cells are four times as wide as moved old ones, blocks shrink to 256 a side, which
  // keeps the old window near 1024.
  const side = Math.max(1, Math.floor(cellsAtOnce / apart))
  for (let row = 0; row < height; row += side) {
    for (let column = 0; column < width; column += side) {
      const part = {
        ...{ column, row },
        width: Math.min(side, width - column),
        height: Math.min(side, height - row),
      }
      // Even entries are x, counted from the left; odd ones are y, counted down from the top. With
      // the left at 100 and cells of 10, 125 becomes 2.5, the middle of the third column.
      const places = placesOf(part, reach, made, back, cell).map((value, n) =>
        n % 2 ? (bounds.top - value) / cell.height : (value - bounds.left) / cell.width,
      )
      const window = windowOf(places, old)
      if (!window) continue
      const given = await raster.cells(window)
      const values = given.map((cells, band) => {
        const result = roomFor([given], band, part.width * part.height)
        for (let n = 0; n < result.length; n++) {
          const [x, y] = [places[2 * n] - window.column, places[2 * n + 1] - window.row]
          const value = sample(cells, window.width, window.height, x, y)
          // Cubic weights can be negative and overshoot what a picture can hold.
          result[n] = isPicture ? Math.min(255, Math.max(0, Math.round(value))) : value
        }
        return result
      })
      await into.writeCells(into.table(name), part, values)
    }
    tell(row / height)
  }
  return [name]
}

interface Size {
  width: number
  height: number
}

const sizeOf = ({ left, right, bottom, top }: Bounds, { width, height }: Size): Size => ({
  width: (right - left) / width,
  height: (top - bottom) / height,
})

function lengthOf(way: CellMove['way'], from: Position, to: Position): number {
  const [[ax, ay], [bx, by]] = [way(from), way(to)]
  return Math.hypot(bx - ax, by - ay)
}

/** Where the middles of new cells lie in the old data, x and y in turn. */
function placesOf(
  part: CellWindow,
  reach: Bounds,
  made: Size,
  back: CellMove['way'],
  cell: Size,
): Float64Array {
  const [left, top] = [reach.left + part.column * made.width, reach.top - part.row * made.height]
  const area = { left, top, right: left + part.width * made.width, bottom: top - part.height * made.height }
  const quick = new QuickWay(back, area, Math.min(cell.width, cell.height) / 16)
  const places = new Float64Array(part.width * part.height * 2)
  for (let n = 0; n < places.length / 2; n++) {
    // In a block 4 wide, n = 6 is column 2 of row 1, so its middle lies 2.5 cells right and 1.5
    // down.
    quick.move(
      left + ((n % part.width) + 0.5) * made.width,
      top - (Math.floor(n / part.width) + 0.5) * made.height,
    )
    places[2 * n] = quick.x
    places[2 * n + 1] = quick.y
  }
  return places
}

/** The old cells that these places need, with what is smoothed around them; null when all lie outside. */
function windowOf(places: Float64Array, { width, height }: Size): CellWindow | null {
  // Cubic sampling at 5.2 takes cells 3 to 6 and at 5.7 cells 4 to 7, so two are needed on either
  // side of cell 5. With fewer, values at the edges of blocks would come from repeated cells.
  const around = 2
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let n = 0; n < places.length; n += 2) {
    const [x, y] = [places[n], places[n + 1]]
    // Put as a negation so that NaN, the answer for places that the way never reaches, is passed
    // over too.
    if (!(x >= 0 && y >= 0 && x < width && y < height)) continue
    left = Math.min(left, x)
    right = Math.max(right, x)
    top = Math.min(top, y)
    bottom = Math.max(bottom, y)
  }
  if (left > right) return null
  const column = Math.max(0, Math.floor(left) - around)
  const row = Math.max(0, Math.floor(top) - around)
  return {
    ...{ column, row },
    width: Math.min(width, Math.floor(right) + around + 1) - column,
    height: Math.min(height, Math.floor(bottom) + around + 1) - row,
  }
}
