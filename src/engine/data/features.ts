/** Reading and writing the objects of a dataset. */
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import type { ObjectStyle } from '../document/style'
import type { Bounds, Geometry } from '../geometry/types'
import { DataError } from './DataError'
import type { DataFile } from './DataFile'
import { fieldValue } from './fieldValue'
import { boundsOf, decodeGeometry, encodeGeometry } from './geopackage/geometryBlob'
import { quoteName } from './quoteName'
import { keyField, styleColumn, type Table, textColumn } from './Table'
import type { Feature, FeatureChange, Value } from './types'

/** The objects of these ids, in their order; ids that are gone are left out. */
export function readFeatures(file: DataFile, table: Table, ids: number[]): Feature[] {
  const columns = [table.key, ...table.fields.map((field) => field.name)]
  const shape = table.geometry ? quoteName(table.geometry) : 'NULL'
  // A missing column is read as NULL, so that the places stay the same: shape, text, style, key,
  // and then the fields in the order of table.fields.
  const extras = [shape, table.hasText ? textColumn : 'NULL', table.hasStyle ? styleColumn : 'NULL']
  const sql = `SELECT ${[...extras, ...columns.map(quoteName)].join(', ')} FROM ${quoteName(table.name)}
    WHERE ${quoteName(table.key)} = ?`
  const features: Feature[] = []
  // One query for each id keeps the order asked for. In a view, where rows may share a key, one id
  // can give several objects.
  for (const id of ids)
    for (const [blob, text, style, , ...values] of file.db.rows(sql, [id])) {
      features.push({
        id,
        geometry: blob instanceof Uint8Array ? decodeGeometry(blob) : null,
        ...(typeof text === 'string' ? { text } : {}),
        ...(typeof style === 'string' ? { style: readStyle(style) } : {}),
        values: Object.fromEntries(
          table.fields.map((field, index) => [field.name, cell(field.type, values[index]!)]),
        ),
      })
    }
  return features
}

/**
 * SQLite has no type for truth values: 1 becomes true and other numbers false, while null stays
 * null.
 */
export const cell = (type: number, value: Value): Value =>
  type === FieldType.BOOLEAN && value !== null ? value === 1 : value

/**
 * A style that isn't valid JSON counts as none, so that it doesn't keep the object from being
 * read.
 */
export function readStyle(text: string): ObjectStyle | undefined {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** Writes within the transaction of the caller and answers the ids of the additions, in order. */
export function applyChanges(file: DataFile, changes: FeatureChange[]): number[] {
  const added: number[] = []
  // Keyed by the table object, so file.table has to answer the same object for the same name
  // during the call.
  const spread = new Map<Table, Bounds>()
  for (const { dataset, id, before, after } of changes) {
    const table = file.table(dataset)
    if (after) {
      const bounds = after.geometry && boundsOf(after.geometry)
      // The bounds only grow here: from 0 to 10, a new point at 12 makes them 0 to 12. Removing or
      // moving an object doesn't narrow them.
      if (bounds) spread.set(table, united(spread.get(table) ?? table.bounds, bounds))
    }
    // Both states mean a change, only `after` an addition, and anything else a removal.
    if (after && before) update(file, table, id, after)
    else if (after) added.push(insert(file, table, { ...after, id }))
    else remove(file, table, id)
  }
  // The set makes sure that a table is touched once, however many of its objects changed.
  for (const name of new Set(changes.map((change) => file.table(change.dataset))))
    touch(file, name, spread.get(name))
  return added
}

/**
 * The id 0 makes insert leave the key to SQLite. The bounds are gathered on the way and written
 * once at the end.
 */
export function appendFeatures(file: DataFile, table: Table, features: Omit<Feature, 'id'>[]): number[] {
  let spread = table.bounds
  const ids = features.map((feature) => {
    const bounds = feature.geometry && boundsOf(feature.geometry)
    if (bounds) spread = united(spread, bounds)
    return insert(file, table, { ...feature, id: 0 })
  })
  touch(file, table, spread ?? undefined)
  return ids
}

export function writeValues(
  file: DataFile,
  table: Table,
  ids: number[],
  values: Record<string, Value>,
): void {
  // An unknown field throws here, before any row is written.
  const columns = attributeColumns(table, values, false)
  // An UPDATE with nothing after SET would be an error in SQL.
  if (columns.length === 0) return
  for (const id of ids) updateColumns(file, table, id, columns)
  touch(file, table)
}

/** Notes the time of a change, as other programs expect it, and how far the objects reach now. */
function touch(file: DataFile, table: Table, spread?: Bounds): void {
  file.db.run(
    `UPDATE gpkg_contents SET last_change = strftime('%Y-%m-%dT%H:%M:%fZ','now') WHERE table_name = ?`,
    [table.name],
  )
  if (spread)
    file.db.run('UPDATE gpkg_contents SET min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?', [
      spread.left,
      spread.bottom,
      spread.right,
      spread.top,
      table.name,
    ])
}

function united(a: Bounds | null, b: Bounds): Bounds {
  if (!a) return b
  return {
    left: Math.min(a.left, b.left),
    bottom: Math.min(a.bottom, b.bottom),
    right: Math.max(a.right, b.right),
    top: Math.max(a.top, b.top),
  }
}

type Column = [name: string, value: Value]

/**
 * A positive id is kept, as for an object that returns under its old number; with 0 SQLite chooses
 * one and lastId tells which.
 */
function insert(file: DataFile, table: Table, feature: Feature): number {
  const columns = [...shapeColumns(table, feature), ...attributeColumns(table, feature.values, true)]
  if (feature.id > 0) columns.push([table.key, feature.id])
  const names = columns.map(([name]) => quoteName(name)).join(', ')
  // An INSERT with an empty list of columns isn't valid SQL, so a table that takes no values at
  // all needs DEFAULT VALUES.
  const sql = `INSERT INTO ${quoteName(table.name)} ${
    columns.length ? `(${names}) VALUES (${columns.map(() => '?').join(', ')})` : 'DEFAULT VALUES'
  }`
  // Asked beforehand, so that the caller gets a DataError instead of SQLite's own complaint about
  // the key.
  if (feature.id > 0 && exists(file, table, feature.id))
    throw new DataError('Exists', `There is an object ${feature.id} already`)
  file.db.run(
    sql,
    columns.map(([, value]) => value),
  )
  return feature.id > 0 ? feature.id : file.db.lastId
}

/**
 * A text or style that the feature lacks is cleared to NULL, whereas fields missing from its
 * values keep what they have.
 */
function update(file: DataFile, table: Table, id: number, feature: Feature): void {
  updateColumns(file, table, id, [
    ...shapeColumns(table, feature),
    ...attributeColumns(table, feature.values, false),
  ])
}

function updateColumns(file: DataFile, table: Table, id: number, columns: Column[]): void {
  const settings = columns.map(([name]) => `${quoteName(name)} = ?`).join(', ')
  file.db.run(`UPDATE ${quoteName(table.name)} SET ${settings} WHERE ${quoteName(table.key)} = ?`, [
    ...columns.map(([, value]) => value),
    id,
  ])
  // SQLite counts the rows that were matched, even if their values stay the same, so 0 means that
  // the id is gone.
  if (file.db.changes === 0) throw new DataError('NotFound', `There is no object ${id}`)
}

function remove(file: DataFile, table: Table, id: number): void {
  file.db.run(`DELETE FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`, [id])
  if (file.db.changes === 0) throw new DataError('NotFound', `There is no object ${id}`)
}

const exists = (file: DataFile, table: Table, id: number) =>
  file.db.value(`SELECT 1 FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`, [id]) !==
  undefined

/**
 * Only columns that the table has are filled. A null geometry goes in as NULL; others carry the
 * number of the table's system in their bytes.
 */
function shapeColumns(table: Table, { geometry, text, style }: Feature): Column[] {
  const columns: Column[] = []
  if (table.geometry)
    columns.push([table.geometry, geometry && encodeGeometry(fitting(table, geometry), table.srsId)])
  if (table.hasText) columns.push([textColumn, text ?? null])
  if (table.hasStyle) columns.push([styleColumn, style ? JSON.stringify(style) : null])
  return columns
}

/** Values by column. New objects get the defaults of the fields that are not given. */
function attributeColumns(table: Table, values: Record<string, Value>, isNew: boolean): Column[] {
  const columns: Column[] = []
  const known = new Set<string>()
  for (const field of table.fields) {
    known.add(field.name)
    const value = values[field.name]
    // A given null counts as a value and is written; only a field that is missing altogether falls
    // back to its default.
    if (value !== undefined) columns.push([field.name, fieldValue(field, value)])
    else if (isNew) columns.push([field.name, field.defaultValue])
  }
  // A value under the name of the key is passed over without an error, as the id is handled apart
  // from the fields.
  const unknown = Object.keys(values).find((name) => !known.has(name) && name !== keyField.name)
  if (unknown !== undefined) throw new DataError('NotFound', `There is no field ${unknown}`)
  return columns
}

/**
 * A type that isn't listed here counts as a region in fitting.
 */
const families = { Point: 'point', MultiPoint: 'point', LineString: 'line', MultiLineString: 'line' } as const
/**
 * Kinds that aren't listed, such as CAD, take shapes of any family.
 */
const wanted: Record<number, string> = {
  [DatasetType.POINT]: 'point',
  [DatasetType.POINT3D]: 'point',
  [DatasetType.PointZ]: 'point',
  [DatasetType.TEXT]: 'point',
  [DatasetType.LINE]: 'line',
  [DatasetType.LINE3D]: 'line',
  [DatasetType.LineZ]: 'line',
  [DatasetType.REGION]: 'region',
  [DatasetType.REGION3D]: 'region',
  [DatasetType.RegionZ]: 'region',
}

/** Shapes go in as the table promises to other programs: most lines and regions as collections of parts. */
function fitting(table: Table, geometry: Geometry): Geometry {
  const family = families[geometry.type as keyof typeof families] ?? 'region'
  const needed = wanted[table.kind]
  // A MultiPoint belongs to the point family, yet a table declared as POINT can't hold it and
  // needs a check of its own.
  if ((needed && needed !== family) || (table.shape === 'POINT' && geometry.type === 'MultiPoint'))
    throw new DataError('WrongKind', `${table.name} doesn't take a ${geometry.type}`)
  // In a MULTILINESTRING table the line [[0,0],[1,1]] becomes a collection of one part,
  // [[[0,0],[1,1]]]. Shapes that are collections already go in unchanged.
  if (!table.shape.startsWith('MULTI')) return geometry
  if (geometry.type === 'Point') return { type: 'MultiPoint', coordinates: [geometry.coordinates] }
  if (geometry.type === 'LineString') return { type: 'MultiLineString', coordinates: [geometry.coordinates] }
  if (geometry.type === 'Polygon') return { type: 'MultiPolygon', coordinates: [geometry.coordinates] }
  return geometry
}
