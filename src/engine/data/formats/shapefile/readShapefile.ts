import type { CoordinateSystem } from '../../../geometry/types'
import type { DataFile } from '../../DataFile'
import { createDataset } from '../../defineDataset'
import { quoteName } from '../../quoteName'
import { geometryColumn } from '../../systemNames'
import type { CachedFile } from '../CachedFile'
import { brokenPlaces } from '../storeFeatures'
import { AttributeTable } from './AttributeTable'
import { ShapeList } from './ShapeList'

/** Objects between two words on how far the reading is. */
const toldEvery = 5000

/**
 * Takes a shapefile into a dataset of its own. `parts` are its files by their endings, `dbf` at the least. Answers how many
 * objects had to stay out, since a position is no number.
 */
export function readShapefile(
  parts: ReadonlyMap<string, CachedFile>,
  into: DataFile,
  name: string,
  crs: CoordinateSystem,
  tell: (share: number) => void,
): number {
  const shapes = new ShapeList(parts.get('shp')!, parts.get('shx'))
  const attributes = new AttributeTable(parts.get('dbf')!, textOf(parts.get('cpg')))
  const { fields } = attributes
  createDataset(into, { name, type: shapes.kind, crs, fields, multiPoint: shapes.isMultiPoint })
  const { srsId } = into.table(name)

  let unplaced = 0
  into.define(name, (db) => {
    const columns = [geometryColumn, ...fields.map((field) => field.name)]
    const sql = `INSERT INTO ${quoteName(name)} (${columns.map(quoteName).join(', ')})
      VALUES (${columns.map(() => '?').join(', ')})`
    const none = fields.map(() => null)
    for (let number = 0; number < shapes.count; number++) {
      if (number % toldEvery === 0) tell(number / shapes.count)
      const values = number < attributes.count ? attributes.row(number) : none
      // A deleted object keeps its shape until the file is packed.
      if (!values) continue
      const shape = shapes.read(number, srsId)
      if (shape === undefined) unplaced++
      else db.run(sql, [shape, ...values])
    }
    if (unplaced > 0 && !shapes.reach) throw brokenPlaces()
    const { left = null, bottom = null, right = null, top = null } = shapes.reach ?? {}
    db.run('UPDATE gpkg_contents SET min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?', [
      ...[left, bottom, right, top],
      name,
    ])
    db.run('UPDATE gpkg_geometry_columns SET z = ?, m = ? WHERE table_name = ?', [
      // 1: all have them, 2: some.
      ...[shapes.hasHeights ? 1 : 0, shapes.measured.has(true) ? shapes.measured.size : 0],
      name,
    ])
  })
  return unplaced
}

export function textOf(file: CachedFile | undefined): string {
  if (!file) return ''
  const bytes = new Uint8Array(file.size)
  file.read(bytes, 0)
  return new TextDecoder().decode(bytes).trim()
}
