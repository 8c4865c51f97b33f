import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataError } from '../data/DataError'
import { plainField } from '../data/plainField'
import type { DatasetRef, Feature, Value } from '../data/types'
import { transformer, wgs84 } from '../geometry/crs'
import { mapPositions } from '../geometry/mapPositions'
import type { Geometry } from '../geometry/types'
import type { Session } from '../session'
import type { DatasetPlace } from '../workspace/shownLayer'

/** One recorded walk or point, as the history lists it. */
export interface ArRecordItem {
  name: string
  /** Its place in the list. */
  index: number
  type: 'LINE' | 'POINT' | 'REGION' | 'POINT3D' | 'LINE3D' | ''
}

type Kept = Omit<ArRecordItem, 'index'> & {
  ref: DatasetRef
  id: number
  remark: string
  geometry: Geometry | null
}

const fields = ['Name', 'Remark', 'Time'].map((name) => plainField(name, FieldType.WTEXT))
const types: Partial<Record<Geometry['type'], ArRecordItem['type']>> = {
  LineString: 'LINE',
  MultiLineString: 'LINE',
  Polygon: 'REGION',
  MultiPolygon: 'REGION',
  Point: 'POINT',
  MultiPoint: 'POINT',
}
/** So many objects are read at once. */
const page = 10_000

/** Year to second, of letters, digits and "_" only: it becomes the name of files. */
export function timeText(now = new Date()): string {
  const two = (value: number) => String(value).padStart(2, '0')
  const date = `${now.getFullYear()}${two(now.getMonth() + 1)}${two(now.getDate())}`
  return `${date}_${two(now.getHours())}${two(now.getMinutes())}${two(now.getSeconds())}`
}

/** The datasource that takes recorded walks: one dataset for lines and regions, one for points. */
export class WalkRecords {
  readonly #session: Session
  #listed: Kept[] = []

  private constructor(
    session: Session,
    readonly alias: string,
    readonly path: string,
    readonly ways: string,
    readonly points: string,
  ) {
    this.#session = session
  }

  /** Opens it, and makes what is missing. */
  static async open(session: Session, alias: string, path: string, ways: string, points: string) {
    const { data } = session
    await data.createDatasource(path).catch((error: Error) => {
      if (error.name !== 'Exists') throw error
    })
    await session.openDatasource(alias, path)
    const { datasets } = await data.datasource(path)
    for (const [name, type] of [
      [ways, DatasetType.CAD],
      [points, DatasetType.POINT],
    ] as const)
      if (!datasets.some((dataset) => dataset.name === name))
        await data.createDataset(path, { name, type, crs: wgs84, fields })
    return new WalkRecords(session, alias, path, ways, points)
  }

  place(dataset: string): DatasetPlace {
    return { path: this.path, alias: this.alias, dataset }
  }

  /** What a new record gets into its fields. */
  newValues(kind: 'Line' | 'Region' | 'Point'): Record<string, Value> {
    const time = timeText()
    return { Name: `${kind}_${time}`, Time: time }
  }

  async list(): Promise<ArRecordItem[]> {
    const { data } = this.#session
    this.#listed = []
    for (const dataset of [this.ways, this.points]) {
      const ref = { path: this.path, dataset }
      const { rows } = await data.records(ref, { page: 0, size: page })
      const features = await data.features(
        ref,
        rows.map(([id]) => Number(id)),
      )
      this.#listed.push(...features.map((feature) => keptOf(ref, feature)))
    }
    return this.#listed.map(({ name, type }, index) => ({ name, type, index }))
  }

  at(index: number): Kept {
    const found = this.#listed[index]
    if (!found) throw new DataError('NotFound', `There is no record ${index}`)
    return found
  }

  named(name: string): Kept {
    return this.at(this.#listed.findIndex((record) => record.name === name))
  }

  /** Longitudes and latitudes of a record. */
  async placesOf({ ref, geometry }: Kept): Promise<Geometry | null> {
    const { crs } = await this.#session.data.dataset(ref)
    const way = transformer(crs, wgs84)
    return geometry && way ? mapPositions(geometry, way) : geometry
  }

  async set(record: Kept, values: Record<string, Value>): Promise<void> {
    await this.#session.data.setValues(record.ref, record.id, values)
    this.#session.dataChanged(record.ref.path, record.ref.dataset)
  }

  /** Those behind it move up by one. */
  async remove(index: number): Promise<void> {
    const { ref, id } = this.at(index)
    const [before] = await this.#session.data.features(ref, [id])
    if (before) await this.#session.data.apply(ref.path, [{ dataset: ref.dataset, id, before, after: null }])
    this.#listed.splice(index, 1)
    this.#session.dataChanged(ref.path, ref.dataset)
  }
}

function keptOf(ref: DatasetRef, { id, geometry, values }: Feature): Kept {
  const type = (geometry && types[geometry.type]) ?? ''
  return { ref, id, geometry, type, name: String(values.Name ?? id), remark: String(values.Remark ?? '') }
}
