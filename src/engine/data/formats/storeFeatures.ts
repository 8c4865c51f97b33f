import { DatasetType } from '../../codes/DatasetType'
import type { CoordinateSystem, Geometry } from '../../geometry/types'
import { DataError } from '../DataError'
import type { DataFile } from '../DataFile'
import { createDataset, deleteDataset } from '../defineDataset'
import { isText, takesValue } from '../fieldValue'
import type { Feature, Field, Value } from '../types'
import { FieldLearner } from './FieldLearner'
import { ownNames, renamed } from './ownNames'

export type ForeignFeature = Omit<Feature, 'id'>

/** What a file holds that can't come in. */
export interface Lost {
  /** How many objects say a place that is none. */
  objects: number
  /** Names of values that single points of a line have: a dataset keeps those of whole objects. */
  values: string[]
}

/** The objects of a foreign file. */
export interface ForeignFeatures {
  /** Known after the first reading. */
  crs: CoordinateSystem
  /** Called twice: once to learn what there is, once to take it in. */
  read(): Iterable<ForeignFeature>
  /** Fields that the file itself describes, known after the first reading. The others are known by their values. */
  described?: ReadonlyMap<string, Field>
  /** Known after a reading. */
  lost?: Lost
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
 * each kind of shape that occurs. Answers what had to stay out.
 */
export function storeFeatures(
  source: ForeignFeatures,
  into: DataFile,
  name: string,
  asDrawing: boolean,
): Lost {
  return learnFeatures(source)(into, name, asDrawing, source.crs)
}

/** Reads a foreign file for the first time. What it answers takes the objects in. */
export function learnFeatures(source: ForeignFeatures) {
  const learner = new FieldLearner()
  const present = new Set<Family>()
  const misdescribed = new Set<string>()
  let multiPoint = false
  for (const { geometry, values } of source.read()) {
    learner.add(values)
    if (source.described) noteMisfits(values, source.described, misdescribed)
    multiPoint ||= geometry?.type === 'MultiPoint'
    if (geometry) present.add(familyOf(geometry))
  }
  if (present.size === 0)
    throw source.lost?.objects ? brokenPlaces() : new DataError('Empty', 'This file holds no shapes')
  const known = learner.fields.map((field) =>
    misdescribed.has(field.name) ? field : (source.described?.get(field.name) ?? field),
  )
  const fields = ownNames(known)
  const valuesOf = renamed(known, fields)

  return (into: DataFile, name: string, asDrawing: boolean, crs: CoordinateSystem): Lost => {
    /** Objects without a shape are kept for their values. */
    const [anyFamily] = present as Iterable<Family> as [Family]
    const nameOf = (family: Family) => (asDrawing || present.size === 1 ? name : `${name}_${family}`)
    if (asDrawing) createDataset(into, { name, type: DatasetType.CAD, crs, fields })
    else
      for (const family of present)
        createDataset(into, { name: nameOf(family), type: families[family].type, crs, fields, multiPoint })
    const filled = new Set<Family>()
    let isPlaced = false
    let unplaced = 0
    into.write((writer) => {
      for (const { values, ...feature } of source.read()) {
        const family = feature.geometry ? familyOf(feature.geometry) : anyFamily
        try {
          writer.insert(into.table(nameOf(family)), { ...feature, id: 0, values: valuesOf(values) })
          filled.add(family)
          isPlaced ||= feature.geometry !== null
        } catch (error) {
          // Some positions are read only now.
          if ((error as DataError).code !== 'broken-places') throw error
          unplaced++
        }
      }
    })
    if (!isPlaced) throw brokenPlaces()
    for (const family of present)
      if (!asDrawing && !filled.has(family)) deleteDataset(into, into.table(nameOf(family)))
    const { objects = 0, values = [] } = source.lost ?? {}
    return { objects: objects + unplaced, values }
  }
}

export const brokenPlaces = () =>
  new DataError('Untaken', 'A position is no number', { code: 'broken-places' })

/** Some files describe a field as a number, say, and have other texts there. */
function noteMisfits(
  values: Record<string, Value>,
  described: ReadonlyMap<string, Field>,
  misfits: Set<string>,
): void {
  for (const [name, value] of Object.entries(values)) {
    const field = typeof value === 'string' && !misfits.has(name) && described.get(name)
    if (field && !isText(field.type) && !takesValue(field, value)) misfits.add(name)
  }
}
