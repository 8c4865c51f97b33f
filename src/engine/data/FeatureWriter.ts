import { DatasetType } from '../codes/DatasetType'
import { linesOf } from '../geometry/lines'
import type { Bounds, Geometry } from '../geometry/types'
import { carriedMeasures } from './carriedMeasures'
import { DataError } from './DataError'
import { fieldValue } from './fieldValue'
import { encodeGeometry, measuresOf, shapesOf, storedBounds, united } from './geopackage/geometryBlob'
import { inSystem, isForeign, kindOf, saysMore } from './geopackage/wellKnown'
import { quoteName } from './quoteName'
import { reachOf } from './reachOf'
import type { Database } from './storage/Database'
import { styleColumn, textColumn } from './systemNames'
import { keyField, refuseView, type Table } from './Table'
import type { Feature, Value } from './types'

/** What one transaction does to a dataset. */
export interface TableChange {
  /** How far the objects reach afterwards. */
  bounds: Bounds | null
  /** Objects more than before. */
  growth: number
  /** Whether shapes that came have heights; the file must say when it holds both kinds. */
  heights: Set<boolean>
  /** The same for measures. */
  measures: Set<boolean>
  /** New boxes of the objects whose shapes changed; null: gone, or without a shape. */
  moved: Map<number, Bounds | null>
}

type Column = [name: string, value: Value]

/** Writes objects within one transaction, and keeps what the file says about the whole dataset true. */
export class FeatureWriter {
  readonly changes = new Map<Table, TableChange>()
  /** Datasets that lost an object at their edge: they may reach less far now. */
  readonly #shrunk = new Set<Table>()
  readonly #db: Database

  constructor(db: Database) {
    this.#db = db
  }

  /** A feature with an id above 0 gets that id, which must be free. Answers the id. */
  insert(table: Table, feature: Feature): number {
    refuseView(table)
    const { id } = feature
    if (id > 0 && this.#stored(table, id) !== undefined)
      throw new DataError('Exists', `There is an object ${id} already`)
    const shape = shapeBlob(table, feature, feature.original)
    const columns = [...shapeColumns(table, feature, shape), ...attributeColumns(table, feature.values, true)]
    if (id > 0) columns.push([table.key, id])
    const names = columns.map(([name]) => quoteName(name)).join(', ')
    const places = columns.map(() => '?').join(', ')
    this.#db.run(
      `INSERT INTO ${quoteName(table.name)} ${columns.length ? `(${names}) VALUES (${places})` : 'DEFAULT VALUES'}`,
      columns.map(([, value]) => value),
    )
    const given = id > 0 ? id : this.#db.lastId
    this.#change(table).growth++
    this.#moved(table, given, feature.geometry, shape)
    return given
  }

  update(table: Table, id: number, feature: Feature): void {
    refuseView(table)
    const stored = this.#leaves(table, id)
    // Whoever takes an edit back brings along what was stored before it.
    const shape = shapeBlob(table, feature, feature.original ?? stored)
    this.#set(table, id, [
      ...shapeColumns(table, feature, shape),
      ...attributeColumns(table, feature.values, false),
    ])
    this.#moved(table, id, feature.geometry, shape)
  }

  remove(table: Table, id: number): void {
    refuseView(table)
    this.#leaves(table, id)
    this.#db.run(`DELETE FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`, [id])
    this.#change(table).growth--
    this.#moved(table, id, null, null)
  }

  setValues(table: Table, ids: number[], values: Record<string, Value>): void {
    refuseView(table)
    const columns = attributeColumns(table, values, false)
    this.#change(table)
    if (columns.length > 0) for (const id of ids) this.#set(table, id, columns)
  }

  /** Notes when each dataset changed and how far it reaches, as other programs expect it. */
  finish(): void {
    for (const [table, change] of this.changes) {
      if (this.#shrunk.has(table)) change.bounds = reachOf(this.#db, table)
      const { left = null, bottom = null, right = null, top = null } = change.bounds ?? {}
      this.#db.run(
        `UPDATE gpkg_contents SET last_change = strftime('%Y-%m-%dT%H:%M:%fZ','now'),
           min_x = ?, min_y = ?, max_x = ?, max_y = ? WHERE table_name = ?`,
        [left, bottom, right, top, table.name],
      )
      // 0: none has them, 1: all have.
      for (const [column, found] of [
        ['z', change.heights],
        ['m', change.measures],
      ] as const)
        for (const has of found)
          this.#db.run(
            `UPDATE gpkg_geometry_columns SET ${column} = 2 WHERE table_name = ? AND ${column} = ?`,
            [table.name, has ? 0 : 1],
          )
    }
  }

  #change(table: Table): TableChange {
    let change = this.changes.get(table)
    if (!change) {
      // Other programs may not have said how far their objects reach.
      change = {
        bounds: table.bounds ?? reachOf(this.#db, table),
        growth: 0,
        heights: new Set(),
        measures: new Set(),
        moved: new Map(),
      }
      this.changes.set(table, change)
    }
    return change
  }

  #moved(table: Table, id: number, geometry: Geometry | null, shape: Uint8Array | null): void {
    const change = this.#change(table)
    const bounds = geometry && shape && storedBounds(shape)
    change.moved.set(id, bounds)
    if (shape) {
      const { height, measure } = kindOf(shape)
      change.heights.add(height)
      change.measures.add(measure)
    }
    if (bounds) change.bounds = united(change.bounds, bounds)
  }

  #stored(table: Table, id: number): Value | undefined {
    const shape = table.geometry ? quoteName(table.geometry) : 'NULL'
    return this.#db.value(`SELECT ${shape} FROM ${quoteName(table.name)} WHERE ${quoteName(table.key)} = ?`, [
      id,
    ])
  }

  /** The object is about to leave its place. Answers its shape as it is stored. */
  #leaves(table: Table, id: number): Uint8Array | undefined {
    const stored = this.#stored(table, id)
    if (stored === undefined) throw new DataError('NotFound', `There is no object ${id}`)
    const shape = stored instanceof Uint8Array ? stored : undefined
    const box = shape && storedBounds(shape)
    const { bounds } = this.#change(table)
    const sides = ['left', 'bottom', 'right', 'top'] as const
    if (box && bounds && sides.some((side) => box[side] === bounds[side])) this.#shrunk.add(table)
    return shape
  }

  #set(table: Table, id: number, columns: Column[]): void {
    const settings = columns.map(([name]) => `${quoteName(name)} = ?`).join(', ')
    this.#db.run(`UPDATE ${quoteName(table.name)} SET ${settings} WHERE ${quoteName(table.key)} = ?`, [
      ...columns.map(([, value]) => value),
      id,
    ])
    if (this.#db.changes === 0) throw new DataError('NotFound', `There is no object ${id}`)
  }
}

/**
 * The shape as it is to be stored. What another program has stored stays as it is until somebody changes it; a curve
 * then becomes a line, but a collection of several kinds would lose what our geometry doesn't say. Measures stay with
 * their positions.
 */
function shapeBlob(table: Table, { geometry }: Feature, original: Uint8Array | undefined): Uint8Array | null {
  if (geometry && !table.geometry) throw new DataError('WrongKind', `${table.name} is a table without shapes`)
  const encoded = (measures?: number[]) =>
    geometry && encodeGeometry(fitting(table, geometry), table.srsId, measures)
  if (!original || !saysMore(original)) return encoded()
  const shapes = shapesOf(original)
  if (isForeign(original)) {
    if (JSON.stringify(shapes[0] ?? null) === JSON.stringify(geometry)) return inSystem(original, table.srsId)
    if (shapes.length > 1)
      throw new DataError('WrongKind', "A shape of regions, lines or points together can't be changed here")
    return encoded()
  }
  if (!geometry || !shapes[0]) return encoded()
  const [before, after] = [shapes[0], geometry].map((shape) => linesOf(shape).flat())
  const measures = carriedMeasures(before!, measuresOf(original), after!)
  return encoded(measures.every(Number.isNaN) ? undefined : measures)
}

function shapeColumns(table: Table, { text, style }: Feature, shape: Uint8Array | null): Column[] {
  const columns: Column[] = []
  if (table.geometry) columns.push([table.geometry, shape])
  if (table.hasText) columns.push([textColumn, text ?? null])
  if (table.hasStyle) columns.push([styleColumn, style ? JSON.stringify(style) : null])
  return columns
}

/** Values by column. New objects get the defaults of the fields that are not given. */
function attributeColumns(table: Table, values: Record<string, Value>, isNew: boolean): Column[] {
  const columns: Column[] = []
  const known = new Set([keyField.name])
  for (const field of table.fields) {
    known.add(field.name)
    const value = values[field.name]
    if (value !== undefined) columns.push([field.name, fieldValue(field, value)])
    else if (isNew) columns.push([field.name, field.defaultValue])
  }
  const unknown = Object.keys(values).find((name) => !known.has(name))
  if (unknown !== undefined) throw new DataError('NotFound', `There is no field ${unknown}`)
  return columns
}

const families = {
  Point: 'point',
  MultiPoint: 'point',
  LineString: 'line',
  MultiLineString: 'line',
  Polygon: 'region',
  MultiPolygon: 'region',
} as const
const wanted: Record<number, (typeof families)[Geometry['type']]> = {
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
  const needed = wanted[table.kind]
  if (
    (needed && needed !== families[geometry.type]) ||
    (table.shape === 'POINT' && geometry.type === 'MultiPoint')
  )
    throw new DataError('WrongKind', `${table.name} doesn't take a ${geometry.type}`)
  if (!table.shape.startsWith('MULTI')) return geometry
  if (geometry.type === 'Point') return { type: 'MultiPoint', coordinates: [geometry.coordinates] }
  if (geometry.type === 'LineString') return { type: 'MultiLineString', coordinates: [geometry.coordinates] }
  if (geometry.type === 'Polygon') return { type: 'MultiPolygon', coordinates: [geometry.coordinates] }
  return geometry
}
