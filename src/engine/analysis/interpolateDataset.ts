/*
 * Turns the points of a dataset into a raster by working out a value for the middle of each cell
 * from the points around it. Points and cell middles go through the same `way` into a plane where
 * distances can be compared, so search and surface have to be made from samples already moved
 * there. Parameters are checked and the surface is prepared before the grid is created; then the
 * grid is filled in strips from top to bottom. If no cell gets a value, the job ends in an error.
 */
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { InterpolationAlgorithmType } from '../codes/InterpolationAlgorithmType'
import { PixelFormat } from '../codes/PixelFormat'
import { SearchMode } from '../codes/SearchMode'
import { VariogramMode } from '../codes/VariogramMode'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { createRasterDataset } from '../data/defineDataset'
import { QuickWay, type Way } from '../data/QuickWay'
import type { Table } from '../data/Table'
import { isGeographic } from '../geometry/crs'
import type { Bounds, Position } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { canHold } from './dimensionOf'
import { eachPoint } from './eachPoint'
import { interpolator, type Samples, type Search, type Surface } from './interpolate'
import { splineOf } from './spline'
import { spreadOf } from './spreadOf'
import { truePlanes } from './truePlane'
import { fitVariogram, likenessOf, type Model, type Variogram } from './variogram'

export interface InterpolationParams {
  /** A code of `InterpolationAlgorithmType`. */
  type: number
  /** Side of a cell, in units of the data. */
  resolution: number
  /**
   * The upper left corner stays; right and bottom move out to whole cells.
   */
  bounds: Bounds
  /** A code of `SearchMode`. */
  searchMode: number
  /** 0: no limit. */
  searchRadius?: number
  /** The most points with a changing radius, the fewest with a fixed one. */
  expectedCount?: number
  maxPointCountForInterpolation?: number
  /**
   * Sets the size of the squares in a block search.
   */
  maxPointCountInNode?: number
  power?: number
  tension?: number
  smooth?: number
  /** A code of `VariogramMode`. */
  variogramMode?: number
  /** What is 0 is found from the values. */
  range?: number
  /** With the nugget. */
  sill?: number
  nugget?: number
  /**
   * For simple kriging, in units of the scaled values.
   */
  mean?: number
  /**
   * For universal kriging: 2 takes a curved trend, anything else a plane.
   */
  exponent?: number
  /** Degrees against the clock by which the squares of a block search are turned: all else is the same in every direction. */
  rotation?: number
}

export interface InterpolationOrder {
  name: string
  field: string
  /** Multiplies the values. */
  scale: number
  /** A code of `PixelFormat`. */
  pixelFormat: number
  params: InterpolationParams
}

const mostCells = 50_000_000
/** Points whose equations are solved for one cell: more cost much and change nothing that could be seen. */
const mostSolved = 100
/**
 * Limit for solved surfaces with a fixed radius, where a dense cluster would otherwise bring up to
 * `mostSolved` points into the equations.
 */
const mostInRadius = 32
const rowsAtOnce = 256

const numeric: number[] = [
  FieldType.INT16,
  FieldType.INT32,
  FieldType.INT64,
  FieldType.SINGLE,
  FieldType.DOUBLE,
]
const models: Record<number, Model> = {
  [VariogramMode.SPHERICAL]: 'spherical',
  [VariogramMode.EXPONENTIAL]: 'exponential',
  [VariogramMode.GAUSSIAN]: 'gaussian',
}
/** More digits than fit into 32 bits. */
const long: number[] = [PixelFormat.BIT32, PixelFormat.DOUBLE]
/** Whole numbers that fit; other formats take real ones. */
const wholes: Record<number, [least: number, most: number]> = {
  [PixelFormat.UBIT1]: [0, 1],
  [PixelFormat.UBIT16]: [0, 65_535],
  [PixelFormat.BIT32]: [-2_147_483_648, 2_147_483_647],
}

/** Spreads the values of points over a grid. */
export async function interpolateDataset(job: SideJob<InterpolationOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut } = job
  const { name, params, pixelFormat } = order
  const source = from.table(names[0])
  if (!canHold(source, 0)) throw new DataError('WrongKind', `${source.name} holds no points`)
  const { bounds, width, height } = gridOf(params)
  const way = wayTo(source, bounds, params.rotation)
  const { samples, damaged } = samplesOf(from, source, order, way)
  const valueAt = interpolator(samples, searchOf(params, samples), surfaceOf(params, samples))

  createRasterDataset(into, {
    name,
    type: DatasetType.GRID,
    crs: source.crs,
    bounds,
    width,
    height,
    bands: 1,
  })
  const table = into.table(name)
  // Both are undefined for formats of real numbers, which skip rounding and clamping. For UBIT16 a
  // value of 70000.4 becomes 65535; NaN passes through both steps and still marks an empty cell.
  const [least, most] = wholes[pixelFormat] ?? []
  let isEmpty = true
  for (let first = 0; first < height; first += rowsAtOnce) {
    const rows = Math.min(rowsAtOnce, height - first)
    const cells = new (long.includes(pixelFormat) ? Float64Array : Float32Array)(width * rows)
    const top = bounds.top - first * params.resolution
    const area = { ...bounds, top, bottom: top - rows * params.resolution }
    const quick = new QuickWay(way, area, params.resolution / 100)
    for (let row = 0; row < rows; row++) {
      const y = top - (row + 0.5) * params.resolution
      for (let column = 0; column < width; column++) {
        quick.move(bounds.left + (column + 0.5) * params.resolution, y)
        const value = valueAt(quick.x, quick.y)
        isEmpty &&= Number.isNaN(value)
        cells[row * width + column] =
          least === undefined ? value : Math.min(most!, Math.max(least, Math.round(value)))
      }
      if (row % 16 === 0) tell((first + row) / height)
    }
    await into.writeCells(table, { column: 0, row: first, width, height: rows }, [cells])
  }
  // This is known only after the last strip.
  if (isEmpty) throw new DataError('BadValue', 'No point lies near any cell')
  if (damaged) leaveOut(damaged)
  return [name]
}

function gridOf({ resolution, bounds }: InterpolationParams) {
  const { left, bottom, right, top } = bounds
  // The small allowance keeps a rounding error from adding a cell: 3.0000000001 gives 3, while 3.2
  // gives 4.
  const [width, height] = [right - left, top - bottom].map((side) => Math.ceil(side / resolution - 1e-9))
  // Written so that a number that is none fails, too.
  if (!(resolution > 0 && width > 0 && height > 0 && width * height <= mostCells))
    throw new DataError('BadValue', `A grid takes 1 to ${mostCells} cells`)
  return {
    ...{ width, height },
    bounds: { left, top, right: left + width * resolution, bottom: top - height * resolution },
  }
}

/**
 * The way to where distances are compared, turned by so many degrees against the clock; null where the data lie there
 * already. Lengths stay in units of the data, as they are from north to south in the middle.
 */
function wayTo({ crs }: Table, bounds: Bounds, rotation = 0): Way {
  const middle = [(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2]
  // Away from the equator a degree of longitude is shorter than one of latitude, so geographic
  // data are compared in a plane where there is one.
  const there = isGeographic(crs) && truePlanes(crs, bounds)?.at(middle).there
  if (!there && !rotation) return null
  const step = (bounds.top - bounds.bottom) / 1000
  // A short step north from the middle, measured in the plane, tells what one unit of the data
  // becomes there. Dividing by it brings distances back to the units of `searchRadius` and
  // `range`.
  const [from, to] = [middle, [middle[0], middle[1] + step]].map((each) => (there ? there(each) : each))
  const unit = Math.hypot(to[0] - from[0], to[1] - from[1]) / step
  const turn = (rotation * Math.PI) / 180
  const [cos, sin] = [Math.cos(turn) / unit, Math.sin(turn) / unit]
  return (position) => {
    const [x, y] = there ? there(position) : position
    // The axes turn against the clock, so at 90° the point (0, 1) goes to (1, 0), before scaling.
    // Squares along the new axes then lie turned on the map, while the turn itself changes no
    // distance.
    return [x * cos + y * sin, y * cos - x * sin]
  }
}

function samplesOf(from: DataFile, source: Table, { field, scale }: InterpolationOrder, way: Way) {
  const column = source.fields.find(({ name }) => name === field)
  if (!column || !numeric.includes(column.type)) throw new DataError('WrongKind', `${field} holds no numbers`)
  const [xs, ys, values]: [number[], number[], number[]] = [[], [], []]
  // Values are scaled here, so a given mean, sill or nugget has to be in scaled units, too. A
  // multipoint adds one sample for each of its points.
  const take = (position: Position, _key: number, value: number) => {
    const [x, y] = way?.(position) ?? position
    xs.push(x)
    ys.push(y)
    values.push(value * scale)
  }
  const damaged = eachPoint(from, source, take, field)
  if (!values.length) throw new DataError('BadValue', `${field} has no values`)
  const samples: Samples = {
    xs: Float64Array.from(xs),
    ys: Float64Array.from(ys),
    values: Float64Array.from(values),
  }
  return { samples, damaged }
}

function searchOf(params: InterpolationParams, { xs, ys }: Samples): Search {
  const { type, searchMode, searchRadius, expectedCount = 12, maxPointCountInNode = 5 } = params
  const radius = searchRadius || Infinity
  // All but weights by distance solve equations, whose cost grows with the cube of the number of
  // points; hence the lower limits.
  const isSolved = type !== InterpolationAlgorithmType.IDW
  const all = isSolved ? Math.min(mostSolved, xs.length) : xs.length
  // Keeps a count between 1 and `all`, so that 0 still asks for one point.
  const few = (count: number) => Math.max(1, Math.min(all, Math.round(count)))
  // Points within the radius speak up to `most`; where they are sparse, `least` reaches beyond it.
  // Kriging on 500 points with the default count takes at most 32 and at least 12.
  if (searchMode === SearchMode.KDTREE_FIXED_RADIUS) {
    const most = isSolved ? Math.min(mostInRadius, all) : all
    return { most, radius, least: Math.min(most, few(expectedCount)) }
  }
  // With `least` at 0 a place without points inside the radius gets NaN.
  if (searchMode !== SearchMode.QUADTREE) return { most: few(expectedCount), radius, least: 0 }
  const most = few(params.maxPointCountForInterpolation ?? 20)
  // Squares that hold `maxPointCountInNode` points on average: 500 points with spreads of 100 and
  // 100, 5 to a square, give sqrt(100 × 100 × 5 / 500) = 10. A spread of 0 gives 0, which the
  // interpolator takes as no blocks.
  const block = Math.sqrt((spreadOf(xs) * spreadOf(ys) * few(maxPointCountInNode)) / xs.length)
  return { most, radius: Infinity, least: 0, block }
}

function surfaceOf(params: InterpolationParams, samples: Samples): Surface | { power: number } {
  const { type, power = 2, tension = 40, smooth = 0.1, mean = 0, exponent = 1 } = params
  if (type === InterpolationAlgorithmType.IDW) return { power }
  if (type === InterpolationAlgorithmType.RBF) return splineOf(samples, tension, smooth)
  const variogram = variogramOf(params, samples)
  const kriging = { likeness: likenessOf(variogram), own: variogram.nugget }
  if (type === InterpolationAlgorithmType.KRIGING) return { ...kriging, trend: 0 }
  if (type === InterpolationAlgorithmType.SIMPLE_KRIGING) return { ...kriging, trend: -1, mean }
  if (type === InterpolationAlgorithmType.UNIVERSAL_KRIGING)
    return { ...kriging, trend: exponent === 2 ? 2 : 1 }
  throw new DataError('BadValue', `There is no way ${type} to interpolate`)
}

/** What was not given is found from the values. */
function variogramOf(params: InterpolationParams, samples: Samples): Variogram {
  const { variogramMode = VariogramMode.SPHERICAL, range = 0, sill = 0, nugget = 0 } = params
  const model = models[variogramMode] ?? 'spherical'
  // Nothing is fitted when range and sill are both given; a nugget of 0 then stays 0.
  const found = range > 0 && sill > nugget ? null : fitVariogram(samples, model)
  // A given sill includes the nugget, the one answered does not: 10 with a nugget of 2 gives 8. A
  // sill not above the nugget is replaced by the fitted one.
  return {
    model,
    range: range > 0 ? range : found!.range,
    nugget: nugget > 0 || !found ? nugget : found.nugget,
    sill: sill > nugget ? sill - nugget : found!.sill,
  }
}
