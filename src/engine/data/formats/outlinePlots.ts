import { isClosed, linesOf } from '../../geometry/lines'
import type { Geometry } from '../../geometry/types'
import { plotFaces } from '../../plot/plotGeometry'
import type { DataFile } from '../DataFile'
import { decodeGeometry, encodeGeometry } from '../geopackage/geometryBlob'
import { quoteName } from '../quoteName'
import { styleColumn } from '../systemNames'
import type { Table } from '../Table'

/**
 * Neither other formats nor analyses know plot symbols: these become the shape that they have on the map. The file is a
 * copy, made for this alone.
 */
export function outlinePlots({ db }: DataFile, table: Table): void {
  if (!table.hasStyle || !table.geometry) return
  const [name, key, shape] = [table.name, table.key, table.geometry].map(quoteName)
  const plots = db.rows(
    `SELECT ${key}, ${shape} FROM ${name} WHERE json_extract(${styleColumn}, '$.plot.shape') IS NOT NULL`,
  )
  for (const [id, stored] of plots) {
    const geometry = stored instanceof Uint8Array ? decodeGeometry(stored) : null
    if (geometry)
      db.run(
        `UPDATE ${name} SET ${shape} = ?, ${styleColumn} = json_remove(${styleColumn}, '$.plot') WHERE ${key} = ?`,
        [encodeGeometry(seenShape(geometry), table.srsId), id!],
      )
  }
}

/** Without the line through the control points, which nobody sees. */
function seenShape(geometry: Geometry): Geometry {
  const outline = linesOf(geometry).slice(1)
  if (outline.length === 0) return geometry
  return outline.every(isClosed) ? plotFaces(geometry)! : { type: 'MultiLineString', coordinates: outline }
}
