import { freeName } from '@/platform/files/freeName'
import type { DatasetKind } from '../codes/DatasetType'
import { DatasetType } from '../codes/DatasetType'
import type { DataFile } from '../data/DataFile'
import { createDataset } from '../data/defineDataset'
import { united } from '../data/geopackage/geometryBlob'
import { wkbKind } from '../data/geopackage/wellKnown'
import { quoteName } from '../data/quoteName'
import { geometryColumn, type Table } from '../data/Table'
import type { Field, Value } from '../data/types'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { storedShape } from './storedShape'

interface Result {
  name: string
  type: DatasetKind
  crs: CoordinateSystem
  /** Datasets whose attributes its objects take over. */
  sources: Table[]
  /** Attributes of its own. */
  fields?: Field[]
  multiPoint?: boolean
}

/** Takes an object as the library made it, with the keys of those whose attributes it gets. False: it has no place. */
export type Put = (wkb: Uint8Array, keys: (number | null)[], values?: Value[]) => boolean

/** Makes a dataset of what `work` puts there. Attributes never leave the database. */
export function makeResult(from: DataFile, into: DataFile, result: Result, work: (put: Put) => void): void {
  const { name, type, crs, sources, fields: own = [], multiPoint } = result
  const fields: Field[] = []
  const values: string[] = []
  // Not every object has something from each side.
  const add = (field: Field) =>
    fields.push({
      ...field,
      required: false,
      name: freeName(
        field.name,
        fields.map((one) => one.name),
      ),
    })
  for (const [place, source] of sources.entries())
    for (const field of source.fields) {
      add(field)
      values.push(`s${place}.${quoteName(field.name)}`)
    }
  for (const field of own) {
    add(field)
    values.push('?')
  }
  const columns = [geometryColumn, ...fields.map((field) => field.name)].map(quoteName).join(', ')
  const joins = sources
    .map((source, place) => {
      const key = `s${place}.${quoteName(source.key)}`
      return `LEFT JOIN source.${quoteName(source.name)} s${place} ON ${key} = ?`
    })
    .join(' ')
  const sql = `INSERT INTO main.${quoteName(name)} (${columns}) SELECT ${['?', ...values].join(', ')} FROM (SELECT 1) ${joins}`

  into.db.run('ATTACH ? AS source', [from.db.name])
  try {
    createDataset(into, { name, type, crs, fields, multiPoint })
    const { srsId } = into.table(name)
    const isMany = type !== DatasetType.POINT || multiPoint === true
    let bounds: Bounds | null = null
    let hasHeights = false
    into.define(name, (db) => {
      work((wkb, keys, more = []) => {
        const shape = storedShape(wkb, srsId, isMany)
        if (!shape) return false
        db.run(sql, [shape.bytes, ...more, ...keys])
        bounds = united(bounds, shape.bounds)
        hasHeights ||= wkbKind(new DataView(wkb.buffer, wkb.byteOffset).getUint32(1, true)).height
        return true
      })
      const { left = null, bottom = null, right = null, top = null } = bounds ?? ({} as Partial<Bounds>)
      db.run('UPDATE gpkg_contents SET min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?', [
        ...[left, bottom, right, top],
        name,
      ])
      if (hasHeights) db.run('UPDATE gpkg_geometry_columns SET z = 2 WHERE table_name = ?', [name])
    })
  } finally {
    into.db.run('DETACH source')
  }
}
