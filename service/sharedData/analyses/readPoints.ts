/*
 * Reads points and regions out of a dataset's file and turns their positions into web map metres,
 * so that both can be laid over each other. The two readers share one step that picks the
 * transformation from the table's reference system, or from degrees when only its bounds suggest
 * them. Bounds that come in degrees are transformed the same way before points are compared with
 * them.
 */
import { eachPoint, soundShape } from '@/engine/analysis/eachPoint'
import { DatasetType } from '@/engine/codes/DatasetType'
import { DataError } from '@/engine/data/DataError'
import type { DataFile } from '@/engine/data/DataFile'
import { quoteName } from '@/engine/data/quoteName'
import type { Table } from '@/engine/data/Table'
import { isPlaced, transformer, webMercator, wgs84 } from '@/engine/geometry/crs'
import { looksLikeDegrees } from '@/engine/geometry/looksLikeDegrees'
import { mapPositions } from '@/engine/geometry/mapPositions'
import { isRegion, type Region } from '@/engine/geometry/region'
import type { Position } from '@/engine/geometry/types'
import type { AnalysisOrder } from './readOrder'
import type { Points } from './types'

/** The points of a dataset that lie within these bounds; without a field each counts as one. */
export function readPoints(
  file: DataFile,
  table: Table,
  bounds?: AnalysisOrder['bounds'],
  field?: string,
): Points {
  const way = toWebMap(file, table)
  const [left, bottom, right, top] = corners(bounds)
  const points: Points = { x: [], y: [], values: [] }
  const take = (position: Position, _key: number, value: number) => {
    const [x, y] = way(position)
    // Written as a negated whole, so that a position that comes out as NaN fails and is dropped.
    if (!(x! >= left && x! <= right && y! >= bottom && y! <= top)) return
    points.x.push(x!)
    points.y.push(y!)
    points.values.push(field ? value : 1)
  }
  eachPoint(file, table, take, field)
  // Callers never get empty lists: bounds that miss every point, or lie the wrong way round, end
  // here.
  if (!points.x.length) throw new DataError('NoValues', 'There are no such points')
  return points
}

/** The regions that lie in the file of a dataset, by their datasets. */
export function readRegions(file: DataFile): Region[][] {
  const tables = file.tables.filter(({ kind, geometry }) => kind === DatasetType.REGION && geometry)
  return tables
    .map((table) => {
      // An unplaced table throws here and ends the reading of the other tables too.
      const way = toWebMap(file, table)
      const shape = quoteName(table.geometry!)
      const regions: Region[] = []
      const sql = `SELECT ${shape} FROM ${quoteName(table.name)} WHERE ${shape} IS NOT NULL`
      file.db.each(sql, [], (row) => {
        const geometry = soundShape(row.bytes(0))
        if (geometry && isRegion(geometry)) regions.push(mapPositions(geometry, way) as Region)
      })
      return regions
    })
    .filter(({ length }) => length > 0)
}

function toWebMap(file: DataFile, table: Table): (position: Position) => Position {
  const { bounds } = file.info(table)
  const isDegrees = bounds && looksLikeDegrees(bounds)
  if (!isPlaced(table.crs) && !isDegrees)
    throw new DataError('Unplaced', `Nobody knows where ${table.name} lies`)
  // A known reference system wins over the look of the bounds.
  return transformer(isPlaced(table.crs) ? table.crs : wgs84, webMercator) ?? ((position) => position)
}

function corners(bounds: AnalysisOrder['bounds']): [number, number, number, number] {
  if (!bounds) return [-Infinity, -Infinity, Infinity, Infinity]
  const way = transformer(wgs84, webMercator)!
  const [left, bottom, right, top] = bounds
  // Two corners suffice, as web Mercator maps longitude to x and latitude to y separately, both
  // rising.
  return [...way([left, bottom]), ...way([right, top])] as [number, number, number, number]
}
