import { transformer, wgs84 } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import { isOnEarth } from '../geometry/localPlane'
import { middleOf } from '../geometry/middleOf'
import type { Position } from '../geometry/types'
import { placeFields } from '../places/placeFields'
import type { SpatialIndex } from './index/SpatialIndex'
import { placeOfKey } from './Keys'
import { quoteName } from './quoteName'
import { comparison } from './RecordPages'
import { readFeatures } from './readFeatures'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { FoundPlace, PlaceQuery } from './types'

const everywhere = { left: -Infinity, bottom: -Infinity, right: Infinity, top: Infinity }

/** Objects that are read at a time, and how often at the most: a street may have come in thousands of pieces. */
const [batch, batches] = [100, 20]

/** Whether a dataset tells what is where: lines and regions by their names, points also by what kind of thing they are. */
export function hasPlaces({ fields, geometry, crs, shape }: Table): boolean {
  const { name, category } = placeFields(fields)
  const isTold = name ?? (/POINT/.test(shape) ? category : undefined)
  return geometry !== undefined && isOnEarth(crs) && isTold !== undefined
}

/** The named objects of a dataset that a search is about, the nearest first. */
export function findPlaces(db: Database, table: Table, index: SpatialIndex, query: PlaceQuery): FoundPlace[] {
  const ids = matching(db, table, query)
  if (ids.length === 0) return []
  const way = transformer(table.crs, wgs84)
  const { name, category, address } = placeFields(table.fields)
  const isIndoor = table.name.startsWith('Indoor ')
  const places = new Map<string, FoundPlace>()
  const nearest = byDistance(index, ids, query.near, way)
  for (let from = 0; from < Math.min(nearest.length, batch * batches); from += batch) {
    if (places.size >= query.limit) break
    for (const { id, geometry, values } of readFeatures(db, table, nearest.slice(from, from + batch))) {
      if (!geometry) continue
      const middle = middleOf(geometry)
      const [x, y] = (way?.(middle) ?? middle) as [number, number]
      const distance = lineLength([query.near, [x, y]])
      if (query.radius && distance > query.radius) continue
      const told = (field?: string) => String((field && values[field]) ?? '').trim()
      const place = {
        name: told(name) || told(category),
        address: told(address),
        location: { x, y },
        ...(isIndoor && { floor: told('floor') }),
        distance,
      }
      // The pieces of a street are one place, those of the same name elsewhere, such as bus stops, are several.
      const known = geometry.type.includes('Line') ? place.name : String(id)
      if (distance < (places.get(known)?.distance ?? Infinity)) places.set(known, place)
    }
  }
  return [...places.values()].sort((a, b) => a.distance - b.distance).slice(0, query.limit)
}

/** Keys of the objects that the words mean, ascending. */
function matching(db: Database, table: Table, { text = '', categories }: PlaceQuery): Float64Array {
  const { name, category, address } = placeFields(table.fields)
  const isPoint = /POINT/.test(table.shape)
  const conditions = [isPoint ? 'TRUE' : `${quoteName(name!)} <> ''`]
  const values: string[] = []
  if (categories) {
    if (!category) return new Float64Array()
    const wanted = new Set(categories.map(plain))
    const column = quoteName(category)
    const used = db.rows(`SELECT DISTINCT ${column} FROM ${quoteName(table.name)}`).flat()
    conditions.push(`${column} IN (SELECT value FROM json_each(?))`)
    values.push(JSON.stringify(used.filter((each) => typeof each === 'string' && wanted.has(plain(each)))))
  }
  const columns = [name, category, address].filter((each) => each !== undefined)
  const words = text.split(/\s+/).filter(Boolean)
  if (!categories && words.length === 0) return new Float64Array()
  for (const word of words) {
    // "Hydrants" holds nothing but hydrants, whatever each of them is called.
    if (table.name.toLowerCase().includes(word.toLowerCase())) continue
    const [test, value] = comparison(word)
    conditions.push(`(${columns.map((column) => test(quoteName(column))).join(' OR ')})`)
    values.push(...columns.map(() => value))
  }
  const key = quoteName(table.key)
  const found: number[] = []
  const sql = `SELECT ${key} FROM ${quoteName(table.name)} WHERE ${conditions.join(' AND ')} ORDER BY ${key}`
  db.each(sql, values, (row) => found.push(row.number(0)))
  return Float64Array.from(found)
}

/** "GAS_STATION" and "gas station" are the same. */
const plain = (category: string) => category.trim().toLowerCase().replace(/[_-]/g, ' ')

/** Orders objects by how far their boxes are, on a ball: near enough to tell which ones are worth a closer look. */
function byDistance(
  index: SpatialIndex,
  ids: Float64Array,
  near: Position,
  way: ((position: Position) => Position) | null,
): number[] {
  const radians = Math.PI / 180
  const north = Math.cos(near[1]! * radians)
  const away = new Map<number, number>()
  index.each(everywhere, (id, left, bottom, right, top) => {
    if (placeOfKey(ids, id) < 0) return
    const middle = [(left + right) / 2, (bottom + top) / 2]
    const [x, y] = (way?.(middle) ?? middle) as [number, number]
    const [up, across] = [y - near[1]!, x - near[0]!].map((angle) => Math.sin((angle * radians) / 2) ** 2)
    away.set(id, up! + north * Math.cos(y * radians) * across!)
  })
  return [...away].sort(([, a], [, b]) => a - b).map(([id]) => id)
}
