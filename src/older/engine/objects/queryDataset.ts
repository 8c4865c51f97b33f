import { SpatialQueryMode } from '@/engine/codes/SpatialQueryMode'
import { DataError } from '@/engine/data/DataError'
import { quoteName } from '@/engine/data/quoteName'
import type { DataService, DatasetRef, Feature, Value } from '@/engine/data/types'
import { seenFrom, worldWidth } from '@/engine/geometry/aroundEarth'
import { boundsOf } from '@/engine/geometry/bounds'
import { sameSystem } from '@/engine/geometry/crs'
import { millimetre } from '@/engine/geometry/millimetre'
import type { CoordinateSystem } from '@/engine/geometry/types'
import type { Remote } from '@/platform/worker/channel'
import { laidIn } from '../laidIn'
import { relatedTo } from '../relatedTo'
import type { HeldShape } from './HeldObjects'
import { RecordWalk } from './RecordWalk'

/** What a caller asks a dataset for. */
export interface DatasetQuery {
  /** A condition such as "OvID=5". */
  attributeFilter?: string
  cursorType?: number
  hasGeometry?: boolean
  resultFields?: string[]
  /** Fields by which the objects come, each perhaps with "DESC" behind it. */
  orderBy?: string[]
  /** Of all objects with the same values in these fields the first one stands for the others. */
  groupBy?: string[]
  /** How this shape lies to the objects says the mode: it meets them where none is given. */
  spatialQueryObject?: Pick<HeldShape, 'geometry' | 'crs'>
  spatialQueryMode?: number
}

/** The objects that are asked for, in their order. `map` is the system of shapes that name none. */
export async function queryDataset(
  data: Remote<DataService>,
  ref: DatasetRef,
  asked: DatasetQuery,
  map: CoordinateSystem,
): Promise<Feature[]> {
  const { attributeFilter: condition = '', orderBy, groupBy } = asked
  const order = (orderBy ?? groupBy ?? []).map(sortedBy).join(', ')
  // A filter may be a sort clause itself.
  const terms = order ? { filter: order, within: condition } : { filter: condition }
  const related = await relatedIds(data, ref, asked, map)
  const isApart = asked.spatialQueryMode === SpatialQueryMode.DISJOINT
  const within = related && !isApart ? { ids: related } : {}
  const ids = await new RecordWalk(data, ref, { ...terms, ...within }).ids()
  const met = new Set(isApart ? related : [])
  const found = await data.features(
    ref,
    ids.filter((id) => !met.has(id)),
  )
  const features = related ? found.filter(({ geometry }) => geometry) : found
  return groupBy ? firstOfEach(features, groupBy) : features
}

function sortedBy(term: string): string {
  const [, name = '', way = ''] = /^(.*?)(\s+(?:asc|desc))?\s*$/is.exec(term.trim()) ?? []
  return (/^["[]/.test(name) ? name : quoteName(name)) + way
}

/** The objects that lie as it is asked for, or those that meet the shape where others are; null: they may lie anywhere. */
async function relatedIds(
  data: Remote<DataService>,
  ref: DatasetRef,
  { spatialQueryObject: shape, spatialQueryMode: mode = SpatialQueryMode.INTERSECT }: DatasetQuery,
  map: CoordinateSystem,
): Promise<number[] | null> {
  if (!shape || mode === SpatialQueryMode.NONE) return null
  if (!shape.geometry) throw new DataError('Empty', 'The shape to look around is empty')
  const { crs } = await data.dataset(ref)
  const from = shape.crs ?? map
  const world = worldWidth(crs)
  const laid = laidIn(shape.geometry, from, crs)
  const start = boundsOf(laid).left
  const seen = seenFrom(laid, start, world)
  const { left, right, bottom, top } = boundsOf(seen)
  // A little more: what only touches is near, too.
  const more = 2 * millimetre(crs)
  const area = { left: left - more, right: right + more, bottom: bottom - more, top: top + more }
  const near = (await data.featuresIn(ref, area, crs, Infinity)).map(({ id, geometry }) => ({
    id,
    geometry: geometry && seenFrom(geometry, (left + right) / 2, world),
  }))
  const slack = sameSystem(from, crs) ? 0 : millimetre(crs)
  const { DISJOINT, INTERSECT } = SpatialQueryMode
  return relatedTo(seen, near, mode === DISJOINT ? INTERSECT : mode, slack)
}

function firstOfEach(features: readonly Feature[], fields: readonly string[]): Feature[] {
  const groups = new Map<string, Feature>()
  for (const feature of features) {
    const key = JSON.stringify(fields.map((name) => told(valueIn(feature, name))))
    if (!groups.has(key)) groups.set(key, feature)
  }
  return [...groups.values()]
}

/** Great whole numbers are none of JSON's. */
const told = (value: Value) => (typeof value === 'bigint' ? `${value}n` : value)

function valueIn({ id, values }: Feature, wanted: string): Value {
  const fields = Object.entries({ OvID: id, ...values })
  const found = fields.find(([name]) => name.toLowerCase() === wanted.toLowerCase())
  if (!found) throw new DataError('NotFound', `There is no field "${wanted}"`)
  return found[1]
}
