import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import { type FieldKind, FieldType } from '../codes/FieldType'
import { unknownSystem } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import { DataError } from './DataError'
import { fieldTypeOf } from './geopackage/columnTypes'
import { isForeign, readSystem, type StoredSystem } from './geopackage/systemText'
import { quoteName } from './quoteName'
import type { Database } from './storage/Database'
import { isSystemName, styleColumn, textColumn } from './systemNames'
import type { DatasetInfo, Field, Value } from './types'

export const keyField: Field = {
  name: 'OvID',
  caption: 'OvID',
  type: FieldType.INT64,
  length: 0,
  required: true,
  defaultValue: null,
  system: true,
}

/** A dataset as the file describes it. */
export interface Table {
  name: string
  kind: DatasetKind
  description: string
  crs: CoordinateSystem
  srsId: number
  /** Column of the key, which callers know as `OvID`. */
  key: string
  /** Column of the shapes; undefined for a plain table. */
  geometry?: string
  /** What GeoPackage calls the shapes: "MULTIPOLYGON". */
  shape: string
  hasText: boolean
  hasStyle: boolean
  /** The attributes, without the key. */
  fields: Field[]
  bounds: DatasetInfo['bounds']
  /** Bands of a picture or grid of ours. */
  bands: number
  /** Another program's choice out of other tables: it can be read alone. */
  isView: boolean
}

export function refuseView({ name, isView }: Table): void {
  if (isView) throw new DataError('ReadOnly', `${name} only shows what other tables hold`)
}

/** Marks a table that holds a further band of a grid, and is no dataset of its own. */
export const furtherBand = -1

const kindsByGeometry: Record<string, DatasetKind> = {
  POINT: DatasetType.POINT,
  MULTIPOINT: DatasetType.POINT,
  LINESTRING: DatasetType.LINE,
  MULTILINESTRING: DatasetType.LINE,
  POLYGON: DatasetType.REGION,
  MULTIPOLYGON: DatasetType.REGION,
  CURVE: DatasetType.LINE,
  CIRCULARSTRING: DatasetType.LINE,
  COMPOUNDCURVE: DatasetType.LINE,
  MULTICURVE: DatasetType.LINE,
  SURFACE: DatasetType.REGION,
  CURVEPOLYGON: DatasetType.REGION,
  MULTISURFACE: DatasetType.REGION,
}
const kindsByContent: Record<string, DatasetKind> = {
  attributes: DatasetType.TABULAR,
  tiles: DatasetType.IMAGE,
  '2d-gridded-coverage': DatasetType.GRID,
}

const storedSystem = 's.organization, s.organization_coordsys_id, s.srs_name, s.definition, s.description'
const systemOf = ([organization, code, name, definition, description]: unknown[]) =>
  ({ organization, code, name, definition, description }) as StoredSystem

/** The list of all systems, if a file has datasets in some that only this list explains. */
export async function systemsFor(db: Database): Promise<Systems | undefined> {
  const used = db.rows(
    `SELECT DISTINCT ${storedSystem} FROM gpkg_spatial_ref_sys s WHERE s.srs_id IN
       (SELECT srs_id FROM gpkg_contents UNION SELECT srs_id FROM gpkg_geometry_columns)`,
  )
  return used.map(systemOf).some(isForeign) ? Systems.open() : undefined
}

/** Every dataset of a file, ours or of another program, in the order of their making. */
export function readTables(db: Database, systems?: Systems): Table[] {
  const own = db.value("SELECT 1 FROM sqlite_master WHERE name = 'gpkgext_quorvi_fields'") !== undefined
  const marks = new Map(
    own
      ? db.rows('SELECT name, kind, bands FROM gpkgext_quorvi_datasets').map((mark) => [mark[0], mark])
      : [],
  )
  const rows = db.rows(
    `SELECT c.table_name, c.data_type, c.description, c.min_x, c.min_y, c.max_x, c.max_y,
       g.column_name, g.geometry_type_name, s.srs_id, ${storedSystem}
     FROM gpkg_contents c
       LEFT JOIN gpkg_geometry_columns g ON g.table_name = c.table_name
       LEFT JOIN gpkg_spatial_ref_sys s ON s.srs_id = coalesce(g.srs_id, c.srs_id)
     ORDER BY c.rowid`,
  )
  const views = new Set(db.rows("SELECT lower(name) FROM sqlite_master WHERE type = 'view'").flat())
  const tables = rows.flatMap((row) => {
    const [name, content, description] = row as string[]
    const isView = views.has(name!.toLowerCase())
    const [left, bottom, right, top] = row.slice(3) as number[]
    const [geometry, shape, srsId] = row.slice(7) as (string & number)[]
    const middle = left === null ? undefined : [(left! + right!) / 2, (bottom! + top!) / 2]
    const [, ownKind, bands = 0] = marks.get(name!) ?? []
    const kind = ownKind ?? kindsByContent[content!] ?? kindsByGeometry[shape ?? ''] ?? DatasetType.CAD
    const columns =
      content === 'tiles' || content === '2d-gridded-coverage'
        ? { key: 'id', fields: [], hasText: false, hasStyle: false }
        : isView
          ? readView(db, name!, geometry ?? undefined)
          : readColumns(db, name!, geometry ?? undefined, own)
    if (!columns) return []
    return {
      name: name!,
      kind: kind as DatasetKind,
      description: description ?? '',
      crs: srsId === null ? unknownSystem : readSystem(systemOf(row.slice(10)), systems, middle),
      srsId: srsId ?? 0,
      geometry: geometry ?? undefined,
      shape: shape ?? '',
      bounds: left === null ? null : { left: left!, bottom: bottom!, right: right!, top: top! },
      bands: Number(bands),
      isView,
      ...columns,
    }
  })
  return tables.filter(({ kind }) => (kind as number) !== furtherBand)
}

/**
 * The columns of a view, whose first one tells its objects apart unless another says so by its name. Undefined for a
 * view that can't be read: it may need functions that only its own program has.
 */
function readView(db: Database, view: string, geometry: string | undefined) {
  try {
    const { fields, ...others } = readColumns(db, view, geometry, false)
    const key = fields.find(({ name }) => name.toUpperCase() === 'OGC_FID') ?? fields[0]
    if (!key) return undefined
    db.rows(`SELECT * FROM ${quoteName(view)} LIMIT 1`)
    return { ...others, key: key.name, fields: fields.filter((field) => field !== key) }
  } catch (error) {
    console.warn(`The view ${view} can't be read: ${(error as Error).message}`)
    return undefined
  }
}

function readColumns(db: Database, table: string, geometry: string | undefined, own: boolean) {
  const columns = db.rows(`PRAGMA table_info(${quoteName(table)})`)
  const marks = new Map(
    own
      ? db
          .rows('SELECT name, caption, type, required FROM gpkgext_quorvi_fields WHERE dataset = ?', [table])
          .map((mark) => [mark[0], mark])
      : [],
  )
  let key = 'rowid'
  const fields: Field[] = []
  const names = new Set<string>()
  for (const column of columns) {
    const [, name, declaration, notNull, standard, isKey] = column as [
      number,
      string,
      string,
      number,
      string | null,
      number,
    ]
    names.add(name)
    if (isKey === 1 && declaration.toUpperCase() === 'INTEGER') key = name
    else if (name !== geometry && name !== textColumn && name !== styleColumn) {
      const [, caption, type, required] = marks.get(name) ?? []
      const declared = fieldTypeOf(declaration)
      fields.push({
        name,
        caption: (caption as string) ?? name,
        type: (type as FieldKind) ?? declared.type,
        length: declared.length,
        required: notNull === 1 || required === 1,
        defaultValue: standard === null ? null : literal(db, standard),
        system: isSystemName(name),
      })
    }
  }
  // The key's name is taken: a column that another program brought under it stays unseen.
  const visible = fields.filter((field) => field.name.toLowerCase() !== keyField.name.toLowerCase())
  return { key, fields: visible, hasText: names.has(textColumn), hasStyle: names.has(styleColumn) }
}

/** The value of a column's default; an expression such as the present time counts as none. */
function literal(db: Database, text: string): Value {
  const isLiteral = /^(?:[+-]?[\d.]+(?:e[+-]?\d+)?|'(?:[^']|'')*'|x'[\da-f]*'|null|true|false)$/i
  return isLiteral.test(text) ? (db.value(`SELECT ${text}`) ?? null) : null
}
