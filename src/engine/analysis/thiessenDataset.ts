import { Delaunay } from 'd3-delaunay'
import { DatasetType } from '../codes/DatasetType'
import { DataError } from '../data/DataError'
import type { DataFile } from '../data/DataFile'
import { encodeGeometry } from '../data/geopackage/geometryBlob'
import type { Table } from '../data/Table'
import { boundsOf } from '../geometry/bounds'
import { carried } from '../geometry/carried'
import { transformer } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import type { Region } from '../geometry/region'
import type { Bounds, CoordinateSystem, Position } from '../geometry/types'
import type { SideJob } from '../worker/sideJobs'
import { dimensionOf } from './dimensionOf'
import { eachShape } from './eachShape'
import { makeResult } from './ResultTable'
import { Shapes } from './Shapes'
import { regionOfRing } from './storedShape'
import { type Plane, truePlanes } from './truePlane'

export interface ThiessenOrder {
  name: string
  /** Limits the polygons. Without one they end a little outside the outermost points. */
  region?: { shape: Region; crs: CoordinateSystem }
}

/** Beyond the outermost points, in shares of how far they reach. */
const margin = 0.1

/** In metres: how closely the edge of a region is followed. Thinner pieces are no polygons of their own. */
const close = 0.01

/** Gives each point all places that are nearer to it than to any other. Of points in one place only the first gets them. */
export async function thiessenDataset(job: SideJob<ThiessenOrder>): Promise<string[]> {
  const { from, names, into, order, tell, leaveOut } = job
  const source = from.table(names[0])
  if (dimensionOf(source) !== 0) throw new DataError('WrongKind', `${source.name} holds no points`)
  const { bounds } = from.info(source)
  if (!bounds) throw new DataError('BadValue', `${source.name} has no points`)
  const plane = truePlanes(
    source.crs,
    bounds,
  )?.([(bounds.left + bounds.right) / 2, (bounds.bottom + bounds.top) / 2])
  const { sites, keys, failures } = readSites(from, source, plane)
  if (!keys.length) throw new DataError('BadValue', `${source.name} has no points`)

  const shapes = await Shapes.open()
  const { native } = shapes
  const region = order.region && regionOn(order.region, source.crs, plane)
  const limit = region ? shapes.readStored(encodeGeometry(region, 0)) : 0
  if (region && !limit) throw new DataError('BadValue', 'Nothing lies within this region')
  const prepared = limit && native.GEOSPrepare(limit)
  const frame = region ? boundsOf(region) : widened(sites)
  const cells = new Delaunay(sites).voronoi([frame.left, frame.bottom, frame.right, frame.top])

  const { name } = order
  let lost = failures
  const result = { name, type: DatasetType.REGION, crs: source.crs, sources: [source] }
  makeResult(from, into, result, (put) => {
    const taken = new Set<string>()
    for (const [place, key] of keys.entries()) {
      if (place % 256 === 0) tell(place / keys.length)
      const site = `${sites[2 * place]} ${sites[2 * place + 1]}`
      if (taken.has(site)) lost++
      taken.add(site)
      const ring = cells.cellPolygon(place)
      if (!ring) continue
      let cell = shapes.read(regionOfRing(ring.flat()))
      if (cell && prepared && !native.GEOSPreparedContains(prepared, cell)) {
        const part = native.GEOSIntersection(cell, limit)
        shapes.free(cell)
        cell = part && shapes.tidy(part, 2, close)
        if (!part) lost++
      }
      if (!cell) continue
      const wkb = shapes.write(cell)
      plane?.liftOff(wkb)
      put(wkb, [key])
      shapes.free(cell)
    }
  })
  if (lost) leaveOut(lost)
  return [name]
}

/** x and y of each position in turn, with the key of its object. */
function readSites(from: DataFile, source: Table, plane: Plane | undefined) {
  const sites: number[] = []
  const keys: number[] = []
  const failures = eachShape(from, source, (geometry, key) => {
    for (const [position] of linesOf(geometry)) {
      const [x, y] = plane ? plane.there(position) : position
      sites.push(x, y)
      keys.push(key)
    }
  })
  return { sites: Float64Array.from(sites), keys, failures }
}

function regionOn(
  { shape, crs }: NonNullable<ThiessenOrder['region']>,
  target: CoordinateSystem,
  plane: Plane | undefined,
): Region {
  const way = transformer(crs, target)
  const there = (position: Position) => {
    const moved = way?.(position) ?? position
    return plane?.there(moved) ?? moved
  }
  return carried(shape, there, plane || way ? close : Infinity) as Region
}

function widened(sites: Float64Array): Bounds {
  const bounds = { left: Infinity, bottom: Infinity, right: -Infinity, top: -Infinity }
  for (let at = 0; at < sites.length; at += 2) {
    bounds.left = Math.min(bounds.left, sites[at])
    bounds.right = Math.max(bounds.right, sites[at])
    bounds.bottom = Math.min(bounds.bottom, sites[at + 1])
    bounds.top = Math.max(bounds.top, sites[at + 1])
  }
  const more = margin * Math.max(bounds.right - bounds.left, bounds.top - bounds.bottom) || 1
  return {
    left: bounds.left - more,
    bottom: bounds.bottom - more,
    right: bounds.right + more,
    top: bounds.top + more,
  }
}
