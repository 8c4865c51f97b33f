import { freeName } from '@/platform/files/freeName'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import type { DataFile } from '../data/DataFile'
import { createDataset } from '../data/defineDataset'
import { united } from '../data/geopackage/geometryBlob'
import { wkbKind } from '../data/geopackage/wellKnown'
import { quoteName } from '../data/quoteName'
import { geometryColumn, styleColumn, textColumn } from '../data/systemNames'
import type { Table } from '../data/Table'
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
  /** Attributes of the same name and type become one: each object comes from one dataset alone. */
  isMerged?: boolean
}

/** Takes an object as the library made it, with the keys of those whose attributes it gets. False: it has no place. */
export type Put = (wkb: Uint8Array, keys: (number | null)[], values?: Value[]) => boolean

/** Makes a dataset of what `work` puts there. Attributes never leave the database. */
export function makeResult(from: DataFile, into: DataFile, result: Result, work: (put: Put) => void): void {
  const { name, type, crs, sources, fields: own = [], multiPoint, isMerged } = result
  const fields: Field[] = []
  const values: string[] = []
  const add = (field: Field, value: string) => {
    const taken = fields.map((one) => one.name)
    // Not every object has something from each side.
    fields.push({ ...field, required: false, name: freeName(field.name, taken) })
    values.push(value)
  }
  for (const [place, source] of sources.entries())
    for (const field of source.fields) {
      const value = `s${place}.${quoteName(field.name)}`
      const same = isMerged ? fields.findIndex((one) => isSame(one, field)) : -1
      if (same < 0) add(field, value)
      else values[same] = `coalesce(${values[same]}, ${value})`
    }
  for (const field of own) add(field, '?')
  // Objects of a drawing keep their words and looks.
  const looks = type === DatasetType.CAD && sources[0].hasStyle ? [textColumn, styleColumn] : []
  const columns = [geometryColumn, ...fields.map((field) => field.name), ...looks].map(quoteName).join(', ')
  values.push(...looks.map((column) => `s0.${column}`))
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
    const { srsId, shape: stored } = into.table(name)
    const isMany = stored.startsWith('MULTI')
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
      if (hasHeights) db.run('UPDATE gpkg_geometry_columns SET z = 2 WHERE table_name = ? AND z = 0', [name])
    })
  } finally {
    into.db.run('DETACH source')
  }
}

const isSame = (one: Field, other: Field) =>
  one.name.toLowerCase() === other.name.toLowerCase() && one.type === other.type
