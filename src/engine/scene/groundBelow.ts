import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { boundsOf } from '../geometry/bounds'
import { transformer, wgs84 } from '../geometry/crs'
import type { Bounds, Position } from '../geometry/types'
import type { SceneDocument } from './types'

/** What is known of the ground somewhere. */
export interface Ground {
  /** Metres, by longitude and latitude; NaN where the grid has no value. */
  heightAt(position: Position): number
  /** Metres between two cells: what is smaller than that, the grid doesn't know. */
  step: number
}

/** So many cells are read at the most, on each side. */
const mostCells = 512

/**
 * The ground of a scene below these longitudes and latitudes; null where it is flat. It doesn't depend on what is drawn:
 * that has fewer heights from afar.
 */
export async function groundBelow(
  data: Remote<DataService>,
  document: SceneDocument | null,
  places: readonly Position[],
): Promise<Ground | null> {
  const { source } = document?.layers.findLast(({ kind, visible }) => kind === 'terrain' && visible) ?? {}
  if (!source || !('data' in source)) return null
  return groundOver(data, source.data, boundsOf({ type: 'MultiPoint', coordinates: [...places] }))
}

async function groundOver(data: Remote<DataService>, grid: DatasetRef, area: Bounds): Promise<Ground | null> {
  const { bounds: reach, raster, crs } = await data.dataset(grid)
  if (!reach || !raster) return null
  const way = transformer(wgs84, crs)
  const wanted = movedBounds(area, way)
  const [wide, high] = [(reach.right - reach.left) / raster.width, (reach.top - reach.bottom) / raster.height]
  const [left, right] = span(wanted.left - reach.left, wanted.right - reach.left, wide, raster.width)
  const [top, bottom] = span(reach.top - wanted.top, reach.top - wanted.bottom, high, raster.height)
  if (right <= left || bottom <= top) return null
  /** Cells that one value stands for, where there are too many of them. */
  const share = Math.max(1, Math.ceil(Math.max(right - left, bottom - top) / mostCells))
  const [width, height] = [Math.ceil((right - left) / share), Math.ceil((bottom - top) / share)]
  const bounds = {
    left: reach.left + left * wide,
    right: reach.left + (left + width * share) * wide,
    top: reach.top - top * high,
    bottom: reach.top - (top + height * share) * high,
  }
  // Asked for in the grid's own system and on its own cells, nothing is moved on the way.
  const { bands } = await data.raster(grid, { bounds, crs, width, height })
  const cell = (column: number, row: number) => {
    const inside = (at: number, size: number) => Math.max(0, Math.min(size - 1, at))
    return bands[0][inside(row, height) * width + inside(column, width)]
  }
  const metres = crs.definition.includes('longlat') ? 111_320 : 1
  return {
    step: Math.max(wide, high) * share * metres,
    heightAt(position) {
      const [x, y] = way?.(position) ?? position
      if (x < reach.left || x > reach.right || y < reach.bottom || y > reach.top) return Number.NaN
      const across = (x - bounds.left) / (wide * share) - 0.5
      const down = (bounds.top - y) / (high * share) - 0.5
      const [column, row] = [Math.floor(across), Math.floor(down)]
      const [right, below] = [across - column, down - row]
      const upper = cell(column, row) * (1 - right) + cell(column + 1, row) * right
      const lower = cell(column, row + 1) * (1 - right) + cell(column + 1, row + 1) * right
      return upper * (1 - below) + lower * below
    },
  }
}

/** The cells between two distances from the grid's edge, with one more on each side. */
function span(from: number, to: number, cell: number, count: number): [first: number, end: number] {
  return [Math.max(0, Math.floor(from / cell) - 1), Math.min(count, Math.ceil(to / cell) + 1)]
}
