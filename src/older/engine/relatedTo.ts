import { Shapes } from '@/engine/analysis/Shapes'
import { SpatialQueryMode } from '@/engine/codes/SpatialQueryMode'
import { DataError } from '@/engine/data/DataError'
import { encodeGeometry } from '@/engine/data/geopackage/geometryBlob'
import type { Feature } from '@/engine/data/types'
import type { NativeGeos } from '@/engine/geometry/geos'
import type { Geometry } from '@/engine/geometry/types'

type Test = { [Name in keyof NativeGeos]: Name extends `GEOS${string}` ? Name : never }[keyof NativeGeos]

/** What lies apart meets the shape nowhere: whoever wants that asks for what meets it, and takes the rest. */
const tests: Readonly<Record<number, Test>> = {
  [SpatialQueryMode.IDENTITY]: 'GEOSEquals',
  [SpatialQueryMode.INTERSECT]: 'GEOSIntersects',
  [SpatialQueryMode.TOUCH]: 'GEOSTouches',
  [SpatialQueryMode.OVERLAP]: 'GEOSOverlaps',
  [SpatialQueryMode.CROSS]: 'GEOSCrosses',
  [SpatialQueryMode.WITHIN]: 'GEOSWithin',
  [SpatialQueryMode.CONTAIN]: 'GEOSContains',
}

let opened: Promise<Shapes> | undefined
const open = () => {
  opened ??= Shapes.open(false).catch((error) => {
    opened = undefined
    throw error
  })
  return opened
}

/**
 * Keys of the objects to which a shape lies as the mode says, all in one system. Places that are less than `slack` apart are
 * one: shapes that were laid elsewhere are true to a few digits only.
 */
export async function relatedTo(
  shape: Geometry,
  features: readonly Pick<Feature, 'id' | 'geometry'>[],
  mode: number,
  slack = 0,
): Promise<number[]> {
  const name = tests[mode]
  if (!name) throw new DataError('BadValue', `There is no way ${mode} of comparing places`)
  const shapes = await open()
  const { native } = shapes
  const test = native[name] as (one: number, other: number) => number
  const asked = shapes.readStored(encodeGeometry(shape, 0))
  if (!asked) throw new DataError('BadValue', 'Nothing can be compared with this shape')
  const isRelated = (object: number) => {
    if (!slack) return test(asked, object) === 1
    const near = native.GEOSSnap(asked, object, slack)
    const there = native.GEOSSnap(object, near, slack)
    const answer = test(near, there) === 1
    shapes.free(near, there)
    return answer
  }
  const found = features.filter(({ geometry }) => {
    const object = geometry && shapes.readStored(encodeGeometry(geometry, 0))
    if (!object) return false
    const answer = isRelated(object)
    shapes.free(object)
    return answer
  })
  shapes.free(asked)
  return found.map(({ id }) => id)
}
