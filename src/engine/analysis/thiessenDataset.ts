import { Delaunay } from 'd3-delaunay'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { encodeGeometry } from '../data/geopackage/geometryBlob'
import type { Table } from '../data/Table'
import { boundsOf } from '../geometry/bounds'
import { carried } from '../geometry/carried'
import { transformer, wgs84 } from '../geometry/crs'
import type { Region } from '../geometry/region'
import type { Bounds, CoordinateSystem, Line, Position } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { canHold } from './dimensionOf'
import { eachPoint } from './eachPoint'
import { makeResult } from './ResultTable'
import { directionTo, roundCells } from './roundCells'
import { Shapes } from './Shapes'
import { movePositions, regionOfRing } from './storedShape'
import { truePlanes } from './truePlane'

export interface ThiessenOrder {
  name: string
  /** Limits the polygons. Without one they end a little outside the outermost points. */
  region?: { shape: Region; crs: CoordinateSystem }
}

/** Beyond the outermost points, in shares of how far they reach. */
const margin = 0.1

/** How far the edges of cells may miss their true way, in shares of how wide all are. */
const bend = 1e-6

/** In metres: how closely edges are followed. Thinner pieces are no polygons of their own. */
const close = 0.01

/** In metres, from north to south. */
const degree = 111_320

/** Gives each point all places that are nearer to it than to any other. Of points in one place only the first gets them. */
export async function thiessenDataset(job: SideJob<ThiessenOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut } = job
  const source = from.table(names[0])
  if (!canHold(source, 0)) throw new DataError('WrongKind', `${source.name} holds no points`)
  const { bounds } = from.info(source)
  if (!bounds) throw new DataError('WrongKind', `${source.name} has no points`)
  // Where units are no metres, cells are made of longitudes and latitudes, on the round earth.
  const isRound = truePlanes(source.crs, bounds) !== null
  const crs = isRound ? wgs84 : source.crs
  const fine = isRound ? close / degree : close
  const { sites, keys, lost } = readSites(from, source, transformer(source.crs, crs), isRound)
  if (!keys.length) throw new DataError('WrongKind', `${source.name} has no points`)

  const shapes = await Shapes.open()
  const { native } = shapes
  const way = order.region && transformer(order.region.crs, crs)
  const region = order.region && (way ? carried(order.region.shape, way, fine) : order.region.shape)
  const reach = region
    ? boundsOf(region)
    : around(boundsOf({ type: 'LineString', coordinates: sites }), isRound)
  const limit = shapes.readStored(encodeGeometry(region ?? frameOf(reach), 0))
  if (!limit) throw new DataError('BadValue', 'Nothing lies within this region')
  const prepared = native.GEOSPrepare(limit)
  const cellAt = isRound
    ? roundCells(sites.map(directionTo), reach, (reach.right - reach.left) * bend)
    : flatCells(sites, reach)

  const { name } = order
  let [failures, made] = [lost, 0]
  const back = transformer(crs, source.crs)
  const result = { name, type: DatasetType.REGION, crs: source.crs, sources: [source] }
  makeResult(from, into, result, (put) => {
    for (const [place, key] of keys.entries()) {
      if (place % 256 === 0) tell(place / keys.length)
      const pieces = cellAt(place).map((ring) => shapes.read(regionOfRing(ring.flat())))
      let cell = pieces.length > 1 ? shapes.united(pieces.filter(Boolean)) : pieces[0]
      if (cell && !native.GEOSPreparedContains(prepared, cell)) {
        const part = native.GEOSIntersection(cell, limit)
        shapes.free(cell)
        cell = part && shapes.tidy(part, 2, fine)
        if (!part) failures++
      }
      if (!cell) continue
      const wkb = shapes.write(cell)
      if (back) movePositions(wkb, back)
      if (put(wkb, [key])) made++
      shapes.free(cell)
    }
  })
  if (!made) throw new DataError('BadValue', 'Nothing lies within this region')
  if (failures) leaveOut(failures)
  return [name]
}

/** Each position with a place of its own, with the key of its object, and how many are damaged or have none. */
function readSites(
  from: DataFile,
  source: Table,
  way: ((position: Position) => Position) | null,
  isRound: boolean,
) {
  const sites: Line = []
  const keys: number[] = []
  const taken = new Set<string>()
  let doubled = 0
  const damaged = eachPoint(from, source, (position, key) => {
    const [x, y] = way?.(position) ?? position
    const site = isRound ? [Math.abs(x) > 180 ? x - 360 * Math.round(x / 360) : x, y] : [x, y]
    // Longitudes differ at a pole, and where the world ends, though the place is one.
    const name = String(isRound ? directionTo(site).map((value) => Math.round(value * 1e12)) : site)
    if (taken.has(name)) doubled++
    else {
      taken.add(name)
      sites.push(site)
      keys.push(key)
    }
  })
  return { sites, keys, lost: damaged + doubled }
}

function flatCells(sites: Line, { left, bottom, right, top }: Bounds): (place: number) => Line[] {
  const cells = Delaunay.from(sites as [number, number][]).voronoi([left, bottom, right, top])
  return (place) => {
    const ring = cells.cellPolygon(place)
    return ring ? [ring] : []
  }
}

/** Land around the outermost points, but not beyond the edges of the world. */
function around({ left, bottom, right, top }: Bounds, isRound: boolean): Bounds {
  const more = margin * Math.max(right - left, top - bottom) || (isRound ? 1 / degree : 1)
  const [farX, farY] = isRound ? [180, 90] : [Infinity, Infinity]
  return {
    left: Math.max(-farX, left - more),
    bottom: Math.max(-farY, bottom - more),
    right: Math.min(farX, right + more),
    top: Math.min(farY, top + more),
  }
}

const frameOf = ({ left, bottom, right, top }: Bounds): Region => ({
  type: 'Polygon',
  coordinates: [
    [
      [left, bottom],
      [right, bottom],
      [right, top],
      [left, top],
      [left, bottom],
    ],
  ],
})
