import { DatasetType } from '../../codes/DatasetType'
import type { CoordinateSystem, Geometry } from '../../geometry/types'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { createDataset } from '../defineDataset'
import type { Feature, Field } from '../types'
import { FieldLearner } from './FieldLearner'
import { ownNames, renamed } from './ownNames'

export type ForeignFeature = Omit<Feature, 'id'>

/** The objects of a foreign file. */
export interface ForeignFeatures {
  crs: CoordinateSystem
  /** Called twice: once to learn what there is, once to take it in. */
  read(): Iterable<ForeignFeature>
  /** Fields that the file itself describes, known after the first reading. The others are known by their values. */
  described?: ReadonlyMap<string, Field>
}

const families = {
  points: { type: DatasetType.POINT, holds: ['Point', 'MultiPoint'] },
  lines: { type: DatasetType.LINE, holds: ['LineString', 'MultiLineString'] },
  regions: { type: DatasetType.REGION, holds: ['Polygon', 'MultiPolygon'] },
} as const

type Family = keyof typeof families

const familyOf = ({ type }: Geometry) =>
  (Object.keys(families) as Family[]).find((family) =>
    (families[family].holds as readonly string[]).includes(type),
  )!

/**
 * Takes objects into datasets: one for drawings, which hold all kinds of shape with looks of their own, else one for
 * each kind of shape that occurs.
 */
export function storeFeatures(
  source: ForeignFeatures,
  into: DataFile,
  name: string,
  asDrawing: boolean,
): void {
  const learner = new FieldLearner()
  const present = new Set<Family>()
  let multiPoint = false
  for (const { geometry, values } of source.read()) {
    learner.add(values)
    multiPoint ||= geometry?.type === 'MultiPoint'
    if (geometry) present.add(familyOf(geometry))
  }
  if (present.size === 0) throw new DataError('Empty', 'This file holds no shapes')
  const known = learner.fields.map((field) => source.described?.get(field.name) ?? field)
  const fields = ownNames(known)
  const valuesOf = renamed(known, fields)

  const { crs } = source
  /** Objects without a shape are kept for their values. */
  const [anyFamily] = present as Iterable<Family> as [Family]
  const nameOf = (family: Family) => (asDrawing || present.size === 1 ? name : `${name}_${family}`)
  if (asDrawing) createDataset(into, { name, type: DatasetType.CAD, crs, fields })
  else
    for (const family of present)
      createDataset(into, { name: nameOf(family), type: families[family].type, crs, fields, multiPoint })
  into.write((writer) => {
    for (const { values, ...feature } of source.read()) {
      writer.insert(into.table(nameOf(feature.geometry ? familyOf(feature.geometry) : anyFamily)), {
        ...feature,
        id: 0,
        values: valuesOf(values),
      })
    }
  })
}
